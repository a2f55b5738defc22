#include "game/world_core/daylight/day_night_tint.hpp"

#include <stdexcept>

#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/world_core/daylight/game_clock.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

inline namespace day_night_tint {

CLASS_SPACE("DayNightTint")

FIELDS(TimeGradientUnit, time, tint, shadowAlpha, lightValue)
FIELDS(DayNightTintSettings, timeGradient, lampColour)
FIELDS(DNTInstaller, settings)

TimeGradientUnit ConvertTimeToTint(const std::vector<TimeGradientUnit>& gradient, GameTime time) {
  for (std::size_t i = 1; i <= gradient.size(); ++i) {
    const TimeGradientUnit &floor = gradient[i - 1], &ceil = gradient[i % gradient.size()];
    if (!GameTime::IsInBetween(time, floor.time, ceil.time)) continue;
    float share = GameTime::Normalize(floor.time, ceil.time, time);
    auto between = [share](float from, float to) { return from + (to - from) * share; };
    return {time, mix(floor.tint, ceil.tint, share), between(floor.shadowAlpha, ceil.shadowAlpha),
            between(floor.lightValue, ceil.lightValue)};
  }
  return {time, {0, 0, 0, 0}, 0, 0};
}

DayNightTintManager::DayNightTintManager(const DayNightTintSettings& settings, Given<Views&> views,
                                         const IGameTimeSystem& gameTimeSystem, SignalBus& signals)
    : tintSettings_(settings),
      views_(views),
      gameTimeSystem_(gameTimeSystem),
      noon_(views_.light),
      listening_(signals.on<GameTimeChangedEvent>([this] { Apply(); })) {}

void DayNightTintManager::SetActive(bool state) {
  isActive_ = state;
  Apply();
}

void DayNightTintManager::Apply() {
  if (!isActive_) return;
  TimeGradientUnit now = ConvertTimeToTint(tintSettings_.timeGradient, gameTimeSystem_.GetGameTime());
  WorldLight& light = views_.light;
  light.day = now.tint;
  light.lamplight = mix(now.tint, tintSettings_.lampColour, now.lightValue);
  // What the sun loses comes from everywhere, so the ground stays as bright while shadows fade.
  const Colour &sun = noon_.sun, &ambient = noon_.ambient;
  float spread = (1 - now.shadowAlpha) * glm::normalize(noon_.towardsSun).y;
  light.sun = sun.scaled(now.shadowAlpha);
  light.ambient = {ambient.r + sun.r * spread, ambient.g + sun.g * spread, ambient.b + sun.b * spread};
}

void DNTInstaller::Install(Container& container) {
  auto& gradient = settings.timeGradient;
  for (std::size_t i = 1; i < gradient.size(); ++i) {
    GameTime first = gradient[0].time;
    if (gradient[i].time - first <= gradient[i - 1].time - first)
      throw std::invalid_argument("Must be sorted and non duplicate!");
  }
  container.bindInstance<const DayNightTintSettings>(settings);
  container.bind<DayNightTintManager>().given(Given<Views&>{scene().part<Views>()}).andInterfaces().atStart();
}

}  // namespace day_night_tint

WorldActiveStateSystem::WorldActiveStateSystem(universe::IWorldManager& world, IDayNightTintManager* tint,
                                               ICameraController* camera) {
  if (camera) camera->OffsetCameraBounds(world.GetGlobalWorldCenter());
  listening_ = world.BindToWorldState([tint, camera](bool isActive) {
    if (tint) tint->SetActive(isActive);
    if (camera) camera->SetActive(isActive);
  });
}

}  // namespace ladle::world
