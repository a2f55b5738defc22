#pragma once
#include "foundation/scenes/application_event_listener.hpp"

namespace ladle {

/// The player, who puts the game away and takes it up again: pauses(true).
struct Pausable final : zeph::IApplicationEventListener {
  Event<bool> pauses;
  Subscription RegisterToApplicationPause(std::function<void(bool)> callback) override {
    return pauses.add(std::move(callback));
  }
};

}  // namespace ladle
