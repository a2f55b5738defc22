#include "game/online/push/push_initializer.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "services/online/player_id.hpp"

namespace ladle::zeph::inline push {
namespace {

constexpr const char* externalIdKey = "PushExternalId";

}  // namespace

PushInitializer::PushInitializer(std::string appId, IZephPush& zephPush, IZephLogger& logger,
                                 IZephIDManager& zephidManager, Preferences& preferences)
    : appId_(std::move(appId)),
      zephPush_(zephPush),
      logger_(logger),
      zephidManager_(zephidManager),
      preferences_(preferences) {}

void PushInitializer::Initialize() {
  zephPush_.InitializePush(appId_);
  openings_ = zephPush_.RegisterToOnOpenedFromNotification([this](const std::string& id) {
    logger_.I("Game Opened From Notification: " + id);
    openedFromNotification_ = true;
  });
}

void PushInitializer::CheckUpdateExternalUserId() {
  const std::string& id = zephidManager_.ZephID();
  if (id == preferences_.text(externalIdKey, " ")) return;  // the blank: an empty id is told too
  logger_.I("PushInitializationStage(41): External Id set as: " + id);
  SetExternalId(id).forget();
}

Task<> PushInitializer::SetExternalId(std::string userId) {
  if (co_await zephPush_.SetExternalUserId(userId)) preferences_.set(externalIdKey, userId);
}

PushExternalIdUpdater::PushExternalIdUpdater(PushInitializer& push, IApplicationEventListener& application)
    : pausing_(application.RegisterToApplicationPause([&push](bool isPaused) {
        if (isPaused) push.CheckUpdateExternalUserId();
      })) {}

bool ZephPushInstaller::ShouldUsePush(std::string_view deviceModel) {
  return !containsAny(toLower(deviceModel), {"oppo", "realme"});
}

void ZephPushInstaller::Install(Container& container) {
  if (ShouldUsePush(device_.model()))
    container.bind<ZephPush>().andInterfaces().atStart();
  else
    container.bind<PassiveZephPush>().andInterfaces().atStart();
  container.bind<PushInitializer>().given(appId_).andInterfaces().atStart();
}

}  // namespace ladle::zeph::inline push
