/*
 * Switches a scene object on and off by the game clock in an endless chain: TurnOn books TurnOff
 * with the timeline and TurnOff books TurnOn, each at a time drawn anew from the lists.
 */
#include "game/world_core/daylight/lightshaft_element.hpp"

#include "engine/scene/object.hpp"
#include "game/world_core/daylight/game_clock.hpp"
#include "kernel/class.hpp"
#include "kernel/random.hpp"

namespace ladle::world::inline lightshaft {

CLASS_SPACE("Lightshaft")

FIELDS(LightshaftTimeData, chanceOfTurningOn, turnOnTimes, turnOffTimes)
FIELDS(LightshaftElement, lightshaftTimeData)

GameTime LightshaftElement::AnyOf(const std::vector<GameTime>& times) const {
  return times.at(random_->index(times.size()));
}

void LightshaftElement::started() {
  GameTime on = AnyOf(lightshaftTimeData.turnOnTimes), off = AnyOf(lightshaftTimeData.turnOffTimes);
  // The window may cross midnight: from 18:00 to 02:00, 23:00 is 5 hours into 8, so TurnOn is
  // called.
  GameTime::IsInBetween(clock_->GetGameTime(), on, off) ? TurnOn() : TurnOff();
}

void LightshaftElement::TurnOn() {
  // Losing the draw skips only the showing; the next TurnOff is booked all the same, so the chain
  // goes on.
  if (random_->chance(lightshaftTimeData.chanceOfTurningOn)) object().setActive(true);
  next_ = timeline_->AddEvent(AnyOf(lightshaftTimeData.turnOffTimes), [this](GameTime) { TurnOff(); });
}

void LightshaftElement::TurnOff() {
  object().setActive(false);
  next_ = timeline_->AddEvent(AnyOf(lightshaftTimeData.turnOnTimes), [this](GameTime) { TurnOn(); });
}

}  // namespace ladle::world::inline lightshaft
