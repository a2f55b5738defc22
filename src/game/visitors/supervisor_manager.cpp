#include "game/visitors/supervisor_manager.hpp"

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
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(SupervisorManager, spawnPoint_, roamPoints_)

Task<> SupervisorManager::CreateManager() {
  manager_ =
      co_await LoadActor<RestaurantManager>(*this, *assets_, supervisor_->SupervisorManagerPrefabAddress(), *logger_);
  if (!manager_) co_return;
  manager_->SetManager(spawnPoint_, roamPoints_);
  listening_ += signals_->on<CustomerReactionEvent>([this](const CustomerReactionEvent& event) {
    event.IsHappy ? manager_->SetWavingState() : manager_->SetAngryState();
  });
  listening_ += earnings_->RegisterToRemainingTimeChange([this](auto) { DetermineManagerStatus(); });
}

void SupervisorManager::DetermineManagerStatus() {
  bool isHired = earnings_->HasOfflineManagerEventInData();
  if (isHired && !earnings_->IsActive() && !isAwaitingEnd_) AwaitEndOfHire().forget();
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
  isAwaitingEnd_ = false;
  DetermineManagerStatus();
}

void SupervisorManager::ManagerClicked() {
  canvases_->RequestCanvas(screens_->ManagerUIIdentifier());
}

class RestaurantManagerClickable final : public ClickableMono {
  DESCRIBED(RestaurantManagerClickable);
  void OnObjectClicked() override { Ref(object().getAbove<SupervisorManager>())->ManagerClicked(); }
};

FIELDS_OF(RestaurantManagerClickable, ClickableMono)

}  // namespace ladle::world
