#pragma once
#include "game/economy/forward.hpp"
#include "game/online/push/tags/quor_push_system.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline systems {

/// Keeps the tags "Idle", the hours for which the restaurant earns by itself, and "NotUpgraded", the name of what the
/// player could buy, in his language.
class PushUnlockableNotifierSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(PushUnlockableNotifierSystem,
           (QuorPushSystem & push, const zeph::LocalizationUtils& texts, const OfflineEarningAccessor& offlineEarning,
            const VIPBoostAccessor& vipTable, const WorkersContextAccessor& workers,
            const TablesContextAccessor& tables, const Clock& clock));

  void Initialize() override;
  /// Writes "NotUpgraded" and ends nothing, so it also serves at each pause.
  void Dispose() override;

  /// In whole hours, after which it has certainly stopped.
  std::string GetMaxOfflineEarningHour() const;
  void SetMaxOfflineEarningHour() { push_.SendIdleTag(GetMaxOfflineEarningHour()); }

 private:
  /// The key of its name; null when he can buy nothing.
  const char* NextPurchase() const;

  QuorPushSystem& push_;
  const zeph::LocalizationUtils& texts_;
  const OfflineEarningAccessor& offlineEarning_;
  const VIPBoostAccessor& vipTable_;
  const WorkersContextAccessor& workers_;
  const TablesContextAccessor& tables_;
  const Clock& clock_;
  Subscription asked_;
};

/// Deletes the tags that earlier versions had for single purchases.
class PushUnlockNotifierSystem final : public IInitializable {
 public:
  INJECTED(PushUnlockNotifierSystem, (QuorPushSystem & push)) : push_(push) {}
  void Initialize() override;

 private:
  QuorPushSystem& push_;
};

}  // namespace ladle::world::inline systems
