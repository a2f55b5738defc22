/*
 * Moves a panel between its place and a spot outside one edge by a single share, way_, which
 * start() tweens and show() turns into a position. open() and close() may cut each other short,
 * since each tween sets out from the current way_. isOpen_ changes at the call, but arrived_ fires
 * only when the tween completes.
 */
#include "engine/ui/slide.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/class.hpp"

namespace ladle {

FIELDS(Slide, edge_, beyond_)
METHODS(Slide, open, close)

namespace {

/// Two hundredths too far, then back.
float bounce(float t) {
  constexpr float back = 0.745f;
  float left = t - 1;
  return 1 + (back + 1) * left * left * left + back * left * left;
}

}  // namespace

void Slide::created() {
  // If open() came first, it has already shown the panel at 0; setting way_ to 1 here would spoil
  // its way in.
  if (hasPlace_) return;
  isOpen_ = true;
  way_ = 1;
}

void Slide::open() {
  if (isOpen_) return;
  isOpen_ = true;
  if (!object().isOn()) show(0);
  object().setActive(true);
  start(1, 0.28, Easing(bounce));
}

void Slide::close() {
  if (!isOpen_) return;
  isOpen_ = false;
  start(0, 0.18, Ease::InQuad);
}

void Slide::start(float to, double seconds, const Easing& easing) {
  tween_.kill();
  tween_ = tweenValue(*this, way_, to, seconds, [this](float way) { show(way); });
  tween_.ease(easing).realTime().onComplete([this] {
    if (!isOpen_) object().setActive(false);
    arrived_(isOpen_);
  });
}

void Slide::show(float way) {
  Rectangle& room = need<Rectangle>(object());
  if (!hasPlace_) place_ = room.anchoredPosition();
  hasPlace_ = true;
  way_ = way;
  // Indexed by Edge, so the order must match the enum's.
  constexpr glm::vec2 outwards[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
  // With a height of 300 and beyond_ at 100, a way of 0.25 puts a Bottom panel 300 units below
  // place_.
  room.setAnchoredPosition(place_ + outwards[int(edge_)] * (room.size() + beyond_) * (1 - way));
}

}  // namespace ladle
