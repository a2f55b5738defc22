/*
 * Carries the popup of a caught mouse over to the next start of the game. NoteCatch writes a key
 * of its own for each world into the preferences, the earn callback removes it, and started()
 * reads it to decide whether the popup has to come back. Open waits for the end of decoration
 * mode; OpenAgain puts further waits in front of that, for loading, the greeting and a free
 * player.
 */
#include "game/visitors/mouse_reward_offer.hpp"

#include "engine/device/preferences.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(MouseRewardOffer)

static constexpr double greetingSeconds = 3;  // in which what greets the player has opened

void MouseRewardOffer::Inject(RestaurantMouseDataAccessor& mouse, IUICanvasManager& canvases,
                              const CanvasUIsAccessor& screens, const UILoader& loader, IDataSaveSystem& saves,
                              Preferences& preferences, const universe::IWorldManager& world,
                              const ITutorialManager* tutorials) {
  mouse_ = &mouse;
  canvases_ = &canvases;
  screens_ = &screens;
  loader_ = &loader;
  tutorials_ = tutorials;
  preferences_ = &preferences;
  noteKey_ = "CaughtMouse" + world.WorldIdentifier();
  listening_ = mouse.RegisterToEarn([this, &saves] {
    saves.ForceSaveData(false, false).forget();
    preferences_->remove(noteKey_);
  });
}

void MouseRewardOffer::started() {
  if (!preferences_->has(noteKey_)) return;
  // The note holds SCDeclined as it was at the catch, 0 or 1. With a note of 1 and an accessor
  // that now says 0, the two differ, and the decline is repeated before the popup is asked for.
  if (preferences_->integer(noteKey_) != int(mouse_->SCDeclined())) mouse_->RewardDeclined();
  OpenAgain().forget();
}

/// The note tells which of the two currencies it has dropped.
void MouseRewardOffer::NoteCatch() {
  preferences_->set(noteKey_, int(mouse_->SCDeclined()));
}

Task<> MouseRewardOffer::Open() {
  co_await when([this] { return !canvases_->IsDecorationModeActive(); });
  canvases_->RequestCanvas(screens_->RestaurantMouseUIIdentifier(), RestaurantMousePopupData{"World"});
}

Task<> MouseRewardOffer::OpenAgain() {
  co_await when([this] { return loader_->LoadingComplete(); });
  co_await seconds(greetingSeconds);
  co_await when([this] { return IsPlayerFree(*canvases_, tutorials_); });
  // The reward can be earned during the waits above, which removes the note. Without this second
  // look the popup would open for a reward that has been paid.
  if (preferences_->has(noteKey_)) co_await Open();
}

}  // namespace ladle::world
