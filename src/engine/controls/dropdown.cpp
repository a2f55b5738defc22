/*
 * Unfolds a list of rows made from a prefab, one per option, and folds it again once one is
 * clicked. open() builds the rows and subscribes to their buttons, choose() takes the click, and
 * close() drops both subscriptions and rows. Only choose() tells listeners; setOptions() and
 * setQuietly() change the value in silence.
 */
#include "engine/controls/dropdown.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/label.hpp"
#include "kernel/text.hpp"

namespace ladle {

FIELDS(Dropdown, options_, value_, row_, rowsInSight_, caption_, list_, panel_, rows_, call_)
METHODS(Dropdown, open, close)

void Dropdown::setOptions(std::vector<std::string> options) {
  // Open rows carry numbers into the old options, so they go first.
  close();
  options_ = std::move(options);
  if (options_.empty()) caption_->setText({});
  // With 3 options left, a value of 5 becomes 2; with no options it becomes 0.
  if (value_ != none) setQuietly(std::clamp(value_, 0, std::max(int(options_.size()) - 1, 0)));
}

std::string Dropdown::chosen() const {
  return value_ >= 0 && value_ < int(options_.size()) ? options_[std::size_t(value_)] : "";
}

void Dropdown::setQuietly(int value) {
  value_ = value;
  if (value != none) caption_->setText(chosen());
}

void Dropdown::open() {
  close();
  if (options_.empty()) return;
  if (const Canvas* screen = object().getAbove<Canvas>()) list_->setOrder(screen->order() + 1);
  list_->object().setActive(true);
  const int count = int(options_.size());
  for (int index = 0; index < count; ++index) addRow(index);

  constexpr float margin = 12;
  const float rowHeight = need<Rectangle>(*rows_->object().children().back()).size().y;
  // With 10 options and 6 rows in sight, 5.5 rows are shown; with 4 options, all 4.
  const float shown = count > rowsInSight_ ? float(rowsInSight_) - 0.5f : float(count);  // half a row says: scroll
  rows_->setSizeDelta({rows_->sizeDelta().x, float(count) * rowHeight});
  rows_->setAnchoredPosition({0, 0});
  panel_->setSizeDelta({panel_->sizeDelta().x, shown * rowHeight + 2 * margin});
}

void Dropdown::addRow(int index) {
  Object& row = prefabs_->make(row_, scene(), &rows_->object(), [&](Object& made) {
    made.setName(toText(index));
    need<Label>(made, "Text").setText(options_[std::size_t(index)]);
    Ref(made.find("Chosen"))->setActive(index == value_);
  });
  Rectangle& place = need<Rectangle>(row);
  place.setAnchoredPosition({0, -float(index) * place.size().y});
  clicks_ += need<Button>(row).clicked().add([this, index] { choose(index); });
}

void Dropdown::close() {
  clicks_.clear();
  if (!list_) return;
  for (auto& row : rows_->object().children()) row->destroy();
  list_->object().setActive(false);
}

void Dropdown::choose(int index) {
  // The number is a copy, so it outlives the subscription that close() clears. Choosing the same
  // option again only folds the list.
  close();
  if (index == value_) return;
  setQuietly(index);
  call_(index);
  changed_(index);
}

}  // namespace ladle
