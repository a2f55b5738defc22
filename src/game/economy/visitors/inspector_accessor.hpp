#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace decorations {
class IDecorationsDataHolder;
struct SkinCluster;
}  // namespace decorations

inline namespace accessors {

/// The inspector comes now and then and looks at a dirty spot. If the player does not clean it in time, he is fined. An
/// unpaid fine stays in the save.
///
/// This holds the state and the rules of his visits; who walks him through the restaurant leads them.
class InspectorAccessor final : public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(InspectorAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, InspectorController& controller,
            ICurrencyController& currencies, EconomyContextAccessor& economy,
            const CurrencyDefinitionAccessor& definitions, RecipeContextAccessor& recipes,
            const IVisualAccessor& visuals, IDecorationsDataHolder& decorations, const IDecorationMode& decorationMode,
            const ITutorialManager& tutorials, const IUICanvasManager& screens, const Clock& clock, SignalBus& signals,
            zeph::IZephLogger& logger));

  void Initialize() override;
  void Dispose() override;

  // Seconds
  float InitialSpawnDelay() const;
  float SpawnFrequency() const;
  int InspectingDurationSeconds() const;
  const std::string& RestaurantInspectorPrefabAddress() const;

  // A visit
  void InspectStart();
  bool IsInspecting() const;
  void SetInspectingStatus(bool isInspecting);
  /// Then he need not come.
  bool CheckIfRestaurantHadBeenCleanedWhenInspectorWasOnItsWay();
  void SetStartTime();
  /// Negative when the time is over.
  float GetRemainingTime() const;
  /// His time stands still while the player cannot see to the restaurant.
  bool FreezeInspection() const;
  void SetFreezeInspection(bool freeze) { freezeInspection_ = freeze; }
  bool InspectorCanLeave() const { return inspectorCanLeave_ && !FreezeInspection(); }
  void FreeInspector() { inspectorCanLeave_ = true; }
  bool InspectorPopupForcedBefore() const;
  void FirstInspectorPopupHappened();

  // The dirty spots, one of which he looks at
  const SkinCluster* GetTargetedCluster() const { return targetedCluster_; }
  std::vector<const SkinCluster*> GetDirtyClusters() const;
  bool CheckSkinClusterUnderInspection(const SkinCluster& cluster) const;

  // The fine: in memory, as it was last set or loaded, and in the save
  CurrencyValue Fine, SavedFine;
  void SetFine();
  void SetPersistentFine();
  void ResetFineAmount();
  void ResetInspector(bool active);
  bool CheckIfZeroFineFromPersistentData() const;
  bool CheckIfZeroFineFromAccessorData() const { return Fine.Amount() == 0; }
  void LogPersistantFineData() const;

  // Ways to settle it, after which the next visit can be waited for
  /// With all that the player has if that is less. It goes in steps, so that he can watch it.
  void Pay();
  /// With a token; without one nothing happens.
  void PayWithBT();
  /// He has watched an advertisement instead.
  void SkipPay();
  void RestartCountdown() { restart_(); }
  Subscription RegisterToRestart(std::function<void()> callback) { return restart_.add(std::move(callback)); }

  /// What the last tick of the countdown said.
  float TimerTime = 0;

 private:
  /// For analytics.
  enum class Settled { Paid = 3, Skipped = 4, PaidWithToken = 5 };

  void Settle(Settled how, const std::string& cost);
  Task<> PayInSteps(CurrencyValue amount);

  const InspectorEconomicData& data_;
  const CanvasUIsData& canvases_;
  const PersistentStateData& state_;
  InspectorController& controller_;
  ICurrencyController& currencies_;
  EconomyContextAccessor& economy_;
  const CurrencyDefinitionAccessor& definitions_;
  RecipeContextAccessor& recipes_;
  const IVisualAccessor& visuals_;
  IDecorationsDataHolder& decorations_;
  const IDecorationMode& decorationMode_;
  const ITutorialManager& tutorials_;
  const IUICanvasManager& screens_;
  const Clock& clock_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;

  double startTime_ = 0;
  const SkinCluster* targetedCluster_ = nullptr;
  bool freezeInspection_ = false, inspectorCanLeave_ = false;
  Event<> restart_;
  Subscriptions listening_;
};

}  // namespace accessors

}  // namespace ladle::world
