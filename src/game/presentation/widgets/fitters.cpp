/*
 * Works out sizes from the surroundings and writes them to the Label, AspectRatio or Grid on the
 * same object. The first two do so once at creation, while the grid is worked out again in each
 * late update.
 */
#include "game/presentation/widgets/fitters.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/layout.hpp"
#include "kernel/console.hpp"

namespace ladle::world::inline ui {

FIELDS(TMPAutoSizeFixer, determiningText_)
FIELDS(DynamicAspectRatio, referenceResolution_, referenceResolution2_, firstValue_, secondValue_)
FIELDS(DynamicGridLayout, expand_, ratioMode_, cellRatio_)

void TMPAutoSizeFixer::created() {
  FixSize();
  destroy();
}

void TMPAutoSizeFixer::FixSize() {
  auto* label = object().get<Label>();
  if (!label) return console::warn(object().path() + " has no text whose size could be fixed");
  if (determiningText_.empty()) return label->setSize(label->fontSize());
  // Read before the text is replaced, to be put back after measuring. A label with a key gets its
  // key again, not the text it showed.
  std::string key = label->key(), text = label->text();
  label->setText(determiningText_);
  label->setSize(label->fontSize());
  key.empty() ? label->setText(text) : label->setKey(key);
}

void DynamicAspectRatio::created() {
  auto* fitter = object().get<AspectRatio>();
  if (!fitter) return;
  auto ratio = [](glm::vec2 size) { return size.y / size.x; };
  float first = ratio(referenceResolution_), span = ratio(referenceResolution2_) - first;
  // With the default shapes, 1.78 and 2.22 high for a width of 1, a screen of 1080 by 2160 gives 2
  // and so a share of 0.5. Equal shapes give 0, which avoids dividing by zero.
  float share = span == 0 ? 0 : std::min(std::abs((ratio(scene().screen()) - first) / span), 1.f);
  fitter->setRatio(std::lerp(firstValue_, secondValue_, share));
}

void DynamicGridLayout::UpdateCellSize() {
  auto* grid = object().get<Grid>();
  if (!grid) return;
  int along = expand_ == Axis::X ? 0 : 1;
  auto count = float(std::max({grid->columns(), grid->rows(), 1}));
  float room = need<Rectangle>(object()).size()[along] - grid->padding()[along] - grid->padding()[along + 2];
  glm::vec2 cell = grid->cell();
  // In a room of 320 with three cells and a spacing of 10, the two gaps leave 300, so each cell
  // gets 100.
  cell[along] = (room - grid->spacing()[along] * (count - 1)) / count;
  if (ratioMode_ == RatioMode::Fixed) cell[1 - along] = cell[along] * cellRatio_;
  // Runs each frame, so an unchanged cell is not set again.
  if (cell != grid->cell()) grid->setCell(cell);
}

}  // namespace ladle::world::inline ui
