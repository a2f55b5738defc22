#include "game/visitors/inspector_manager.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/agents/casting.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/visitors/restaurant_inspector.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(InspectorManager, spawnPoint_, productionZoneRoamPoints_, customerZoneRoamPoints_)

static constexpr double resumeSeconds = 5;
static constexpr int countdownStarted = 0, cleanedInTime = 6;  // for analytics

void InspectorManager::Inject(InspectorAccessor& accessor, DecorationAccessor& decorations,
                              Owned<zeph::ITrackableAssetProvider> assets, IUICanvasManager& canvases,
                              const CanvasUIsAccessor& screens, Preferences& preferences,
                              const universe::IWorldManager& world, SignalBus& signals, zeph::IZephLogger& logger) {
  accessor_ = &accessor;
  decorations_ = &decorations;
  assets_ = std::move(assets);
  canvases_ = &canvases;
  screens_ = &screens;
  preferences_ = &preferences;
  nextVisitKey_ = "NextInspection" + world.WorldIdentifier();
  signals_ = &signals;
  logger_ = &logger;
  // An open gate says so before the first frame.
  listening_ += signals.on<EnableInspectorEvent>([this](const EnableInspectorEvent&) { enabled_.set(); });
}

void InspectorManager::started() {
  listening_ += accessor_->RegisterToRestart([this] { RestartCountdown(); });
  CreateInspector().forget();
  logger_->I("Inspector Manager is initialized.");
  listening_ += signals_->on<InspectorDecorationUnlock>([this](auto& event) { DecorUnlock(event.SkinID); });
  listening_ += decorations_->RegisterToDecorationChange([this] {  // a skin that he owns already is not unlocked again
    if (currentlyInspecting_ && CountDirtySpots() < dirtyOnArrival_) DecorCleaned();
  });
  listening_ += signals_->on<InspectionStartedEvent>([this](auto&) { StartCountdown(); });
  accessor_->LogPersistantFineData();
  if (accessor_->IsInspecting()) {
    logger_->I("Inspection will continue from the previous session.");
    SpawnDelay(NextWait(), resumeSeconds).forget();
  } else if (!accessor_->CheckIfZeroFineFromPersistentData()) {
    RemindOfFine(NextWait()).forget();
    logger_->I("Inspector's fine wasn't paid from last session.");
  } else {
    FirstSpawn(NextWait()).forget();
  }
}

Task<> InspectorManager::CreateInspector() {
  inspector_ =
      co_await LoadActor<RestaurantInspector>(*this, *assets_, accessor_->RestaurantInspectorPrefabAddress(), *logger_);
  if (inspector_) inspector_->SetInspector(spawnPoint_, *this);
}

// Between visits

CancelToken InspectorManager::NextWait() {
  std::exchange(wait_, CancelSource()).cancel();
  return wait_.token();
}

Task<> InspectorManager::FirstSpawn(CancelToken wait) {
  co_await enabled_.endedBy(wait);
  co_await SpawnDelay(wait, RestOfWait());
}

Task<> InspectorManager::RemindOfFine(CancelToken wait) {
  co_await seconds(resumeSeconds, wait);
  signals_->fire(InspectionEndedEvent{});
}

static int MinutesNow() {
  return int(std::chrono::floor<std::chrono::minutes>(Loop::current().clock().steadyUtc()).time_since_epoch().count());
}

void InspectorManager::RestartCountdown() {
  accessor_->SetInspectingStatus(false);  // whoever has settled a fine isn't visited again at the next start
  preferences_->set(nextVisitKey_, MinutesNow() + int(accessor_->SpawnFrequency() / 60));
  SpawnDelay(NextWait(), accessor_->SpawnFrequency()).forget();
}

double InspectorManager::RestOfWait() const {
  const double least = accessor_->InitialSpawnDelay(), most = std::max<double>(least, accessor_->SpawnFrequency());
  return std::clamp((preferences_->integer(nextVisitKey_) - MinutesNow()) * 60.0, least, most);
}

void InspectorManager::ComeAtOnce() {
  if (!isVisiting_ && accessor_->CheckIfZeroFineFromPersistentData()) SpawnDelay(NextWait(), 0).forget();
}

Task<> InspectorManager::SpawnDelay(CancelToken wait, double delay) {
  co_await seconds(delay, wait);
  co_await when([this] { return inspector_ && !accessor_->FreezeInspection(); }, wait);
  InspectionStart();
}

// A visit

void InspectorManager::InspectionStart() {
  accessor_->InspectStart();
  isVisiting_ = true;
  logger_->I("Inspection started.");
  const SkinCluster* spot = accessor_->GetTargetedCluster();
  if (!spot) {
    logger_->I("Inspection resulted with optimal results, the restaurant is clean.");
    return Pass();
  }
  logger_->I("The restaurant is dirty. Inspector is on its way.");
  bool inProduction = spot->restaurantZone == ClusterZone::Production;
  inspector_->InspectDecor(inProduction ? productionZoneRoamPoints_ : customerZoneRoamPoints_).forget();
}

void InspectorManager::RestaurantGotCleanedWhileInspectorArriving() {
  logger_->I(
      "Inspection resulted with optimal results, the restaurant has been cleaned while the inspector was on its way.");
  Pass();
}

void InspectorManager::Pass() {
  accessor_->ResetFineAmount();
  RestartCountdown();
  InspectionEnd();
}

void InspectorManager::InspectorClicked() {
  if (currentlyInspecting_) canvases_->RequestCanvas(screens_->InspectorUIIdentifier());
}

void InspectorManager::StartCountdown() {
  currentlyInspecting_ = true;
  dirtyOnArrival_ = CountDirtySpots();
  accessor_->SetFine();
  FineCountdown(NextWait()).forget();
  accessor_->SetStartTime();
  signals_->fire(RestaurantInspectorAnalyticsEvent{countdownStarted, AnalyticsText(accessor_->Fine)});
}

Task<> InspectorManager::FineCountdown(CancelToken wait) {
  for (int remaining = accessor_->InspectingDurationSeconds(); remaining > 0;) {
    co_await seconds(1, wait);
    if (!accessor_->FreezeInspection()) --remaining;
    signals_->fire(InspectionTimeUpdateEvent{float(remaining)});
  }
  if (currentlyInspecting_) Fine();
}

// Its end

void InspectorManager::DecorUnlock(const std::string& skinID) {
  if (!currentlyInspecting_) return;
  for (const SkinCluster* spot : accessor_->GetDirtyClusters())
    for (const SkinData& skin : spot->skins)
      if (skin.skinID == skinID) return DecorCleaned();
}

/// Of those that he has set out for.
std::ptrdiff_t InspectorManager::CountDirtySpots() const {
  return std::ranges::count_if(accessor_->GetDirtyClusters(),
                               [this](auto* spot) { return decorations_->GetDecorationSkinIsDirty(*spot); });
}

void InspectorManager::DecorCleaned() {
  logger_->I("The owner managed to clean the restaurant before getting fined.");
  accessor_->ResetFineAmount();
  accessor_->FreeInspector();
  InspectionEnd();
  const std::string& popup = screens_->InspectorUIIdentifier();
  if (canvases_->IsCanvasOpen(popup)) canvases_->CloseCanvas(popup);
  RestartCountdown();
  signals_->fire(InspectionEndedEvent{});
  signals_->fire(InspectionTimeUpdateEvent{0});
  signals_->fire(RestaurantInspectorAnalyticsEvent{cleanedInTime, "0-SC"});
}

void InspectorManager::Fine() {
  logger_->I("The owner failed to meet the minimum health standards and the inspector gave a hefty fine of " +
             accessor_->Fine.Amount().GetReadableName());
  inspector_->FailInspection();
  InspectionEnd();
  if (accessor_->CheckIfZeroFineFromPersistentData()) {  // a menu that earns nothing: no payment would ever free him
    accessor_->FreeInspector();
    RestartCountdown();
  }
  signals_->fire(InspectionEndedEvent{});
}

void InspectorManager::InspectionEnd() {
  inspector_->StopInspection();
  accessor_->SetInspectingStatus(false);
  accessor_->SetPersistentFine();
  isVisiting_ = currentlyInspecting_ = false;
  logger_->I("The inspection is officially over.");
}

}  // namespace ladle::world
