#pragma once
#include <vector>

#include "engine/scene/component.hpp"
#include "game/world_core/daylight/game_time.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline lightshaft {

/// Not everybody turns his light on at the same time, or at all.
struct LightshaftTimeData {
  float chanceOfTurningOn = 1;
  std::vector<GameTime> turnOnTimes, turnOffTimes;
  DESCRIBED(LightshaftTimeData);
};

/// Shows and hides its object, each day at other times.
class LightshaftElement final : public Component {
  DESCRIBED(LightshaftElement);
  void started() override;
  void TurnOn();
  void TurnOff();
  GameTime AnyOf(const std::vector<GameTime>& times) const;

  LightshaftTimeData lightshaftTimeData;
  IGameTimeTimeline* timeline_ = nullptr;
  const IGameTimeSystem* clock_ = nullptr;
  Random* random_ = nullptr;
  Subscription next_;
  WANTS(LightshaftElement, timeline_, clock_, random_);
};

}  // namespace ladle::world::inline lightshaft
