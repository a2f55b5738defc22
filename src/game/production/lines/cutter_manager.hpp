/*
 * Holds what the cutters of all branches share: the prefab, the queue of early requests, the boost
 * state and the time of the next entry. Load turns the queue into cutters; from then on
 * RequestNewCutter makes them directly.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Gives each branch its cutter, and tells them all of their boost.
class CutterManager final : public Component, public universe::IWorldInitialLoader, public ICutterBoostOfferListener {
 public:
  INJECT(CutterManager, (universe::InitialLoaderRegistry & loaders, Owned<zeph::ITrackableAssetProvider> assets,
                         WorkersContextAccessor& workers, RestaurantBoostOfferManager& offers,
                         BoostContextAccessor& boosts, zeph::IZephLogger& logger));

  std::string LoaderName() const override { return "CutterManager"; }
  void Load() override;
  /// Requests wait until it has loaded.
  void RequestNewCutter(ProductlineBranch& branch, bool unpack);
  void StateStarted(BoostStateEnum state, const CutterBoostData& data) override;

 private:
  DESCRIBED(CutterManager);
  struct Request {
    Ref<ProductlineBranch> branch;
    bool unpack;
  };
  // Ends the boost subscription along with the component, so that StateStarted is not called on
  // one that is gone.
  void destroyed() override { listening_.end(); }
  void CreateCutter(ProductlineBranch& branch, bool unpack);

  float secondsBetweenCutters_ = 0.8f;

  Owned<zeph::ITrackableAssetProvider> assets_;
  RestaurantBoostOfferManager* offers_ = nullptr;
  BoostContextAccessor* boosts_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  std::string address_;
  // Empty if loading gave nothing, and emptied when the prefab has no Cutter; CreateCutter then
  // does nothing.
  zeph::Asset<Prefab> template_;
  std::vector<Request> waitList_;
  std::vector<Ref<Cutter>> cutters_;
  // The earliest moment for the next cutter to enter. It runs ahead of the clock when several are
  // requested together.
  double nextEntry_ = 0;  // game time
  // isReady_ says that Load has run, not that there is a template: after a failed load, requests
  // are dropped instead of queued.
  bool isReady_ = false, boostActivated_ = false;
  Subscription listening_;
};

}  // namespace ladle::world
