/*
 * Keeps the manager's presence in step with her hire. CreateManager loads her first and subscribes
 * afterwards, so the handlers can rely on manager_. Changes of the remaining time lead to
 * DetermineManagerStatus, which compares the hire in the save with the activated flag and acts on
 * a difference alone. AwaitEndOfHire covers the end of the hire, and a click on her asks for her
 * screen.
 */
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/agents/casting.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/visitors/restaurant_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/class.hpp"
#include "kernel/describe.hpp"
#include "kernel/signals.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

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
  Ref<RestaurantManager> manager_;
  // True while AwaitEndOfHire waits, so that further ticks do not start a second wait.
  bool isAwaitingEnd_ = false;
  Subscriptions listening_;
  WANTS(SupervisorManager, supervisor_, earnings_, assets_, canvases_, screens_, signals_, logger_);
};

FIELDS(SupervisorManager, spawnPoint_, roamPoints_)

Task<> SupervisorManager::CreateManager() {
  manager_ =
      co_await LoadActor<RestaurantManager>(*this, *assets_, supervisor_->SupervisorManagerPrefabAddress(), *logger_);
  // Without an actor no handler is registered, so none can meet an empty manager_.
  if (!manager_) co_return;
  manager_->SetManager(spawnPoint_, roamPoints_);
  // Guests also react while she is absent or busy; her own React drops whatever comes when she is
  // not roaming.
  listening_ += signals_->on<CustomerReactionEvent>([this](const CustomerReactionEvent& event) {
    event.IsHappy ? manager_->SetWavingState() : manager_->SetAngryState();
  });
  listening_ += earnings_->RegisterToRemainingTimeChange([this](auto) { DetermineManagerStatus(); });
}

void SupervisorManager::DetermineManagerStatus() {
  bool isHired = earnings_->HasOfflineManagerEventInData();
  // A hire that is in the save but no longer active is about to end. The wait then looks for its
  // removal, or for a hire that is active again.
  if (isHired && !earnings_->IsActive() && !isAwaitingEnd_) AwaitEndOfHire().forget();
  // This runs on every tick, so a hire that is already activated must end here, or she would be
  // started again each time.
  if (isHired == supervisor_->ManagerActivated()) return;
  if (isHired) {
    logger_->I("Manager NPC is activated.");
    supervisor_->ActivateManager();
    manager_->StartSupervising();
  } else {
    logger_->I("Manager NPC is deactivated.");
    supervisor_->DeactivateManager();
    manager_->StopSupervising();
  }
}

/// The timer's last tick comes before it leaves the save, and nothing tells of that.
Task<> SupervisorManager::AwaitEndOfHire() {
  isAwaitingEnd_ = true;
  co_await nextFrameWhen([this] { return !earnings_->HasOfflineManagerEventInData() || earnings_->IsActive(); });
  // Cleared before the check, which may have to begin a new wait and could not while the flag is
  // set.
  isAwaitingEnd_ = false;
  DetermineManagerStatus();
}

void SupervisorManager::ManagerClicked() {
  canvases_->RequestCanvas(screens_->ManagerUIIdentifier());
}

// The click looks for the SupervisorManager among the objects above her, so she has to stand below
// it in the scene.
class RestaurantManagerClickable final : public ClickableMono {
  DESCRIBED(RestaurantManagerClickable);
  void OnObjectClicked() override { Ref(object().getAbove<SupervisorManager>())->ManagerClicked(); }
};

FIELDS_OF(RestaurantManagerClickable, ClickableMono)

}  // namespace ladle::world
