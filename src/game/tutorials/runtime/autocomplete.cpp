/*
 * Fires a tutorial's start event and then sets its attempted and complete marks, without running
 * any of its steps.
 */
#include "game/tutorials/runtime/autocomplete.hpp"

#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline tutorials {

void AutocompleteTutorial(const std::string& identifier, ITutorialDataAccess& marks, SignalBus& signals) {
  // A repeated call fires and writes nothing.
  if (marks.IsTutorialCompleted(identifier)) return;
  signals.fire(TutorialAboutToStartEvent{identifier});
  marks.SetTutorialAttempted(identifier);
  marks.SetTutorialComplete(identifier);
}

}  // namespace ladle::world::inline tutorials
