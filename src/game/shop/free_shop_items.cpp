#include "game/shop/free_shop_items.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/time_zone.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

// The save and the data

FreeShopItemsController::FreeShopItemsController(const UniverseData& universeData, PersistentUniverseStateData& state,
                                                 zeph::IZephLogger& logger)
    : data_(universeData.shopFreeItemDatas), state_(state.persistentFreeShopItemsData), logger_(logger) {}

int& FreeShopItemsController::IndexOf(const std::string& currencyId) const {
  return currencyId == "HC" ? state_.freeHcActiveIndex : state_.freeDtActiveIndex;
}

bool FreeShopItemsController::IsSCRewardClaimed() const {
  return state_.scRewardClaimed;
}

void FreeShopItemsController::SetSCRewardClaimed(bool value) {
  state_.scRewardClaimed = value;
}

bool FreeShopItemsController::IsClaimableRewardExists() const {
  return state_.freeHcActiveIndex < StepsPerTrack || state_.freeDtActiveIndex < StepsPerTrack ||
         !state_.scRewardClaimed;
}

/// The stamp holds what the player's clock will read, not universal time.
Local FreeShopItemsController::GetNextClaimTime() const {
  try {
    return Local(state_.freeShopItemClaimTime.DateTime().time_since_epoch());
  } catch (const std::invalid_argument&) {
    return {};
  }
}

void FreeShopItemsController::SetNextClaimTime(Local claimTime) {
  state_.freeShopItemClaimTime = Utc(claimTime.time_since_epoch());
}

const ShopFreeItemData* FreeShopItemsController::AmountsOf(const std::string& currencyId) const {
  auto found = std::ranges::find(data_.freeItemDatas, currencyId, &ShopFreeItemData::currencyId);
  return found == data_.freeItemDatas.end() ? nullptr : &*found;
}

CurrencyValue FreeShopItemsController::GetFreeAmount(int index, const std::string& currencyId) const {
  const ShopFreeItemData* amounts = AmountsOf(currencyId);
  if (amounts && index >= 0 && index < int(amounts->rewardAmount.size())) return amounts->rewardAmount[index];
  logger_.E("Exception at FreeShopItemsController:GetFreeAmount: there is no amount {0} of {1}", {index, currencyId});
  return {};
}

int FreeShopItemsController::GetSCPackCount() const {
  return int(data_.offlineHours.size());
}

int FreeShopItemsController::GetOfflineHourAmount(int index) const {
  return data_.offlineHours.at(index);
}

const std::string& FreeShopItemsController::GetSCStackIconAddress() const {
  return data_.scStackIconAddress;
}

// The day

void FreeShopItemsAccessor::Initialize() {
  LookAtTheClock();
  Count(counting_.token()).forget();
}

Task<> FreeShopItemsAccessor::Count(CancelToken token) {
  while (co_await seconds(0.5, TimeKind::Real, token).quietly()) {
    LookAtTheClock();
    ticked_(RemainingTime());
  }
}

void FreeShopItemsAccessor::LookAtTheClock() {
  const Local now = clock_.local(), midnight = std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
  if (now < endOfDay_ && endOfDay_ <= midnight) return;
  if (now >= GetNextClaimTime()) {
    controller_.SetActiveIndex(0, "HC");
    controller_.SetActiveIndex(0, "DT");
    controller_.SetSCRewardClaimed(false);
  }
  controller_.SetNextClaimTime(midnight);  // sooner than it was, if his clock was ahead or he has travelled west
  endOfDay_ = GetNextClaimTime();
  changed_(IsClaimableRewardExists());
}

std::chrono::seconds FreeShopItemsAccessor::RemainingTime() const {
  const auto left = momentOf(endOfDay_, clock_) - clock_.utc();
  return std::max(std::chrono::ceil<std::chrono::seconds>(left), std::chrono::seconds(0));
}

void FreeShopItemsAccessor::SetActiveIndex(int index, const std::string& currencyId) {
  controller_.SetActiveIndex(index, currencyId);
  changed_(IsClaimableRewardExists());
}

void FreeShopItemsAccessor::SetSCRewardClaimed(bool value) {
  controller_.SetSCRewardClaimed(value);
  changed_(IsClaimableRewardExists());
}

Subscription FreeShopItemsAccessor::RegisterToFreeClaimExists(std::function<void(bool)> callback) {
  return Register(changed_, std::move(callback), InstantCall::Yes, IsClaimableRewardExists());
}

}  // namespace ladle::world
