/*
 * Keeps the state of an inspector's visits: picks a dirty cluster, measures the time, holds the
 * fine and settles it. What has to outlast the session is written to the save through
 * InspectorController, while Fine, SavedFine, the target and the flags live in memory.
 * InspectStart clears the old fine and picks the target; SetStartTime has to come before
 * GetRemainingTime means anything, and SetFine before SetPersistentFine. The three ways of
 * settling meet in Settle, which reports, clears the fine and restarts the countdown.
 */
#include "game/economy/visitors/inspector_accessor.hpp"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/economy/visitors/inspector_controller.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/interfaces/flight_over_target_animator.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/ticket_price.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

InspectorAccessor::InspectorAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                     InspectorController& controller, ICurrencyController& currencies,
                                     EconomyContextAccessor& economy, const CurrencyDefinitionAccessor& definitions,
                                     RecipeContextAccessor& recipes, const IVisualAccessor& visuals,
                                     IDecorationsDataHolder& decorations, const IDecorationMode& decorationMode,
                                     const ITutorialManager& tutorials, const IUICanvasManager& screens,
                                     const Clock& clock, SignalBus& signals, zeph::IZephLogger& logger)
    : data_(economicData.inspectorEconomicData),
      canvases_(economicData.canvasUIsData),
      state_(state),
      controller_(controller),
      currencies_(currencies),
      economy_(economy),
      definitions_(definitions),
      recipes_(recipes),
      visuals_(visuals),
      decorations_(decorations),
      decorationMode_(decorationMode),
      tutorials_(tutorials),
      screens_(screens),
      clock_(clock),
      signals_(signals),
      logger_(logger) {}

void InspectorAccessor::Initialize() {
  const CurrencyValue& saved = state_.persistentInspectorData.fine;
  // A saved zero means that nothing is owed, so both members then keep their initial values.
  if (saved.Amount() != 0) Fine = SavedFine = saved;
  // This writes the same flag as SetFreezeInspection, so whichever came last counts.
  listening_ +=
      signals_.on<DecorationSwitching>([this](const DecorationSwitching& event) { freezeInspection_ = event.Open; });
  listening_ += signals_.on<InspectionTimeUpdateEvent>(
      [this](const InspectionTimeUpdateEvent& event) { TimerTime = event.RemainingTime; });
}

void InspectorAccessor::Dispose() {
  // The handlers capture this, so they are dropped before the accessor can go away.
  listening_.clear();
  if (IsInspecting())
    logger_.I("Session finished while the inspection was going on.");
  else if (Fine.Amount() > 0)
    logger_.I("Session finished but the fine (" + Fine.ToString() +
              ") is not paid. Stored fine amount is : " + state_.persistentInspectorData.fine.ToString());
}

float InspectorAccessor::InitialSpawnDelay() const {
  return data_.initialSpawnDelay;
}
float InspectorAccessor::SpawnFrequency() const {
  return data_.spawnFrequency;
}
int InspectorAccessor::InspectingDurationSeconds() const {
  return data_.inspectingDurationSeconds;
}
const std::string& InspectorAccessor::RestaurantInspectorPrefabAddress() const {
  return visuals_.GetInspectorVisualData().address;
}

// A visit

void InspectorAccessor::InspectStart() {
  // Marks the visit as running and clears the fine both in memory and in the save; SavedFine keeps
  // its old value. This comes before the pick, so if the pick fails the visit is still marked as
  // running, with no target.
  ResetInspector(true);
  inspectorCanLeave_ = false;
  targetedCluster_ = nullptr;
  try {
    decorations_.SetDirtyDecors();
    targetedCluster_ = decorations_.GetRandomDirtyDecor();
  } catch (...) {
    // Keeps the original exception nested in the new one, so the cause is still there for whoever
    // logs it.
    std::throw_with_nested(std::runtime_error("Failed to get a random dirty decor. "));
  }
}

bool InspectorAccessor::IsInspecting() const {
  return state_.persistentInspectorData.inspecting;
}
void InspectorAccessor::SetInspectingStatus(bool isInspecting) {
  // The save is const here, so the change goes through the controller.
  controller_.SetInspectingStatus(isInspecting);
}

bool InspectorAccessor::CheckIfRestaurantHadBeenCleanedWhenInspectorWasOnItsWay() {
  if (!decorations_.CheckForDirtyDecors()) return false;
  targetedCluster_ = nullptr;
  return true;
}

void InspectorAccessor::SetStartTime() {
  startTime_ = clock_.time();
}
float InspectorAccessor::GetRemainingTime() const {
  // The clock values are subtracted as doubles and narrowed afterwards, so a long running clock
  // does not cost precision. Started at 100 with a duration of 30, this gives 20 at 110 and -5 at
  // 135.
  return float(startTime_ - clock_.time()) + float(data_.inspectingDurationSeconds);
}

bool InspectorAccessor::FreezeInspection() const {
  auto isOpen = [this](const CanvasUIData& screen) { return screens_.IsCanvasOpen(screen.identifier); };
  // One of these reasons is enough. InspectorCanLeave asks here too, so an open shop also holds
  // back an inspector who has been freed.
  return freezeInspection_ || tutorials_.ActiveTutorialExists() || decorationMode_.Visibility() ||
         isOpen(canvases_.worldsUIData) || isOpen(canvases_.shopUIData);
}

bool InspectorAccessor::InspectorPopupForcedBefore() const {
  return state_.firstInspectorPopupHappened;
}
void InspectorAccessor::FirstInspectorPopupHappened() {
  controller_.FirstPopupHappened();
}

// The dirty spots

std::vector<const SkinCluster*> InspectorAccessor::GetDirtyClusters() const {
  return decorations_.GetDirtyDecors();
}
bool InspectorAccessor::CheckSkinClusterUnderInspection(const SkinCluster& cluster) const {
  auto dirty = GetDirtyClusters();
  // Compares identifiers, not addresses, and accepts a match with whichever cluster is dirty, not
  // just the targeted one. Without a fine the answer is false, however dirty the cluster is.
  return Fine.Amount() != 0 && std::any_of(dirty.begin(), dirty.end(), [&](const SkinCluster* other) {
           return other->clusterID == cluster.clusterID;
         });
}

// The fine

void InspectorAccessor::SetFine() {
  // Changes memory but not the save; SetPersistentFine does that. With a dearest current recipe of
  // 500 and a multiplier of 2, the fine is 1000.
  Fine = SavedFine = {definitions_.GetDefinedCurrency(DefinedCurrency::SoftCurrency),
                      recipes_.GetMostExpensivePriceOfCurrentRecipes() * data_.scMultiplier};
}
void InspectorAccessor::SetPersistentFine() {
  // A zero is not written from here; clearing the saved fine is left to ResetFineAmount.
  if (Fine.Amount() > 0) controller_.SetFineAmount(Fine);
}
void InspectorAccessor::ResetFineAmount() {
  // Even a zero fine names the soft currency, so its identifier can still be looked up.
  Fine = {definitions_.GetDefinedCurrency(DefinedCurrency::SoftCurrency), 0};
  controller_.SetFineAmount(Fine);
}
void InspectorAccessor::ResetInspector(bool active) {
  SetInspectingStatus(active);
  ResetFineAmount();
}
bool InspectorAccessor::CheckIfZeroFineFromPersistentData() const {
  // Reads the save, not Fine: the two differ between SetFine and SetPersistentFine.
  return state_.persistentInspectorData.fine.Amount() == 0;
}
void InspectorAccessor::LogPersistantFineData() const {
  logger_.I("Stored fine amount is : " + state_.persistentInspectorData.fine.ToString());
}

// Settling it

void InspectorAccessor::Pay() {
  zeph::BigNum balance = economy_.Get(Fine.Identifier()).CurrentAmount();
  // Takes no more than the player has: a fine of 600 against a balance of 450 becomes 450, and the
  // rest is dropped when Settle clears the fine. Analytics gets the 450 as well.
  CurrencyValue paid = Fine.Amount() > balance ? CurrencyValue(Fine.Identifier(), balance) : Fine;
  // The steps get their own copy of the amount, so they can go on after Settle has set Fine to
  // zero.
  PayInSteps(paid).forget();
  Settle(Settled::Paid, AnalyticsText(paid));
}

void InspectorAccessor::PayWithBT() {
  CurrencyValue token = TicketPrice(definitions_);
  // Returns before Settle, so the fine, the countdown and analytics stay as they were.
  if (!currencies_.CanAffordPurchase(token)) return;
  currencies_.ChangeCurrency(-token);
  Settle(Settled::PaidWithToken, token.Amount().GetReadableName() + "-" + token.Identifier());
}

void InspectorAccessor::SkipPay() {
  Settle(Settled::Skipped, "1-AD");
}

// The number behind the enumerator is what analytics receives, so renumbering Settled would change
// the meaning of the reports. The cost comes in as finished text, because the fine is cleared
// here.
void InspectorAccessor::Settle(Settled how, const std::string& cost) {
  signals_.fire(RestaurantInspectorAnalyticsEvent{int(how), cost});
  ResetInspector(true);  // he is expected again
  // The callbacks are called while the fine is already zero but inspectorCanLeave_ is not yet set
  // by this method.
  RestartCountdown();
  inspectorCanLeave_ = true;
}

// Takes the amount in six equal parts, 0.1 seconds apart: 600 goes as 100 at a time, over about
// half a second. The parameter is a value, since the coroutine outlives the call that started it.
Task<> InspectorAccessor::PayInSteps(CurrencyValue amount) {
  constexpr int steps = 6;
  const CurrencyValue part{amount.Identifier(), amount.Amount() / steps};
  for (int step = 0; step < steps; ++step) {
    currencies_.ChangeCurrency(-part);
    // The screen with the counter may come and go meanwhile.
    if (auto* counter = zeph::Registrator::Get("SCFlightTargetAnim"))
      if (auto* animator = counter->GetRegistratorComponent<IFlightOverTargetAnimator>()) animator->OnPayInterval();
    co_await seconds(0.1);
  }
}

}  // namespace ladle::world
