/*
 * Brings the number of waiter actors up to the number that the player owns. Inject adds the
 * manager to the loaders; Load fetches the prefab and subscribes to the workers' data, and each
 * later change makes those who are lacking. None is removed if the count falls.
 */
#include "game/service_sim/staff/waiter_manager.hpp"

#include "engine/prefab/prefab.hpp"
#include "foundation/logging/logger.hpp"
#include "game/agents/casting.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/service_sim/staff/arrival.hpp"

namespace ladle::world {

FIELDS(WaiterManager)

void WaiterManager::Inject(WorkersContextAccessor& workers, Owned<zeph::ITrackableAssetProvider> assets,
                           RestaurantBoostOfferManager& offers, universe::InitialLoaderRegistry& loaders,
                           zeph::IZephLogger& logger) {
  workers_ = &workers;
  assets_ = std::move(assets);
  offers_ = &offers;
  logger_ = &logger;
  loaders.Add(*this);
}

void WaiterManager::Load() {
  listening_ +=
      offers_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
  prefab_ = assets_->Load<Prefab>(workers_->WaiterVisualData().prefabAddress);
  // The instant call already makes the owned waiters, so the prefab must be loaded by now.
  // instantiated_ is set only afterwards, which marks them as WithTheWorld and later ones as
  // JustBought.
  listening_ += workers_->RegisterToDataChange([this] { WaiterCountUpdated(); }, InstantCall::Yes);
  instantiated_ = true;
}

Task<std::string> WaiterManager::GetIdentifier(CancelToken) {
  co_return "W" + std::to_string(workers_->GetOwnedWaiterCount());
}

// It ends when the waiters hear that it does: one who is bought later would never be told.
void WaiterManager::StateStarted(BoostStateEnum state, const JukeboxBoostData&) {
  jukebox_ = state == BoostStateEnum::BoostActive ? Jukebox::Playing : Jukebox::Silent;
}

// With 1 made and 3 owned, it makes ids 1 and 2. A failure ends the loop uncounted, so the next
// change tries the same id again.
void WaiterManager::WaiterCountUpdated() {
  while (currentWaiterCount_ < workers_->GetOwnedWaiterCount() && CreateNewWaiter()) ++currentWaiterCount_;
}

bool WaiterManager::CreateNewWaiter() {
  Waiter* waiter = MakeActor<Waiter>(prefab_, workers_->WaiterVisualData().prefabAddress, object(), *logger_);
  if (!waiter) return false;
  waiter->SetWaiter(currentWaiterCount_, jukebox_);
  Welcome(waiter->object(), currentWaiterCount_, instantiated_ ? Arrival::JustBought : Arrival::WithTheWorld);
  return true;
}

}  // namespace ladle::world
