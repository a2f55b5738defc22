#include "game/online/push/zeph_push.hpp"

#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline push {

void ZephPush::InitializePush(std::string appId) {
  service_.initialize(std::move(appId));
  // The answer is not awaited, so the log line below says nothing about whether the player agreed.
  service_.askForPermission().forget();
  service_.setOpensLinksInApp(false);
  logger_.I("ZephPush: Push Initialized.");
}

Task<bool> ZephPush::SetExternalUserId(std::string userId) {
  if (!co_await service_.setExternalUserId(userId)) co_return false;
  logger_.I("ZephPush(30): ExternalUserId SetWith Id: " + userId);
  co_return true;
}

Subscription ZephPush::RegisterToOnOpenedFromNotification(std::function<void(const std::string&)> callback) {
  return service_.notificationOpened().add(std::move(callback));
}

Subscription ZephPush::RegisterToInAppMessageButton(std::string buttonActionName, std::function<void()> callback) {
  return service_.messageButtonPressed().add(
      [name = std::move(buttonActionName), callback = std::move(callback)](const std::string& pressed) {
        // The service reports each button press to all listeners, so each one picks out its own
        // name.
        if (pressed == name) callback();
      });
}

void PassiveZephPush::InitializePush(std::string) {
  logger_.W("Push won't be used in this device: " + device_.model());
}

}  // namespace ladle::zeph::inline push
