/*
 * Works out where the children of a rectangle go in a row, column or grid, and how large a
 * rectangle becomes that follows its content or a fixed shape. Layouts and sizers register with
 * the Rectangle beside them and then wait: asking for a child's size or place makes the parent's
 * arranger run place(), which measures the items and hands each to put(). Nested layouts are
 * measured through contentSize(), which moves nothing. Settings that change count up
 * Rectangle::changed(), so that the next question works things out again.
 */
#include "engine/ui/layout.hpp"

#include <algorithm>
#include <limits>
#include <numeric>

#include <glm/glm.hpp>

namespace ladle {

FIELDS(Layout, padding_, spacing_, align_)
FIELDS_OF(Lineup, Layout, widths_, heights_, (isReversed_, "reversed"))
FIELDS_OF(Row, Lineup)
FIELDS_OF(Column, Lineup)
FIELDS_OF(Grid, Layout, cell_, columns_, rows_)
FIELDS(LayoutItem, (isIgnored_, "ignored"), share_)
FIELDS(Fit, width_, height_)
FIELDS(AspectRatio, ratio_, keeps_)

namespace {

// Stands for room without bounds. It stays infinite when edges or gaps are taken off, so
// comparisons with it still hold afterwards.
constexpr float endless = std::numeric_limits<float>::infinity();

float shareOf(const Rectangle& item) {
  const auto* how = item.object().get<LayoutItem>();
  return how ? how->share() : 1;
}

/// What a rectangle's text or layout needs; without one, what it has.
glm::vec2 contentOf(const Rectangle& item, float width) {
  const Sized* content = item.object().get<Sized>();
  return content ? content->contentSize(width) : item.ownSize();
}

/// Takes so much from the items that have a text or a layout, from each as it is long.
void squeeze(const std::vector<Rectangle*>& items, std::vector<glm::vec2>& sizes, int side, float excess) {
  // Lengths of 60 and 40 with an excess of 25 are multiplied by 1 - 25 / 100 and become 45 and 30.
  // When the excess is at least the whole length they become 0, which also avoids dividing by a
  // length of 0.
  auto givesWay = [&](std::size_t i) { return items[i]->object().get<Sized>() != nullptr; };
  float length = 0;
  for (std::size_t i = 0; i < items.size(); ++i)
    if (givesWay(i)) length += sizes[i][side];
  for (std::size_t i = 0; i < items.size(); ++i)
    if (givesWay(i)) sizes[i][side] *= length > excess ? 1 - excess / length : 0;
}

template <class T>
void change(T& setting, const T& to) {
  // An equal value must not count as a change, or all sizes worked out so far would be thrown away
  // for nothing.
  if (setting == to) return;
  setting = to;
  Rectangle::changed();
}

}  // namespace

// Layout

void Layout::attached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setArranger(this);
}
void Layout::detached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setArranger(nullptr);
}

void Layout::disabled() {
  // arrange() does nothing once the layout is switched off, so place() is called directly.
  if (!isEnabled() && !isEnding()) place();  // nobody may have asked since the last change
}

std::vector<Rectangle*> Layout::items() const {
  std::vector<Rectangle*> found;
  for (auto& child : object().children()) {
    if (!child->isOn() || child->isEnding()) continue;
    const auto* how = child->get<LayoutItem>();
    Rectangle* rectangle = Rectangle::of(*child);
    if (rectangle && !(how && how->isIgnored())) found.push_back(rectangle);
  }
  return found;
}

void Layout::put(Rectangle& item, glm::vec2 corner, glm::vec2 size) {
  item.setAnchor({0, 1});
  // Compared with ownSize() rather than the size delta, so an item whose sizer already gives this
  // size keeps its delta.
  if (item.ownSize() != size) item.setSizeDelta(size);
  // The corner counts downwards while positions count upwards, hence the signs. Corner (10, 20),
  // size (100, 40) and a pivot in the middle give (60, -40).
  item.setAnchoredPosition(glm::vec2(corner.x, -corner.y - size.y) + size * item.pivot());
}

// Rows and columns

std::vector<glm::vec2> Lineup::measure(const std::vector<Rectangle*>& items, glm::vec2 room) const {
  std::vector<glm::vec2> sizes(items.size());
  // The maximum keeps the unsigned subtraction from wrapping round when there are no items.
  float gaps = spacing_[axis_] * float(std::max<std::size_t>(items.size(), 1) - 1);
  for (int side : {0, 1}) {  // widths first: the height of a text follows from its width
    ItemSize how = side ? heights_ : widths_;
    // Without a bound there is nothing to share out, so the items fall back to the size of their
    // content.
    bool isShared = how == ItemSize::Share && room[side] < endless;
    auto shareIn = [&](std::size_t i) { return side == axis_ ? shareOf(*items[i]) : 1; };
    // A row 300 wide with gaps of 10 and three items, one with share 0 and content 100, has 300 -
    // 20 - 100 = 180 left. Shares of 1 and 2 then get 60 and 120.
    float left = room[side] - gaps, shares = 0;
    for (std::size_t i = 0; i < items.size(); ++i) {
      float share = shareIn(i);
      if (isShared && share > 0) {
        shares += share;
        continue;
      }
      float width = side ? sizes[i].x : endless;
      sizes[i][side] = how == ItemSize::Own ? items[i]->ownSize()[side] : contentOf(*items[i], width)[side];
      left -= sizes[i][side];
    }
    // This comes before the pass for the heights, so that texts in a row get the height that
    // belongs to their narrowed width.
    if (how == ItemSize::Snug && side == axis_ && left < 0) squeeze(items, sizes, side, -left);
    if (!isShared) continue;
    for (std::size_t i = 0; i < items.size(); ++i) {
      float share = shareIn(i);
      // Across the line nothing is divided: each item gets the whole room, whatever its share.
      if (share > 0) sizes[i][side] = std::max(0.f, side == axis_ ? left * share / shares : room[side]);
    }
  }
  return sizes;
}

glm::vec2 Lineup::contentSize(float width) const {
  auto items = this->items();
  glm::vec2 edges(padding_.x + padding_.z, padding_.y + padding_.w), whole(0, 0);
  // The height is left open, so a column that shares out its heights reports what its items'
  // content needs.
  for (glm::vec2 size : measure(items, {width - edges.x, endless})) {
    whole[axis_] += size[axis_];
    whole[1 - axis_] = std::max(whole[1 - axis_], size[1 - axis_]);
  }
  whole[axis_] += spacing_[axis_] * float(std::max<std::size_t>(items.size(), 1) - 1);
  return whole + edges;
}

void Lineup::place() {
  auto items = this->items();
  glm::vec2 room = own().size() - glm::vec2(padding_.x + padding_.z, padding_.y + padding_.w);
  auto sizes = measure(items, room);
  float length = spacing_[axis_] * float(std::max<std::size_t>(items.size(), 1) - 1);
  for (glm::vec2 size : sizes) length += size[axis_];
  // align_ counts from the bottom but corners from the top, so its y is turned round; padding_.w
  // is the top edge.
  glm::vec2 align(align_.x, 1 - align_.y), start(padding_.x, padding_.w);
  // Only the part along the axis counts here, the other is set anew for each item. If the items
  // are longer than the room the rest is negative, and centred ones stick out at both ends.
  glm::vec2 corner = start + (room - length) * align;
  for (std::size_t n = 0; n < items.size(); ++n) {
    std::size_t i = isReversed_ ? items.size() - 1 - n : n;
    int across = 1 - axis_;
    corner[across] = start[across] + (room[across] - sizes[i][across]) * align[across];
    put(*items[i], corner, sizes[i]);
    corner[axis_] += sizes[i][axis_] + spacing_[axis_];
  }
}

// Grid

void Grid::setCell(glm::vec2 size) {
  change(cell_, size);
}
void Grid::setRows(int rows) {
  change(rows_, rows);
}

int Grid::columnsIn(float width, int items) const {
  // Fixed columns win over fixed rows. Five items in 2 rows need (5 + 1) / 2 = 3 columns. The
  // result is at least 1, since the callers divide by it.
  if (columns_ > 0) return columns_;
  if (rows_ > 0) return std::max(1, (items + rows_ - 1) / rows_);
  if (cell_.x <= 0 || width == endless) return std::max(items, 1);
  // One more gap is added because n cells have only n - 1 between them: a width of 320 with cells
  // of 100 and gaps of 10 gives 330 / 110 = 3. The small extra keeps rounding from losing a column
  // that just fits.
  return std::max(1, int((width + spacing_.x + 0.01f) / (cell_.x + spacing_.x)));
}

glm::vec2 Grid::cellIn(glm::vec2 room, int columns, int rows) const {
  // Three columns in 320 with gaps of 10 are 330 / 3 - 10 = 100 wide each.
  glm::vec2 filling = (room + spacing_) / glm::vec2(columns, std::max(rows, 1)) - spacing_;
  return {cell_.x > 0 ? cell_.x : std::max(filling.x, 0.f), cell_.y > 0 ? cell_.y : std::max(filling.y, 0.f)};
}

glm::vec2 Grid::contentSize(float width) const {
  int count = int(items().size());
  glm::vec2 edges(padding_.x + padding_.z, padding_.y + padding_.w);
  int columns = columnsIn(width - edges.x, count), rows = (count + columns - 1) / columns;
  // No height is known here, so a cell height of 0 stays 0. With endless width the cell is taken
  // as it is set, since filling that room would make it infinite.
  glm::vec2 cell = width < endless ? cellIn({width - edges.x, 0}, columns, rows) : cell_;
  // Without items the sum below would come out one gap smaller than the edges.
  if (!count) return edges;
  return edges + (cell + spacing_) * glm::vec2(std::min(columns, count), rows) - spacing_;
}

void Grid::place() {
  auto items = this->items();
  int count = int(items.size());
  if (!count) return;
  glm::vec2 room = own().size() - glm::vec2(padding_.x + padding_.z, padding_.y + padding_.w);
  int columns = columnsIn(room.x, count), rows = (count + columns - 1) / columns;
  glm::vec2 cell = cellIn(room, columns, rows);
  glm::vec2 whole = (cell + spacing_) * glm::vec2(std::min(columns, count), rows) - spacing_;
  glm::vec2 start = glm::vec2(padding_.x, padding_.w) + (room - whole) * glm::vec2(align_.x, 1 - align_.y);
  // With 3 columns, item 4 stands in column 1 of row 1, both counted from 0.
  for (int i = 0; i < count; ++i)
    put(*items[std::size_t(i)], start + (cell + spacing_) * glm::vec2(i % columns, i / columns), cell);
}

// One item

void LayoutItem::setIgnored(bool ignored) {
  change(isIgnored_, ignored);
}

void Fit::attached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setSizer(this);
}
void Fit::detached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setSizer(nullptr);
}
glm::vec2 Fit::sizeFor(glm::vec2 given) const {
  const Sized* content = object().get<Sized>();
  if (!content || !isEnabled()) return given;
  // The width goes first, because the height is asked for the width that the rectangle ends up
  // with.
  if (width_) given.x = content->contentSize(endless).x;
  if (height_) given.y = content->contentSize(given.x).y;
  return given;
}

void AspectRatio::setRatio(float ratio) {
  change(ratio_, ratio);
}
void AspectRatio::attached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setSizer(this);
}
void AspectRatio::detached() {
  if (Rectangle* rectangle = Rectangle::of(object())) rectangle->setSizer(nullptr);
}
glm::vec2 AspectRatio::sizeFor(glm::vec2 given) const {
  if (ratio_ <= 0 || !isEnabled()) return given;
  bool keepsWidth = keeps_ == Keeps::Width;
  // With a ratio of 2 and a room of 100 by 80, Inside compares 100 with 160 and keeps the width:
  // 100 by 50. Around keeps the height: 160 by 80.
  if (keeps_ == Keeps::Inside) keepsWidth = given.x < given.y * ratio_;
  if (keeps_ == Keeps::Around) keepsWidth = given.x > given.y * ratio_;
  return keepsWidth ? glm::vec2(given.x, given.x / ratio_) : glm::vec2(given.y * ratio_, given.y);
}

}  // namespace ladle
