/*
 * Turns game signals into requests for tutorials. At the start the system runs a catch-up graph
 * and makes followers for its triggers, passing over those whose tutorial is already complete. A
 * follower asks the starter at each fitting signal and stops listening once the tutorial
 * completes.
 */
#include "game/tutorials/runtime/tutorial_trigger_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/events/service_events.hpp"

namespace ladle::world {

TutorialTriggerFollower::TutorialTriggerFollower(TutorialTrigger trigger, TutorialStarter& starter, SignalBus& signals)
    : trigger_(std::move(trigger)), starter_(starter) {
  // Asking for a switched-off tutorial completes it, so the request goes out at once and no signal
  // is needed.
  if (starter_.IsSwitchedOff(trigger_.targetTutorial)) {
    Request().forget();
    return;
  }
  listening_ += trigger_.Follow(signals, [this](const AnySignal&) { Request().forget(); });
  // Another trigger may have the same target, so the tutorial can complete without this follower's
  // own request.
  listening_ += signals.on<TutorialCompleteEvent>([this](const TutorialCompleteEvent& event) {
    if (event.TutorialIdentifier == trigger_.targetTutorial) Unsubscribe();
  });
}

Task<> TutorialTriggerFollower::Request() {
  if ((co_await starter_.TutorialSequence(trigger_.targetTutorial)).completed) Unsubscribe();
}

/// The runner logs what fails.
Task<> TutorialTriggerSystem::CatchUp() {
  if (!data_.catchUp || tutorials_.GetAllUncompleteTutorialAddresses().empty()) co_return;
  const Owned<zeph::GraphRunner> runner = makeRunner_(data_.catchUp, nullptr);
  co_await runner->Execute({});
}

void TutorialTriggerSystem::Initialize() {
  // Not awaited, so a graph that suspends does not hold up the followers.
  CatchUp().forget();
  for (const TutorialTrigger& trigger : data_.eventTriggers) {
    const std::string& target = trigger.targetTutorial;
    if (!tutorials_.IsTutorialAddressValid(target))
      logger_.E("Invalid tutorial address: {0}", {target});
    else if (!tutorials_.IsPending(target))
      continue;
    // Caught for each trigger by itself, so one with an unknown signal does not stop the rest.
    try {
      followers_.push_back(makeFollower_(trigger));
    } catch (const std::exception&) {
      logger_.E("The trigger of the tutorial {0} cannot be followed", {target}, std::current_exception());
    }
  }
}

}  // namespace ladle::world
