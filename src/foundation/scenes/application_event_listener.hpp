#pragma once
#include <functional>

#include "kernel/event.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline application {

/// Tells services that stand in no scene when the player leaves the game and comes back.
class IApplicationEventListener {
 public:
  virtual ~IApplicationEventListener() = default;
  /// Called with true when the game is paused and with false when it goes on, until the subscription ends.
  virtual Subscription RegisterToApplicationPause(std::function<void(bool isPaused)> callback) = 0;
};

class WorldApplicationEventListenerInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline application
