#pragma once
#include "engine/scene/component.hpp"
#include "game/data/session_info.hpp"

namespace ladle::world::inline development {

/// A component with which developers try something out. In any other build it is gone before its first hook, so one
/// that was left in a scene never reaches a player.
class DevelopmentScript : public Component {
 public:
  INJECT(DevelopmentScript, (const SessionInfo& session)) {
    if (!session.IsDevelopmentBuild()) destroy();
  }
};

}  // namespace ladle::world::inline development
