#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Makes a panel as high as its content, and lets its neighbours make room.
class HeightRegenerator final : public Component {
 public:
  /// Whenever the content may have another height.
  void HeightChanged();

 private:
  DESCRIBED(HeightRegenerator);
  void created() override;

  Ref<Rectangle> panelToScale_, contentRect_;
  std::vector<Ref<Rectangle>> rectsToMove_, rectsToMoveAndRescale_, rectsToRescale_;
  float heightMargin_ = 0, max_ = 0;
  bool shouldSetMax_ = false, inverseCalculation_ = false;
  Ref<Rectangle> reference_;  // if there is one, the margin is for its having this height to width
  float referenceRatio_ = 1;
  float oldHeight_ = 0;
};

}  // namespace ladle::world::inline ui
