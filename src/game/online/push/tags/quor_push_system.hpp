#pragma once
#include <functional>
#include <string>

#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline push {
class IZephPush;
}

namespace ladle::world::inline systems {

enum class NotificationKeys { NotUpgraded, WorldEvent, WeeklyEventStart };
ENUM(NotificationKeys, NotUpgraded, WorldEvent, WeeklyEventStart)
inline std::string TagOf(NotificationKeys key) {
  return std::string(enumName(key));
}

/// A world's way to the tags by which the push service chooses what to tell a player who is away, and when. They are
/// the player's and not the world's, so the last to write one wins.
class QuorPushSystem final {
 public:
  static constexpr const char* IdleKey = "Idle";

  INJECTED(QuorPushSystem, (zeph::IZephLogger & logger, zeph::IZephPush& zephPush));

  /// Asks whoever knows the duration to send it.
  void SendIdleTag() { idleTagSend_(); }
  Event<>& IdleTagSend() { return idleTagSend_; }

  // Durations and delays are hours.
  void SendIdleTag(const std::string& duration);
  void SendNotUpgradedNotification(const std::string& upgradableName);
  void SendWorldEventNotification(std::string eventId, std::string delay);
  void SendRushEventNotification(std::string eventId, std::string delay);
  void DeleteTag(std::string keyToDelete);
  Subscription RegisterToInAppMessageButton(std::string buttonName, std::function<void()> buttonAction);

 private:
  zeph::IZephLogger& logger_;
  zeph::IZephPush& zephPush_;
  Event<> idleTagSend_;
  Subscription debugButton_;
};

}  // namespace ladle::world::inline systems
