/*
 * Makes the cooks and passes the states of the cook boost on to them and to the boosted cook.
 * Requests that come before Load wait in a list, which Load serves once the prefab is there.
 * boostActive_ is kept up even while there are no cooks, so those made later join a running boost.
 * Without a boosted cook the others are hurried all the same.
 */
#include "game/service_sim/staff/cook_manager.hpp"

#include "engine/prefab/prefab.hpp"
#include "game/agents/casting.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/service_sim/staff/boosted_cook.hpp"
#include "game/service_sim/staff/cook.hpp"
#include "game/service_sim/staff/counter_top.hpp"

namespace ladle::world {

using enum BoostStateEnum;

FIELDS(CookManager)

void CookManager::Inject(WorkersContextAccessor& workers, Owned<zeph::ITrackableAssetProvider> assets,
                         RestaurantBoostOfferManager& offers, Named<Object&, "CookSpawnPoint"> spawnPoint,
                         universe::InitialLoaderRegistry& loaders, BoostContextAccessor& boosts,
                         Factory<FirstUseCamera> camera, zeph::IZephLogger& logger) {
  address_ = workers.CookVisualData().prefabAddress;
  boostedAddress_ = boosts.BoostedCookPrefabAddress();
  camera_ = camera();
  assets_ = std::move(assets);
  logger_ = &logger;
  spawnPoint_ = spawnPoint.value;
  listening_ = offers.RegisterToCookBoost(
      *this, {BoostPreparingToOffer, BoostOffered, BoostActive, BoostDeactivating, BoostOfferRejecting});
  loaders.Add(*this);
}

void CookManager::Load() {
  prefab_ = assets_->Load<Prefab>(address_);
  // Must come before the waiting list is served, since GetNewCook tells him of each counter top.
  boostedCook_ = LoadHiddenActor<BoostedCook>(*assets_, boostedAddress_, object(), *logger_);
  isReady_ = true;
  for (auto& [counterTop, arrival] : std::exchange(waitList_, {})) GetNewCook(*counterTop, arrival);
}

void CookManager::RequestNewCook(CounterTop& counterTop, Arrival arrival) {
  if (isReady_) return GetNewCook(counterTop, arrival);
  waitList_.emplace_back(counterTop, arrival);
}

void CookManager::GetNewCook(CounterTop& counterTop, Arrival arrival) {
  Cook* cook = MakeActor<Cook>(prefab_, address_, object(), *logger_);
  if (!cook) return;
  // Counted after the check above, so ids run 0, 1, 2 without a gap even when making a cook has
  // failed.
  int id = int(cooks_.size());
  cooks_.emplace_back(cook);
  const Object& place = arrival == Arrival::JustBought ? *spawnPoint_ : counterTop.CookPoint();
  cook->object().setPosition(place.position());
  cook->object().setRotation(place.rotation());
  cook->SetCounterTop(counterTop, id);
  if (boostedCook_) boostedCook_->AddCounterTop(counterTop);
  // Hurry reaches only the cooks who are there at the change, so one made in mid-boost is told
  // here.
  if (boostActive_) cook->TakeABreak();
  Welcome(cook->object(), id, arrival);
}

void CookManager::StateStarted(BoostStateEnum state, const CookBoostData&) {
  // Each state but BoostActive ends the haste, so the cooks slow down at BoostDeactivating, while
  // the boosted cook is still on his way out.
  Hurry(state == BoostActive);
  if (boostedCook_) LeadBoostedCook(state);
}

void CookManager::LeadBoostedCook(BoostStateEnum state) {
  if (state == BoostPreparingToOffer) boostedCook_->PrepareBoost().forget();
  if (state == BoostOffered) boostedCook_->BoostAvailable();
  if (state == BoostOfferRejecting) boostedCook_->BoostGone();
  if (state == BoostActive) {
    boostedCook_->BoostCookActivated();
    camera_->Follow(BoostId::CookBoost, boostedCook_->object());
  }
  if (state == BoostDeactivating) {
    boostedCook_->BoostCookDeactivated();
    camera_->Release();
  }
}

void CookManager::Hurry(bool isActive) {
  // The cooks are told only when the haste changes, not at each state.
  if (std::exchange(boostActive_, isActive) == isActive) return;
  for (auto& cook : cooks_) isActive ? cook->TakeABreak() : cook->ReturnToJob();
}

}  // namespace ladle::world
