/*
 * Makes a cutter per request from one prefab and passes each change of the boost on to those
 * already made. Inject stores what it is given and signs up as a loader; Load then fetches the
 * prefab, serves the requests that came too early, and subscribes to the boost. StateStarted keeps
 * the last state in boostActivated_, so that a cutter made later starts in the right one.
 */
#include "game/production/lines/cutter_manager.hpp"

#include <algorithm>

#include "engine/prefab/prefab.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/production/lines/branch.hpp"
#include "game/production/lines/cutter.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(CutterManager, secondsBetweenCutters_)

void CutterManager::Inject(universe::InitialLoaderRegistry& loaders, Owned<zeph::ITrackableAssetProvider> assets,
                           WorkersContextAccessor& workers, RestaurantBoostOfferManager& offers,
                           BoostContextAccessor& boosts, zeph::IZephLogger& logger) {
  loaders.Add(*this);
  assets_ = std::move(assets);
  address_ = workers.CutterVisualData().prefabAddress;
  offers_ = &offers;
  boosts_ = &boosts;
  logger_ = &logger;
}

void CutterManager::Load() {
  template_ = assets_->Load<Prefab>(address_);
  isReady_ = true;
  // The list is emptied before the loop, and a request whose branch is gone by now is skipped.
  for (auto& [branch, unpack] : std::exchange(waitList_, {}))
    if (branch) CreateCutter(*branch, unpack);
  listening_ = offers_->RegisterToCutterBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
}

void CutterManager::RequestNewCutter(ProductlineBranch& branch, bool unpack) {
  if (isReady_)
    CreateCutter(branch, unpack);
  else
    waitList_.push_back({branch, unpack});
}

void CutterManager::CreateCutter(ProductlineBranch& branch, bool unpack) {
  if (!template_) return;
  Object& made = template_->make(scene(), &object());
  auto* cutter = made.get<Cutter>();
  if (!cutter) {
    made.destroy();
    // Without the template, further requests return at the top, so the error is logged once and
    // not per branch.
    template_ = nullptr;
    return logger_->E("Loaded cutter prefab for address {0} doesnt have a Cutter component!", {address_});
  }
  // With 0.8 seconds between them, three requests at time 10 get the entries 10, 10.8 and 11.6,
  // hence delays of 0, 0.8 and 1.6. After a lull nextEntry_ lies in the past, and the cutter
  // enters at once.
  const double now = Loop::current().clock().time(), entry = std::max(now, nextEntry_);
  nextEntry_ = entry + secondsBetweenCutters_;
  cutter->SetDelay(entry - now);
  cutter->SetProductLine(branch, boostActivated_, unpack);
  cutters_.emplace_back(cutter);
}

void CutterManager::StateStarted(BoostStateEnum state, const CutterBoostData&) {
  // Deactivating counts as over: only BoostActive sets the flag.
  boostActivated_ = state == BoostStateEnum::BoostActive;
  for (auto& cutter : cutters_) boostActivated_ ? cutter->BoostActivated() : cutter->BoostDeactivated();
  if (boostActivated_ && !boosts_->CutterBoostUsed()) boosts_->BoostUsedForFirstTime("CutterBoost");
}

}  // namespace ladle::world
