#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "game/data/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace ui {

/// What the popup that celebrates a new recipe is opened with.
struct RecipeUnlockData {
  std::string RecipeIdentifier;
};

}  // namespace ui

inline namespace systems {

/// Shows the player each recipe that is unlocked, right away if he has just bought it. Others have taken their time,
/// perhaps while the game was closed. They wait until he looks at the menu or nothing else has his attention, and for
/// each other; also over a restart, since a game that was put away for long begins anew.
class RecipeCelebrationSystem final : public Lifetime {
 public:
  INJECTED(RecipeCelebrationSystem,
           (const EconomicData& economicData, const PersistentStateData& state, IUICanvasManager& canvases,
            const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, const universe::IWorldManager& world,
            Preferences& preferences, SignalBus& signals));

 private:
  void OnUnlocked(const std::string& recipe);
  bool IsLookingAtTheMenu() const;
  void Show(const std::string& recipe);
  Task<> ShowWaiting();
  bool IsStillNew(const std::string& recipe) const;
  void KeepWaiting();

  const EconomicData& economicData_;
  const PersistentStateData& state_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  const universe::IWorldManager& world_;
  Preferences& preferences_;
  const std::string key_;
  std::vector<std::string> waiting_;
  bool isShowing_ = false;
  Subscription listening_;
};

}  // namespace systems

}  // namespace ladle::world
