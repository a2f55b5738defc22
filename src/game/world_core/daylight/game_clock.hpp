#pragma once
#include <functional>
#include <map>

#include "engine/scene/scene_installer.hpp"
#include "foundation/numbers/time_span.hpp"
#include "game/world_core/daylight/game_time.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

/// The restaurant's own day, which passes faster than a real one. It is not saved.
namespace ladle::world::inline game_time {

/// A minute has begun.
struct GameTimeChangedEvent {
  game_time::GameTime GameTime;
  float DayProgress = 0;  // from 0 at midnight up to 1
  DESCRIBED(GameTimeChangedEvent);
};

class IGameTimeSystem {
 public:
  virtual ~IGameTimeSystem() = default;
  virtual GameTime GetGameTime() const = 0;
  virtual float GetDayProgress() const = 0;
};

struct GameTimeSettings {
  GameTime startTimeInGameTime{8};
  zeph::SerializableTimespan oneDayInRealTime{0, 0, 24, 0};  // 1.44 seconds at least
  DESCRIBED(GameTimeSettings);
};

class GameTimeSystem final : public IGameTimeSystem, public ITickable {
 public:
  INJECTED(GameTimeSystem, (GameTimeSettings settings, const Clock& clock, SignalBus& signals));

  GameTime GetGameTime() const override { return currentGameTime_; }
  float GetDayProgress() const override { return float(currentGameTime_.TotalMinutes()) / GameTime::minutesOfDay; }
  /// Passes every minute that belongs to the frame.
  void Tick() override;

 private:
  const Clock& clock_;
  SignalBus& signals_;
  GameTime currentGameTime_;
  int realMilisecondsPerGameMinute_, heldUp_ = 0;
};

class IGameTimeTimeline {
 public:
  virtual ~IGameTimeTimeline() = default;
  /// Calls back once, the next time it is exactly so late.
  virtual Subscription AddEvent(GameTime gameTime, std::function<void(GameTime)> action) = 0;
};

class GameTimeTimeline final : public IGameTimeTimeline {
 public:
  INJECTED(GameTimeTimeline, (SignalBus & signals));
  Subscription AddEvent(GameTime gameTime, std::function<void(GameTime)> action) override;

 private:
  void OnGameTimeChanged(const GameTimeChangedEvent& event);
  std::map<GameTime, Event<GameTime>> addedEvents_;
  Subscription listening_;
};

class GameTimeInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(GameTimeInstaller);
  GameTimeSettings dayNightSettings;
};

class GameTimeTimelineInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(GameTimeTimelineInstaller);
};

}  // namespace ladle::world::inline game_time
