/*
 * Shows a long column of items with just the rows that are in sight. Heights are summed up into
 * the start of each item, from which arrange() finds the range to show; recycle() then takes rows
 * outside it into a spare stock, and fill() draws on that stock before making new ones. Setting
 * items, scrolling and a window of another height all lead to arrange(). Callbacks may change the
 * list while it works, which marks it stale and makes it go round again.
 */
#include "engine/ui/recycling_list.hpp"

#include <algorithm>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/console.hpp"
#include "kernel/while.hpp"

namespace ladle {

FIELDS_OF(RecyclingList, Scroller, row_, height_, spacing_, preload_, padding_)

// Items

void RecyclingList::setRows(Rows rows) {
  rows_ = std::move(rows);
}

void RecyclingList::setItems(std::vector<float> heights) {
  float before = range().y;
  heights_ = std::move(heights);
  measure();
  // Cut back only if the range shrank; otherwise the offset stays as it is, even beyond the end.
  if (float now = range().y; now < before) offset_ = std::min(offset_, now);
  // Rows that keep their number are bound to the new items here, since fill() passes over rows
  // already shown.
  refresh();
  arrange();
}

void RecyclingList::setHeight(int item, float height) {
  // An item number out of range throws std::out_of_range.
  float& known = heights_.at(std::size_t(item));
  if (known == height) return;
  known = height;
  measure();
  arrange();
}

void RecyclingList::measure() {
  // A top edge of 10, heights of 100 and 50 and gaps of 14 give 10, 124 and 188. The last entry
  // lies one gap behind the final item, which contentSize() takes off again.
  starts_.assign(1, padding_.w);
  for (float height : heights_) starts_.push_back(starts_.back() + height + spacing_);
}

glm::vec2 RecyclingList::contentSize() const {
  const Rectangle* window = Rectangle::of(object());
  return {window ? window->size().x : 0, starts_.back() - (heights_.empty() ? 0 : spacing_) + padding_.y};
}

void RecyclingList::refresh() {
  // Goes by index because a callback may change shown_, which would invalidate iterators.
  for (std::size_t i = 0; i < shown_.size(); ++i)
    if (shown_[i].item < count()) tell(rows_.bind, shown_[i], "binding");
}
void RecyclingList::refresh(int item) {
  for (std::size_t i = 0; i < shown_.size(); ++i)
    if (shown_[i].item == item) tell(rows_.bind, shown_[i], "binding");
}

// Scrolling

float RecyclingList::offsetOf(int item, Spot spot) const {
  if (heights_.empty()) return 0;
  auto i = std::size_t(std::clamp(item, 0, count() - 1));
  // An item that starts at 1000 and is 100 high, centred in a window of 600, gives 1000 + 50 - 300
  // = 750.
  return starts_[i] + spot.pivot * heights_[i] - spot.at * need<Rectangle>(object()).size().y;
}

void RecyclingList::jumpTo(int item, Spot spot) {
  setOffset({0, offsetOf(item, spot)});
}

Tween RecyclingList::scrollToItem(int item, double seconds, Spot spot) {
  return scrollTowards([=, this] { return glm::vec2(0, offsetOf(item, spot)); }, seconds);
}

void RecyclingList::move(glm::vec2 offset) {
  if (offset.y == offset_) return;
  offset_ = offset.y;
  arrange();
}

void RecyclingList::lateUpdate() {
  if (need<Rectangle>(object()).size().y != window_) arrange();
}

// Rows

Object* RecyclingList::row(int item) const {
  for (const Row& row : shown_)
    if (row.item == item) return row.object.get();
  return nullptr;
}

std::vector<int> RecyclingList::itemsInSight() const {
  std::vector<int> items;
  for (const Row& row : shown_) items.push_back(row.item);
  return items;
}

/// How many items begin above that place of the content.
int RecyclingList::itemsAbove(float place) const {
  // The search leaves out the extra last start, so the result is at most count(). An item that
  // begins exactly at the place is not counted.
  auto below = std::lower_bound(starts_.begin(), starts_.end() - 1, place);
  return int(below - starts_.begin());
}

/// Whoever binds a row may change the list again: then it is gone through once more.
void RecyclingList::arrange() {
  isStale_ = true;
  // A call from within a callback only leaves the mark; the outer call sees it and repeats its
  // loop.
  if (isArranging_) return;
  While arranging(isArranging_);
  while (isStale_) {
    isStale_ = false;
    window_ = need<Rectangle>(object()).size().y;
    // The walk back goes on while the item before `first` ends below the upper limit. With starts
    // 10, 124 and 238, gaps of 14 and no preload, an offset of 115 leaves out item 0, which ends
    // at 110.
    int end = itemsAbove(offset_ + window_ + preload_), first = end;
    while (first > 0 && starts_[std::size_t(first)] - spacing_ > offset_ - preload_) --first;
    recycle(first, end);
    fill(first, end);
  }
  for (const Row& row : shown_) place(row);
  // Hidden only now, so that a row going straight to another item is not switched off in between.
  for (auto& row : spare_)
    if (row) row->setActive(false);
}

void RecyclingList::recycle(int first, int end) {
  auto isInSight = [=](const Row& row) { return row.object && row.item >= first && row.item < end; };
  auto out = std::stable_partition(shown_.begin(), shown_.end(), isInSight);
  // The rows leave shown_ before any release is called, so a callback finds the list without them.
  // Those whose object is gone are dropped without a release.
  std::vector<Row> leaving(out, shown_.end());
  shown_.erase(out, shown_.end());
  for (Row& row : leaving) {
    if (!row.object) continue;
    tell(rows_.release, row, "releasing");
    spare_.push_back(row.object);
  }
}

void RecyclingList::fill(int first, int end) {
  // Once the list is stale, `first` and `end` may no longer fit the heights, so filling stops and
  // arrange() works them out again.
  for (int item = first; item < end && !isStale_; ++item) {
    if (row(item)) continue;
    Object* object = nullptr;
    while (!object && !spare_.empty()) {
      object = spare_.back().get();
      spare_.pop_back();
    }
    if (!object) object = makeRow();
    if (!object) return;
    Row row{item, object};
    place(row);
    // Inserted before the first higher number to keep the order from the top, and before binding,
    // so that row() already finds it in the callback.
    shown_.insert(std::find_if(shown_.begin(), shown_.end(), [=](auto& other) { return other.item > item; }), row);
    object->setName(std::to_string(item));
    object->setActive(true);
    tell(rows_.bind, row, "binding");
  }
}

void RecyclingList::place(const Row& row) {
  Rectangle& rectangle = need<Rectangle>(*row.object);
  auto item = std::size_t(row.item);
  rectangle.setAnchors({0, 1}, {1, 1});
  rectangle.setPivot({0.5f, 1});
  rectangle.setSizeDelta({-padding_.x - padding_.z, heights_[item]});
  // With edges of 20 and 10 the row is 30 narrower than the window and moves 5 to the right. A
  // start of 124 at an offset of 100 puts it 24 below the top.
  rectangle.setAnchoredPosition({(padding_.x - padding_.z) / 2, offset_ - starts_[item]});
}

Object* RecyclingList::makeRow() {
  Object* row = nullptr;
  if (rows_.make)
    row = &rows_.make(object());
  else if (prefabs_ && !row_.empty())
    row = &prefabs_->make(row_, scene(), &object());
  // place() needs a Rectangle on each row.
  if (row && !Rectangle::of(*row)) row->add<Rectangle>();
  return row;
}

void RecyclingList::prepare(int rows) {
  while (int(shown_.size() + spare_.size()) < rows) {
    Object* row = makeRow();
    if (!row) return;
    row->setActive(false);
    spare_.push_back(row);
  }
}

void RecyclingList::tell(const std::function<void(Object&, int)>& what, Row row, const char* doing) const {
  if (!what || !row.object) return;
  // An exception is reported and goes no further, so one failing row does not keep the others from
  // being arranged.
  try {
    what(*row.object, row.item);
  } catch (...) {
    console::report(std::current_exception(), std::string(doing) + " \"" + row.object->path() + "\"");
  }
}

}  // namespace ladle
