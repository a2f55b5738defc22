/*
 * Turns drags, wheel steps, tweens and a glide of its own into one offset, which belongs to
 * whoever implements offset() and move(). The drag handlers call move() at once, while update()
 * measures the finger's speed, fires scrolled_ and, once neither finger nor tween is at work,
 * glides on or springs back. finger_, velocity_ and scrolling_ decide whose turn it is, so a new
 * drag or jump kills the tween and zeroes the speed first. ScrollView supplies the offset by
 * reading and shifting a content rectangle.
 */
#include "engine/ui/scroller.hpp"

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>

#include "engine/motion/ease.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS(Scroller, (isHorizontal_, "horizontal"), (isVertical_, "vertical"), (isDraggable_, "draggable"),
       (isScrollable_, "scrollable"))
FIELDS_OF(ScrollView, Scroller, content_)

namespace {

constexpr float glidesOn = 0.135f;   // what is left of a glide's speed after a second
constexpr float slowest = 8;         // units a second, below which it stands
constexpr float swift = 400;         // above which a finger only stops it
constexpr float springs = 0.1f;      // seconds, about, to come back from beyond an end
constexpr float followsFor = 0.04f;  // seconds of a drag that count for its speed

/// Pulled beyond an end it comes along ever less, at most as far as it is long.
float stretched(float beyond, float length) {
  // With a length of 1000, a pull of 200 beyond shows as about 99, and one of 1000 as about 355.
  return (1 - 1 / (beyond * 0.55f / length + 1)) * length;
}

float withEnds(float pulled, float range, float length) {
  if (pulled < 0) return -stretched(-pulled, length);
  return pulled > range ? range + stretched(pulled - range, length) : pulled;
}

float delta() {
  return float(Loop::current().clock().unscaledDelta());
}

}  // namespace

glm::vec2 Scroller::range() const {
  const Rectangle* window = Rectangle::of(object());
  return window ? glm::max(contentSize() - window->size(), 0.f) * axes() : glm::vec2(0);
}

glm::vec2 Scroller::share() const {
  // Dividing by at least 1 keeps an axis without range from dividing by zero.
  return glm::clamp(offset() / glm::max(range(), 1.f), 0.f, 1.f);
}

void Scroller::setOffset(glm::vec2 offset) {
  scrolling_.kill();
  velocity_ = {0, 0};
  move(glm::clamp(offset, glm::vec2(0), range()));
}

Tween Scroller::scrollTo(glm::vec2 offset, double seconds) {
  return scrollTowards([offset] { return offset; }, seconds);
}

Tween Scroller::scrollTowards(std::function<glm::vec2()> target, double seconds) {
  scrolling_.kill();
  velocity_ = {0, 0};
  glm::vec2 from = offset();
  // The start stays fixed while target() is asked and cut anew at each step, so a target that
  // moves is still met when way reaches 1.
  auto step = [=, this](float way) { move(glm::mix(from, glm::clamp(target(), glm::vec2(0), range()), way)); };
  scrolling_ = scene().part<Tweens>().run(*this, seconds, step).ease(Ease::InOutCubic).realTime();
  return scrolling_;
}

// Every frame

void Scroller::update() {
  float time = delta();
  glm::vec2 now = offset();
  if (now != last_) scrolled_();
  if (finger_ >= 0 && time > 0) {
    // Smoothed by the time passed: a frame of 0.04 seconds takes over about 63 percent of the
    // newest speed, a shorter one less.
    velocity_ += ((now - last_) / time - velocity_) * (1 - std::exp(-time / followsFor));
  } else if (!isScrolling() && time > 0) {
    glm::vec2 range = this->range(), next = now;
    for (int i : {0, 1}) {
      // An axis that is off has range 0, so it settles at offset 0.
      float end = std::clamp(now[i], 0.f, range[i]);
      if (now[i] != end) {
        next[i] = smoothDamp(now[i], end, velocity_[i], springs, time);
        if (std::abs(next[i] - end) < 0.5f) next[i] = end, velocity_[i] = 0;
      } else if (velocity_[i] != 0) {
        next[i] += velocity_[i] * time;
        // A speed of 1000 is down to 135 after one second, whatever the frame rate.
        velocity_[i] *= std::pow(glidesOn, time);
        if (std::abs(velocity_[i]) < slowest) velocity_[i] = 0;
      }
    }
    if (next != now) move(next);
  }
  // Keeps the offset from before the move above, so the next frame sees the difference and fires
  // scrolled_ for it.
  last_ = now;
}

void Scroller::disabled() {
  // Left set, it would make canDrag() refuse later fingers.
  finger_ = -1;
  velocity_ = {0, 0};
}

// Fingers

bool Scroller::caught(const Pointer&) {
  if (isScrolling() || finger_ >= 0) return false;
  float speed = glm::length(velocity_);
  velocity_ = {0, 0};
  return speed > swift;
}

bool Scroller::canDrag(const Pointer& pointer) const {
  // The longer side of the way decides the axis, so a drag of (30, 10) is refused where only y has
  // a range.
  glm::vec2 way = glm::abs(pointer.position - pointer.start);
  int mostly = way.x > way.y ? 0 : 1;
  return isDraggable_ && finger_ < 0 && range()[mostly] > 0;
}

void Scroller::dragBegan(const Pointer& pointer) {
  scrolling_.kill();
  finger_ = pointer.finger;
  pulled_ = last_ = offset();
  velocity_ = {0, 0};
  dragStarted_();
}

void Scroller::dragged(const Pointer& pointer) {
  glm::vec2 by =
      Canvas::toLocal(object(), pointer.position) - Canvas::toLocal(object(), pointer.position - pointer.delta);
  // Adds up the finger's way without ends, so coming back retraces the same stretch. The signs
  // differ because content goes left and up as the offset grows.
  pulled_ += glm::vec2(-by.x, by.y) * axes();
  glm::vec2 range = this->range(), length = glm::max(need<Rectangle>(object()).size(), 1.f);
  move({withEnds(pulled_.x, range.x, length.x), withEnds(pulled_.y, range.y, length.y)});
}

void Scroller::dragEnded(const Pointer&) {
  finger_ = -1;
}

bool Scroller::wheeled(glm::vec2 by) {
  if (!isScrollable_ || range() == glm::vec2(0)) return false;
  glm::vec2 way = Canvas::toLocal(object(), by) - Canvas::toLocal(object(), {0, 0});
  setOffset(offset() + glm::vec2(way.x, -way.y));
  return true;
}

// ScrollView

Rectangle* ScrollView::content() const {
  if (content_) return Rectangle::of(*content_);
  for (auto& child : object().children())
    if (Rectangle* rectangle = child->isEnding() ? nullptr : Rectangle::of(*child)) return rectangle;
  return nullptr;
}

glm::vec2 ScrollView::contentSize() const {
  const Rectangle* content = this->content();
  return content ? content->size() : glm::vec2(0);
}

/// Read from where the content really is, so that others may move it too.
glm::vec2 ScrollView::offset() const {
  const Rectangle* content = this->content();
  if (!content) return {0, 0};
  Rect window = need<Rectangle>(object()).rect(), all = content->rect();
  glm::vec2 place(content->object().localPosition());
  // Adding the place brings the content's rect into the window's coordinates: with the window's
  // left at -200, the content's at -300 and place.x at 50, the offset is -200 + 300 - 50 = 50.
  return {window.corner.x - all.corner.x - place.x, place.y + all.end().y - window.end().y};
}

void ScrollView::move(glm::vec2 offset) {
  Rectangle* content = this->content();
  if (!content) return;
  // Shifts by the difference, so it need not know how the content is anchored.
  glm::vec2 by = offset - this->offset();
  content->setAnchoredPosition(content->anchoredPosition() + glm::vec2(-by.x, by.y));
}

}  // namespace ladle
