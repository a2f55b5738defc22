#include "game/service_sim/staff/cook_manager.hpp"

#include "engine/prefab/prefab.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/service_sim/staff/cook.hpp"
#include "game/service_sim/staff/counter_top.hpp"

namespace ladle::world {

FIELDS(CookManager)

void CookManager::Inject(WorkersContextAccessor& workers, Owned<zeph::ITrackableAssetProvider> assets,
                         RestaurantBoostOfferManager& offers, Named<Object&, "CookSpawnPoint"> spawnPoint,
                         universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger) {
  address_ = workers.CookVisualData().prefabAddress;
  assets_ = std::move(assets);
  logger_ = &logger;
  spawnPoint_ = spawnPoint.value;
  listening_ = offers.RegisterToCookBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
  loaders.Add(*this);
}

void CookManager::Load() {
  prefab_ = assets_->Load<Prefab>(address_);
  isReady_ = true;
  for (auto& [counterTop, arrival] : std::exchange(waitList_, {})) GetNewCook(*counterTop, arrival);
}

void CookManager::RequestNewCook(CounterTop& counterTop, Arrival arrival) {
  if (isReady_) return GetNewCook(counterTop, arrival);
  waitList_.emplace_back(counterTop, arrival);
}

void CookManager::GetNewCook(CounterTop& counterTop, Arrival arrival) {
  Cook* cook = MakeStaff<Cook>(prefab_, address_, object(), *logger_);
  if (!cook) return;
  int id = int(cooks_.size());
  cooks_.emplace_back(cook);
  const Object& place = arrival == Arrival::JustBought ? *spawnPoint_ : counterTop.CookPoint();
  cook->object().setPosition(place.position());
  cook->object().setRotation(place.rotation());
  cook->SetCounterTop(counterTop, id);
  if (boostActive_) cook->TakeABreak();
  Welcome(cook->object(), id, arrival);
}

void CookManager::StateStarted(BoostStateEnum state, const CookBoostData&) {
  bool isActive = state == BoostStateEnum::BoostActive;
  if (std::exchange(boostActive_, isActive) == isActive) return;
  for (auto& cook : cooks_) isActive ? cook->TakeABreak() : cook->ReturnToJob();
}

}  // namespace ladle::world
