#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/world_core/daylight/game_time.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

/// The light of a world, which follows the restaurant's clock.
namespace ladle::world {

inline namespace day_night_tint {

/// How the day looks at one time. Between two of these it changes evenly.
struct TimeGradientUnit {
  GameTime time;
  Colour tint;            // of all that no lamp shines on
  float shadowAlpha = 1;  // how deep shadows are, from 0 to 1
  float lightValue = 0;   // how bright lamps are, from 0 to 1
  DESCRIBED(TimeGradientUnit);
};

struct DayNightTintSettings {
  std::vector<TimeGradientUnit> timeGradient;  // once round the clock, from any time on
  Colour lampColour;
  DESCRIBED(DayNightTintSettings);
};

/// Without a gradient it is black.
TimeGradientUnit ConvertTimeToTint(const std::vector<TimeGradientUnit>& gradient, GameTime time);

class IDayNightTintManager {
 public:
  virtual ~IDayNightTintManager() = default;
  /// Worlds that nobody sees keep the light they had.
  virtual void SetActive(bool state) = 0;
};

/// Changes the light of the whole scene and nothing else, so it costs the same however much there is to see.
class DayNightTintManager final : public IDayNightTintManager {
 public:
  INJECTED(DayNightTintManager, (const DayNightTintSettings& settings, Given<Views&> views,
                                 const IGameTimeSystem& gameTimeSystem, SignalBus& signals));
  void SetActive(bool state) override;

 private:
  void Apply();

  const DayNightTintSettings& tintSettings_;
  Views& views_;
  const IGameTimeSystem& gameTimeSystem_;
  const WorldLight noon_;
  bool isActive_ = false;
  Subscription listening_;
};

class DNTInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(DNTInstaller);
  DayNightTintSettings settings;
};

}  // namespace day_night_tint

inline namespace systems {

/// Lets only the world that the player is in follow its clock, and have a camera.
class WorldActiveStateSystem final {
 public:
  INJECTED(WorldActiveStateSystem,
           (universe::IWorldManager & world, IDayNightTintManager* tint, ICameraController* camera));

 private:
  Subscription listening_;
};

}  // namespace systems

}  // namespace ladle::world
