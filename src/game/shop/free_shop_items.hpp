#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/world_core/interfaces/news.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

/// What the shop gives away each day: a track of gems and one of decoration tokens, which are claimed step by step, and
/// one pack of coins. All worlds share them. Any currency but "HC" means the track of the tokens.
namespace ladle::world {

inline namespace controllers {

class IFreeShopItemsController {
 public:
  static constexpr int StepsPerTrack = 3;
  virtual ~IFreeShopItemsController() = default;

  /// The step that can be claimed next.
  virtual int GetActiveIndex(const std::string& currencyId) const = 0;
  virtual void SetActiveIndex(int index, const std::string& currencyId) = 0;
  virtual bool IsSCRewardClaimed() const = 0;
  virtual void SetSCRewardClaimed(bool value) = 0;
  virtual bool IsClaimableRewardExists() const = 0;
  /// When all begins anew.
  virtual Local GetNextClaimTime() const = 0;
  virtual void SetNextClaimTime(Local claimTime) = 0;

  /// What a step gives; for "SC" what a pack costs. Where the data has none: an error in the log, and an empty value.
  virtual CurrencyValue GetFreeAmount(int index, const std::string& currencyId) const = 0;
  virtual bool HasFreeAmounts(const std::string& currencyId) const = 0;
  // The packs of coins
  virtual int GetSCPackCount() const = 0;
  virtual int GetOfflineHourAmount(int index) const = 0;
  virtual const std::string& GetSCStackIconAddress() const = 0;
};

class FreeShopItemsController final : public IFreeShopItemsController {
 public:
  INJECTED(FreeShopItemsController,
           (const UniverseData& universeData, PersistentUniverseStateData& state, zeph::IZephLogger& logger));

  int GetActiveIndex(const std::string& currencyId) const override { return IndexOf(currencyId); }
  void SetActiveIndex(int index, const std::string& currencyId) override { IndexOf(currencyId) = index; }
  bool IsSCRewardClaimed() const override;
  void SetSCRewardClaimed(bool value) override;
  bool IsClaimableRewardExists() const override;
  Local GetNextClaimTime() const override;
  void SetNextClaimTime(Local claimTime) override;

  CurrencyValue GetFreeAmount(int index, const std::string& currencyId) const override;
  bool HasFreeAmounts(const std::string& currencyId) const override { return AmountsOf(currencyId); }
  int GetSCPackCount() const override;
  int GetOfflineHourAmount(int index) const override;
  const std::string& GetSCStackIconAddress() const override;

 private:
  int& IndexOf(const std::string& currencyId) const;
  const ShopFreeItemData* AmountsOf(const std::string& currencyId) const;

  const ShopFreeItemsData& data_;
  PersistentFreeShopItemsData& state_;
  zeph::IZephLogger& logger_;
};

}  // namespace controllers

inline namespace accessors {

/// Tells how they stand, and brings them back at the player's midnight. It reads his clock rather than counting down to
/// a moment, since summer time and journeys move that moment.
class FreeShopItemsAccessor final : public Lifetime, public IFreeShopItems, public IInitializable, public IDisposable {
 public:
  INJECTED(FreeShopItemsAccessor, (IFreeShopItemsController & controller, const Clock& clock))
      : controller_(controller), clock_(clock) {}

  void Initialize() override;
  void Dispose() override { counting_.cancel(); }

  int GetActiveIndex(const std::string& currencyId) const { return controller_.GetActiveIndex(currencyId); }
  void SetActiveIndex(int index, const std::string& currencyId);
  bool IsSCRewardClaimed() const { return controller_.IsSCRewardClaimed(); }
  void SetSCRewardClaimed(bool value);
  bool IsClaimableRewardExists() const { return controller_.IsClaimableRewardExists(); }
  Local GetNextClaimTime() const { return controller_.GetNextClaimTime(); }
  std::chrono::seconds RemainingTime() const;

  CurrencyValue GetFreeAmount(int index, const std::string& currencyId) const {
    return controller_.GetFreeAmount(index, currencyId);
  }
  bool HasFreeAmounts(const std::string& currencyId) const { return controller_.HasFreeAmounts(currencyId); }
  int GetSCPackCount() const { return controller_.GetSCPackCount(); }
  int GetOfflineHourAmount(int index) const { return controller_.GetOfflineHourAmount(index); }
  const std::string& GetSCStackIconAddress() const { return controller_.GetSCStackIconAddress(); }

  /// Calls back at once, at each claim and when a day begins.
  Subscription RegisterToFreeClaimExists(std::function<void(bool exists)> callback) override;
  /// Twice a second, with the RemainingTime().
  Event<std::chrono::seconds>& TickEvent() { return ticked_; }

 private:
  Task<> Count(CancelToken token);
  void LookAtTheClock();

  IFreeShopItemsController& controller_;
  const Clock& clock_;
  Local endOfDay_{};  // as this world last saw it; another one may have begun the next
  CancelSource counting_;
  Event<bool> changed_;
  Event<std::chrono::seconds> ticked_;
};

}  // namespace accessors

}  // namespace ladle::world
