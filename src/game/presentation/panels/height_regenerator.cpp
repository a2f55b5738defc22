/*
 * Sets a panel's height from its content plus a margin, then shifts and resizes other rectangles
 * by shares of the difference. created() takes the starting height and adapts the margin;
 * HeightChanged must be called after each change of content.
 */
#include "game/presentation/panels/height_regenerator.hpp"

#include <algorithm>
#include <cmath>

#include "engine/ui/rectangle.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

FIELDS(HeightRegenerator, panelToScale_, contentRect_, rectsToMove_, rectsToMoveAndRescale_, rectsToRescale_,
       heightMargin_, max_, shouldSetMax_, inverseCalculation_, reference_, referenceRatio_)
METHODS(HeightRegenerator, HeightChanged)

static void Change(Rectangle& rectangle, float up, float higher) {
  rectangle.setAnchoredPosition(rectangle.anchoredPosition() + glm::vec2(0, up));
  rectangle.setSizeDelta(rectangle.sizeDelta() + glm::vec2(0, higher));
}

static float Outwards(const Rectangle& rectangle) {
  return rectangle.object().localPosition().y > 0 ? 1 : -1;
}

void HeightRegenerator::created() {
  oldHeight_ = panelToScale_->size().y;
  // A margin of 100 for a ratio of 2 becomes 75 if the reference is 1000 wide and 1500 high.
  if (reference_ && reference_->size().x > 0)
    heightMargin_ *= reference_->size().y / reference_->size().x / referenceRatio_;
}

void HeightRegenerator::HeightChanged() {
  constexpr float tolerance = 1;
  float content = contentRect_->size().y;
  float height = (shouldSetMax_ ? std::min(content, max_) : content) + heightMargin_;
  // oldHeight_ stays as it is here, so small changes add up until they reach the tolerance.
  if (std::abs(oldHeight_ - height) < tolerance) return;
  panelToScale_->setSize({panelToScale_->size().x, height});
  // From 400 to 480, half is 40 and quarter 20. Moved ones rise by 40; shrunk ones go 10 outwards
  // and lose 20, so with a centred pivot their outer edge stays.
  float half = (height - std::exchange(oldHeight_, height)) / 2, quarter = half / 2;
  for (auto& moved : rectsToMove_) Change(*moved, half, 0);
  for (auto& shrunk : rectsToMoveAndRescale_) Change(*shrunk, Outwards(*shrunk) * quarter / 2, -quarter);
  for (auto& grown : rectsToRescale_)
    Change(*grown, Outwards(*grown) * (inverseCalculation_ ? -quarter : quarter) / 2, quarter);
}

}  // namespace ladle::world::inline ui
