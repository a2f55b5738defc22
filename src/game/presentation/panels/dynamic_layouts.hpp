#pragma once
#include <utility>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// How a rectangle lies on a screen of one shape.
struct RectValuePair {
  glm::vec2 resolution{1, 1};
  Ref<Rectangle> referenceTransform;
  float Ratio() const { return resolution.y / resolution.x; }
  DESCRIBED(RectValuePair);
};

/// Blends its rectangle between those of the two references whose screens are nearest in shape to the real one.
class DynamicRectTransform final : public Component {
 public:
  void FixRectTransform();
  /// The nearest that is no higher, and the nearest that is no lower; either may be missing.
  std::pair<const RectValuePair*, const RectValuePair*> GetTwoTargets(float aspectRatio) const;
  static void LerpRectTransform(Rectangle& target, const Rectangle& first, const Rectangle& second, float value);

 private:
  DESCRIBED(DynamicRectTransform);
  void created() override;
  void update() override;

  std::vector<RectValuePair> references_;
  glm::vec2 lastResolution_{0, 0};
};

/// Stretches its rectangle up to those of its neighbours that it has.
class DynamicAligner final : public Component {
  DESCRIBED(DynamicAligner);
  void update() override;

  Ref<Rectangle> leftRectTransform_, upRectTransform_, rightRectTransform_, downRectTransform_;
};

/// Lets the Row beside it place its children once for each size of the screen, so that others can move them then.
class HorizontalLayoutBaker final : public Component {
 public:
  void FixComponent();

 private:
  DESCRIBED(HorizontalLayoutBaker);
  void enabled() override { lastResolution_ = {0, 0}; }
  void update() override;

  glm::vec2 lastResolution_{0, 0};
};

}  // namespace ladle::world::inline ui
