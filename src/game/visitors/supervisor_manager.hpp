/*
 * Declares the component that ties the manager's presence to her hire. Its start loads her, and
 * the subscriptions made after that bring in the changes of the remaining time and the reactions
 * of guests. A click on her enters from outside, through the public method.
 */
#pragma once
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

class RestaurantManager;

/// Has the manager in the restaurant for as long as she is hired, and tells her how guests leave.
class SupervisorManager final : public Component {
 public:
  void ManagerClicked();

 private:
  DESCRIBED(SupervisorManager);
  void started() override { CreateManager().forget(); }
  Task<> CreateManager();
  void DetermineManagerStatus();
  Task<> AwaitEndOfHire();

  Ref<Object> spawnPoint_;
  std::vector<Ref<Object>> roamPoints_;

  SupervisorAccessor* supervisor_ = nullptr;
  OfflineEarningAccessor* earnings_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  SignalBus* signals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  // Empty until CreateManager has loaded her; the subscriptions are made only after that.
  Ref<RestaurantManager> manager_;
  bool isAwaitingEnd_ = false;
  Subscriptions listening_;
  WANTS(SupervisorManager, supervisor_, earnings_, assets_, canvases_, screens_, signals_, logger_);
};

}  // namespace ladle::world
