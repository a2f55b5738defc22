#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Its object leads to a screen, and is not there in a world that does without that screen.
class NeedsScreen final : public Component {
  DESCRIBED(NeedsScreen);
  void created() override;

  std::string screen_;  // its identifier
  const IVisualAccessor* visuals_ = nullptr;
  WANTS(NeedsScreen, visuals_);
};

}  // namespace ladle::world::inline ui
