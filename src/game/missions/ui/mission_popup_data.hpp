/*
 * Carries the way of opening and the mission, which may be null, to the mission popup.
 */
#pragma once
#include <memory>
#include <string>

#include "game/missions/forward.hpp"

namespace ladle::world::inline ui {

struct MissionPopupCanvasData {
  static constexpr const char* canvasIdentifier = "missionPopupUI";

  std::string OpenType;
  std::shared_ptr<world::MissionAccessor> MissionAccessor;
};

}  // namespace ladle::world::inline ui
