#pragma once
#include "game/online/push/zeph_push.hpp"
#include "kernel/injection/container.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline push {

/// Starts the push service, and keeps it told who the player is.
class PushInitializer final : public Lifetime, public IInitializable {
 public:
  INJECTED(PushInitializer, (std::string appId, IZephPush& zephPush, IZephLogger& logger, IZephIDManager& zephidManager,
                             Preferences& preferences));

  void Initialize() override;
  /// For when the player leaves. An id that the service has not taken is offered again the next time.
  void CheckUpdateExternalUserId();
  bool OpenedFromNotification() const { return openedFromNotification_; }

 private:
  Task<> SetExternalId(std::string userId);

  std::string appId_;
  IZephPush& zephPush_;
  IZephLogger& logger_;
  IZephIDManager& zephidManager_;
  Preferences& preferences_;
  bool openedFromNotification_ = false;
  Subscription openings_;
};

/// Has the id checked whenever the player leaves: for the universe's container.
class PushExternalIdUpdater {
 public:
  INJECTED(PushExternalIdUpdater, (PushInitializer & push, IApplicationEventListener& application));

 private:
  Subscription pausing_;
};

/// Offers the IZephPush that suits the device, and the PushInitializer: for the project's container.
class ZephPushInstaller final : public Installer {
 public:
  INJECTED(ZephPushInstaller, (std::string appId, const Device& device)) : appId_(std::move(appId)), device_(device) {}
  static bool ShouldUsePush(std::string_view deviceModel);
  void Install(Container& container) override;

 private:
  std::string appId_;
  const Device& device_;
};

}  // namespace ladle::zeph::inline push
