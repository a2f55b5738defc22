/*
 * Passes tags, deletions and button registrations on to IZephPush, and logs the idle and the
 * purchase tag as they are sent. Nothing is kept or compared here, so each call goes straight
 * through.
 */
#include "game/online/push/tags/quor_push_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/online/push/zeph_push.hpp"

namespace ladle::world::inline systems {

QuorPushSystem::QuorPushSystem(zeph::IZephLogger& logger, zeph::IZephPush& zephPush)
    : logger_(logger), zephPush_(zephPush) {
  // The subscription is a member, since the callback uses this object's logger and must end with
  // it.
  debugButton_ = RegisterToInAppMessageButton("debug", [this] { logger_.I("QuorPush: Clicked debug button!"); });
}

void QuorPushSystem::SendIdleTag(const std::string& duration) {
  zephPush_.SendTag(IdleKey, duration);
  logger_.I("Push: Idle Over Tag Sent With Duration: " + duration);
}

void QuorPushSystem::SendNotUpgradedNotification(const std::string& upgradableName) {
  // The tag is the enumerator's own name, "NotUpgraded", so renaming the enumerator would write
  // another tag.
  zephPush_.SendTag(TagOf(NotificationKeys::NotUpgraded), upgradableName);
  logger_.I("Push: NotUpgraded Tag Sent With Unlockable: " + upgradableName);
}

void QuorPushSystem::SendWorldEventNotification(std::string eventId, std::string delay) {
  // The event's id serves as the tag's key.
  zephPush_.SendTag(std::move(eventId), std::move(delay));
}

void QuorPushSystem::SendRushEventNotification(std::string eventId, std::string delay) {
  zephPush_.SendTag(std::move(eventId), std::move(delay));
}

void QuorPushSystem::DeleteTag(std::string keyToDelete) {
  zephPush_.DeleteTag(std::move(keyToDelete));
}

Subscription QuorPushSystem::RegisterToInAppMessageButton(std::string buttonName, std::function<void()> buttonAction) {
  return zephPush_.RegisterToInAppMessageButton(std::move(buttonName), std::move(buttonAction));
}

}  // namespace ladle::world::inline systems
