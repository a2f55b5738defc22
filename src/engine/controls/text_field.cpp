/*
 * Shows and edits a text with the keyboard, an input method and touches. Input changes edited_ or
 * the composition, which stays apart from the text until typed() commits it. After that, refresh()
 * drops the laid out rows and scrolls to the caret, and typing and keys tell listeners if the text
 * differs. Caret places count bytes of the real text, while rows count bytes of what is shown, so
 * toShown() and fromShown() stand between them. Whether the field has the focus is told by its
 * subscription to touches.
 */
#include "engine/controls/text_field.hpp"

#include <cmath>

#include "engine/controls/text_rows.hpp"
#include "engine/device/device.hpp"
#include "engine/input/input.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/look.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/characters.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

FIELDS_OF(TextField, Graphic, limit_, (isMultiline_, "multiline"), (isSecret_, "secret"), size_, placeholder_, call_)

namespace {

constexpr glm::vec2 padding{36, 24};
constexpr float caretWidth = 5;
constexpr std::string_view dot = "•";

double now() {
  return Loop::current().clock().unscaledTime();
}

}  // namespace

TextField::TextField() = default;

TextField::~TextField() {
  // Emptied first, so that losing the focus here does not commit a half-written word and tell
  // listeners of a field that is going away.
  composition_.clear();
  disabled();
}

void TextField::afterRead() {
  edited_ = {std::size_t(std::max(limit_, 1)), isMultiline_ ? EditedText::Lines::Many : EditedText::Lines::One};
}

void TextField::setText(std::string_view text) {
  composition_.clear();
  edited_.selectAll();
  edited_.insert(text);
  refresh();
}

// The focus

bool TextField::hasFocus() const {
  return touches_.isActive();
}

void TextField::focus() {
  if (!keyboard_ || !isActive()) return;
  keyboard_->focus(*this);
  touches_ = input_->changed().add([this] { leaveIfTouchedElsewhere(); });
  refresh();
}

void TextField::leaveIfTouchedElsewhere() {
  const Rect room = need<Rectangle>(object()).rect();
  for (const Touch& touch : input_->touches())
    if (touch.phase == Touch::Phase::Began && !room.contains(Canvas::toLocal(object(), touch.position)))
      keyboard_->release(*this);
}

void TextField::disabled() {
  if (hasFocus()) keyboard_->release(*this);
}

void TextField::focusLost() {
  touches_.end();
  // A copy is needed, since typed() clears composition_ before it inserts the text.
  if (!composition_.empty()) typed(std::string(composition_));  // what he saw is what he sends
}

void TextField::tapped(const Pointer& pointer) {
  if (composition_.empty()) {
    const glm::vec2 at = Canvas::toLocal(object(), pointer.position) - cornerOf(0);
    const auto& all = rows().rows();
    // Heights rise upwards from the lower edge of row 0. With rows 86 high, a tap 20 above it
    // gives floor(0.77) = 0, and one 30 below it gives floor(1.35) = 1.
    const float row = std::clamp(std::floor(1 - at.y / rowHeight()), 0.f, float(all.size() - 1));
    edited_.moveTo(fromShown(all[std::size_t(row)].byteAt(at.x)));
  }
  focus();
}

// Typing

void TextField::typed(std::string_view text) {
  const std::string before = edited_.text();
  composition_.clear();
  edited_.insert(text);
  tellIfOtherThan(before);
}

void TextField::composed(std::string_view text) {
  const std::string before = edited_.text();
  // The first piece of a composition removes the selection; an empty one leaves the text alone.
  if (!text.empty()) edited_.insert({});
  composition_ = utf8::cleaned(text);
  tellIfOtherThan(before);
}

void TextField::keyPressed(Key key, Shift shift) {
  if (!composition_.empty()) return;  // the keys are the input method's
  if (key == Key::Escape || (key == Key::Enter && !isMultiline_)) {
    // The focus is given back before the call. Escape leaves without calling, and Enter in a
    // multiline field goes on to obey().
    keyboard_->release(*this);
    if (key == Key::Enter) call_();
    return;
  }
  const std::string before = edited_.text();
  obey(key, shift == Shift::Down ? EditedText::Selection::Extend : EditedText::Selection::Drop);
  tellIfOtherThan(before);
}

void TextField::obey(Key key, EditedText::Selection selection) {
  // These rows stay as they are until refresh(), which runs after obey(), so all places here
  // belong to the text before the key.
  const auto& all = rows().rows();
  const std::size_t row = rows().rowOf(shownCaret());
  const float x = all[row].xOf(shownCaret());
  auto moveTo = [&](std::size_t to, float across) { edited_.moveTo(fromShown(all[to].byteAt(across)), selection); };
  switch (key) {
    case Key::Left:
      return edited_.moveLeft(selection);
    case Key::Right:
      return edited_.moveRight(selection);
    case Key::Up:
      return moveTo(row ? row - 1 : 0, x);
    case Key::Down:
      return moveTo(std::min(row + 1, all.size() - 1), x);
    case Key::Home:
      return moveTo(row, 0);
    case Key::End:
      return moveTo(row, all[row].stops.back().x);
    case Key::Backspace:
      return edited_.eraseBefore();
    case Key::Delete:
      return edited_.eraseAfter();
    case Key::Enter:
      return edited_.insert("\n");
    case Key::SelectAll:
      return edited_.selectAll();
    case Key::Copy:
    case Key::Cut:
      if (isSecret_ || edited_.selected().empty()) return;
      device_->setClipboard(edited_.selected());
      if (key == Key::Cut) edited_.insert({});
      return;
    case Key::Paste:
      return edited_.paste(device_->clipboard());
    case Key::Escape:
      return;
  }
}

void TextField::refresh() {
  // rows() checks only width and fonts, so a changed text shows only if its rows are dropped here.
  rows_.reset();
  touchedAt_ = now();
  if (placeholder_) placeholder_->setActive(text().empty() && composition_.empty());
  scrollToCaret();
}

void TextField::tellIfOtherThan(const std::string& before) {
  refresh();
  if (text() != before) changed_(std::string(text()));
}

// Where things stand

std::string TextField::shownText() const {
  std::string shown = isSecret_ ? "" : text();
  for (std::size_t dots = isSecret_ ? characters::count(text()) : 0; dots > 0; --dots) shown += dot;
  return shown.insert(toShown(edited_.caret()), composition_);
}

std::size_t TextField::toShown(std::size_t byte) const {
  // A dot takes 3 bytes, so in a secret the place after 2 characters is 6, whatever bytes they
  // had.
  return isSecret_ ? characters::count(text().substr(0, byte)) * dot.size() : byte;
}

std::size_t TextField::fromShown(std::size_t byte) const {
  // Knows nothing of a composition, so it is right only without one; tapped() and keyPressed() see
  // to that first.
  return isSecret_ ? characters::first(text(), byte / dot.size()).size() : byte;
}

float TextField::rowHeight() const {
  return size_ * 1.72f;
}

Rect TextField::window() const {
  const Rect room = need<Rectangle>(object()).rect();
  const float width = std::max(room.size.x - 2 * padding.x, size_);
  // Only whole rows: 252 of height with rows 86 high gives 2, and a field too low for one still
  // gets 1.
  const float rows = isMultiline_ ? std::max(std::floor((room.size.y - 2 * padding.y) / rowHeight()), 1.f) : 1;
  const float top = isMultiline_ ? room.end().y - padding.y : room.middle().y + rowHeight() / 2;
  return {{room.corner.x + padding.x, top - rows * rowHeight()}, {width, rows * rowHeight()}};
}

const TextRows& TextField::rows() const {
  Fonts& fonts = Fonts::shared();
  const float width = isMultiline_ ? window().size.x : TextLayout::endless;
  if (!rows_ || width != rowsWidth_ || fonts.revision() != rowsFonts_) {
    const TextStyle style{.size = size_, .down = TextStyle::Down::Middle};
    rows_ = std::make_unique<TextRows>(fonts, shownText(), style, glm::vec2(width, rowHeight()));
    rowsWidth_ = width;
    rowsFonts_ = fonts.revision();
  }
  return *rows_;
}

glm::vec2 TextField::cornerOf(std::size_t row) const {
  const Rect area = window();
  // The lower left corner. Row 0 lies one row height below the window's top, and scrolling down
  // lifts all rows.
  return {area.corner.x - scrolled_.x, area.end().y + scrolled_.y - float(row + 1) * rowHeight()};
}

glm::vec2 TextField::caretPlace() const {
  const std::size_t row = rows().rowOf(shownCaret());
  const glm::vec2 place = cornerOf(row) + glm::vec2(rows().rows()[row].xOf(shownCaret()), 0);
  return {std::min(place.x, window().end().x), place.y};  // blanks hang over a row's end
}

glm::vec2 TextField::caretPixel() const {
  return Canvas::toScreen(object(), caretPlace());
}

void TextField::scrollToCaret() {
  const glm::vec2 seen = window().size;
  const auto& all = rows().rows();
  auto follow = [](float& scrolled, float from, float to, float length, float room) {
    // Moves no further than needed. In a room of 300 with a length of 500, a caret at 400 scrolls
    // from 0 to 100, and one at 50 then brings it back to 50. The cap at length - room leaves no
    // gap after text was erased, and 0 holds for text shorter than the room.
    scrolled = std::max(std::min({std::max(scrolled, to - room), from, length - room}), 0.f);
  };
  if (isMultiline_) {
    const float top = float(rows().rowOf(shownCaret())) * rowHeight();
    follow(scrolled_.y, top, top + rowHeight(), float(all.size()) * rowHeight(), seen.y);
  } else {
    const float x = all[0].xOf(shownCaret());
    follow(scrolled_.x, x, x, all[0].stops.back().x, seen.x);
  }
}

// Painting

void TextField::paint(Painter& painter, const Rect& room) {
  painter.box(room.inset(5), 26,
              {.fill = look::white, .outline = 5, .outlineColour = hasFocus() ? look::teal.face : look::cardEdge});
  const Rect area = window();
  // The 1 taken off keeps rounding in the sum from drawing one more line at the top edge.
  for (float y = 0; isMultiline_ && y < area.size.y - 1; y += rowHeight())
    painter.box({area.corner + glm::vec2(0, y), {area.size.x, 3}}, 1.5f, {.fill = look::chip});

  Painter::Scope scope(painter);
  // Wider by one caret width on the left and two on the right, so that a caret at either edge is
  // not cut.
  painter.clip({area.corner - glm::vec2(caretWidth, 0), area.size + glm::vec2(3 * caretWidth, 0)});
  for (std::size_t row = 0; row < rows().rows().size(); ++row)
    if (area.contains({area.middle().x, cornerOf(row).y + rowHeight() / 2})) paintRow(painter, row);
  // Lit for 0.6 of each second, counted from the last refresh(), so it is visible right after a
  // key.
  if (hasFocus() && std::fmod(now() - touchedAt_, 1.0) < 0.6) {
    const glm::vec2 middle = caretPlace() + glm::vec2(1, rowHeight() / 2);
    painter.box(Rect::around(middle, {caretWidth, size_ * 1.3f}), caretWidth / 2, {.fill = look::teal.lip});
  }
}

void TextField::paintRow(Painter& painter, std::size_t index) const {
  const TextRows::Row& row = rows().rows()[index];
  const glm::vec2 corner = cornerOf(index);
  auto mark = [&](std::size_t from, std::size_t to, float height, const Colour& colour) {
    const Rect area{corner + glm::vec2(row.xOf(from), size_ * 0.2f), {row.xOf(to) - row.xOf(from), height}};
    if (hasFocus() && !area.isEmpty()) painter.box(area, 2, {.fill = colour});
  };
  mark(toShown(edited_.selectionStart()), toShown(edited_.selectionEnd()), size_ * 1.32f, look::mint);
  mark(shownCaret() - composition_.size(), shownCaret(), 4, look::teal.face);
  painter.text(row.letters, corner);
}

}  // namespace ladle
