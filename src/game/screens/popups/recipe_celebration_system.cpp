/*
 * Queues recipe unlocks and opens the celebration popup for them one at a time. The constructor
 * reloads the queue from the preferences, and OnUnlocked adds to it or, for instant recipes, goes
 * straight to Show. ShowWaiting is the one loop that empties the queue, with isShowing_ telling
 * whether it runs. Each change to waiting_ after loading is followed by KeepWaiting, so that
 * memory and preferences agree.
 */
#include "game/screens/popups/recipe_celebration_system.hpp"

#include "engine/device/preferences.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/is_unlocked.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

// The world's identifier is part of key_, so each world keeps a list of its own.
RecipeCelebrationSystem::RecipeCelebrationSystem(const EconomicData& economicData, const PersistentStateData& state,
                                                 IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                                 const ITutorialManager* tutorials,
                                                 const universe::IWorldManager& world, Preferences& preferences,
                                                 SignalBus& signals)
    : economicData_(economicData),
      state_(state),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      world_(world),
      preferences_(preferences),
      key_("NewRecipes_" + world.WorldIdentifier()),
      listening_(signals.on<RecipeUnlockedEvent>(
          [this](const RecipeUnlockedEvent& event) { OnUnlocked(event.RecipeIdentifier); })) {
  const std::string kept = preferences.text(key_);
  // Names that this state does not count as unlocked are dropped, so a stale list cannot celebrate
  // them.
  for (std::string_view recipe : split(kept, ','))
    if (IsUnlockedIn(state.persistentRecipeData, recipe)) waiting_.emplace_back(recipe);
  if (!waiting_.empty()) ShowWaiting().forget();
}

void RecipeCelebrationSystem::OnUnlocked(const std::string& recipe) {
  bool isBoughtNow = Require(economicData_.recipes, recipe).unlockTime.LessThanAFrame();
  if (isBoughtNow) return Show(recipe);
  waiting_.push_back(recipe);
  KeepWaiting();
  // A loop that already runs finds the new entry by itself, as it tests waiting_ again after each
  // popup. A second one would compete for the same front entry.
  if (!isShowing_) ShowWaiting().forget();
}

bool RecipeCelebrationSystem::IsLookingAtTheMenu() const {
  return canvases_.IsCanvasOpen(screens_.MenuUIIdentifier()) &&
         !canvases_.IsCanvasOpen(screens_.SuccessfulRecipeUnlockedUIIdentifier()) && !canvases_.IsPlayerTouching() &&
         !(tutorials_ && tutorials_->ActiveTutorialExists());
}

Task<> RecipeCelebrationSystem::ShowWaiting() {
  While showing(isShowing_);
  // The next one waits until he has left the menu: he may be finding a place there for the first.
  for (bool isFirst = true; !waiting_.empty(); isFirst = false) {
    // Captures isFirst by value, so each pass keeps its own. Looking at the menu is enough for the
    // first recipe alone.
    auto isTime = [=, this] {
      return (isFirst && IsLookingAtTheMenu()) || IsPlayerFree(canvases_, tutorials_, world_);
    };
    co_await WaitForFreeMoment(*this, isTime, 0.6, {});
    // Copied, since erasing the front entry would leave a reference to it pointing at something
    // else.
    const std::string recipe = waiting_.front();
    waiting_.erase(waiting_.begin());
    KeepWaiting();
    // Asked after the wait, because the level or the event may have changed during it.
    if (IsStillNew(recipe)) Show(recipe);
  }
}

/// Not if he has upgraded it meanwhile, or the event is over whose restaurant this is.
bool RecipeCelebrationSystem::IsStillNew(const std::string& recipe) const {
  const auto dish = state_.persistentRecipeData.Find(recipe);
  const auto event = world_.Data().UniverseStateData->persistentEventWorldData.Find(world_.WorldIdentifier());
  return dish && dish->currentLevelState == 1 && (!event || event->state == EventWorldState::Active);
}

// Writes the whole list, such as "soup,cake", which the constructor splits at the commas. An
// identifier must therefore contain none.
void RecipeCelebrationSystem::KeepWaiting() {
  preferences_.set(key_, join(waiting_, ","));
}

void RecipeCelebrationSystem::Show(const std::string& recipe) {
  const std::string& popup = screens_.SuccessfulRecipeUnlockedUIIdentifier();
  if (canvases_.IsUILoadedBefore(popup)) canvases_.RequestCanvas(popup, RecipeUnlockData{recipe});
}

}  // namespace ladle::world
