/*
 * Tells the parts of the tutorial canvas which tutorial comes next, and afterwards resets the
 * input and display helpers that tutorials share.
 */
#include "game/tutorials/runtime/tutorial_canvas.hpp"

#include "engine/scene/object.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "game/tutorials/framework/dialogue.hpp"
#include "game/tutorials/framework/pointer_settings.hpp"
#include "game/world_core/taps/world_click_manager.hpp"

namespace ladle::world::inline tutorials {

FIELDS(TutorialCanvas)

void TutorialCanvas::SetUpCanvas(const std::string& identifier) {
  // Parts are looked up at each call, so ones added since are reached too.
  for (auto* part : object().getAllBelow<ITutorialCanvasPart>()) part->SetUpCanvas(identifier);
}

// Resets everything without asking what was in use, so it also suits a tutorial that failed
// midway.
void TutorialCanvas::Clear() {
  taps_->SetFilterMode(false);
  blocker_->Deactivate();
  visualBlocker_->Deactivate();
  pointer_->Deactivate();
  dialogue_->EndDialogue();
  dialogue_->SetCameraCenterState(false);
}

}  // namespace ladle::world::inline tutorials
