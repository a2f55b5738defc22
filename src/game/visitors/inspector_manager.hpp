#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace accessors {
class DecorationAccessor;
}
class RestaurantInspector;

/// Leads the inspector's visits: the wait for one, the countdown, and its end with a clean spot or a fine. No visit
/// follows while a fine is due. The first one waits for the tutorials' EnableInspectorEvent. The wait between two goes
/// on while the game is closed, so that whoever comes often isn't inspected each time.
class InspectorManager final : public Component {
 public:
  INJECT(InspectorManager,
         (InspectorAccessor & accessor, DecorationAccessor& decorations, Owned<zeph::ITrackableAssetProvider> assets,
          IUICanvasManager& canvases, const CanvasUIsAccessor& screens, Preferences& preferences,
          const universe::IWorldManager& world, SignalBus& signals, zeph::IZephLogger& logger));

  void InspectorClicked();
  void RestaurantGotCleanedWhileInspectorArriving();
  /// For developers. Nothing during a visit, or while a fine is due.
  void ComeAtOnce();

 private:
  DESCRIBED(InspectorManager);
  void started() override;
  Task<> CreateInspector();
  /// One thing is waited for at a time: this ends the wait before it.
  CancelToken NextWait();

  Task<> FirstSpawn(CancelToken wait);
  Task<> RemindOfFine(CancelToken wait);
  void RestartCountdown();
  /// Seconds, for a first visit since the game was opened.
  double RestOfWait() const;
  Task<> SpawnDelay(CancelToken wait, double delay);

  void InspectionStart();
  void Pass();
  void StartCountdown();
  Task<> FineCountdown(CancelToken wait);
  void DecorUnlock(const std::string& skinID);
  std::ptrdiff_t CountDirtySpots() const;
  void DecorCleaned();
  void Fine();
  void InspectionEnd();

  Ref<Object> spawnPoint_;
  std::vector<Ref<Object>> productionZoneRoamPoints_, customerZoneRoamPoints_;

  InspectorAccessor* accessor_ = nullptr;
  DecorationAccessor* decorations_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  Preferences* preferences_ = nullptr;
  std::string nextVisitKey_;  // minutes since 1970
  SignalBus* signals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  Ref<RestaurantInspector> inspector_;
  Completion<> enabled_;
  CancelSource wait_;
  bool isVisiting_ = false, currentlyInspecting_ = false;  // from his setting out; from his arrival
  std::ptrdiff_t dirtyOnArrival_ = 0;
  Subscriptions listening_;
};

}  // namespace ladle::world
