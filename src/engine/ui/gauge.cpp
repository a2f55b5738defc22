#include "engine/ui/gauge.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/ease.hpp"
#include "engine/paint/look.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(Gauge, Graphic, least_, most_, share_, tone_)
FIELDS_OF(Bar, Gauge, (hasOutline_, "outlined"))
FIELDS_OF(Slider, Bar, (isInteractable_, "interactable"))
FIELDS_OF(Ring, Gauge, width_, (hasTrack_, "track"))

void Gauge::setShare(float share) {
  glideTo(share, 0);
}

void Gauge::glideTo(float share, double seconds) {
  share = std::clamp(share, 0.f, 1.f);
  if (share == share_) return;
  from_ = shownShare();
  glideBegan_ = Loop::current().clock().unscaledTime();
  glideSeconds_ = seconds;
  share_ = share;
  changed_(value());
}

float Gauge::shownShare() const {
  double time = Loop::current().clock().unscaledTime() - glideBegan_;
  if (time >= glideSeconds_) return share_;
  return from_ + (share_ - from_) * ease(Ease::OutCubic, float(time / glideSeconds_));
}

const look::Hue& Gauge::hue() const {
  static constexpr const look::Hue* hues[] = {&look::buy,   &look::claim,   &look::info,  &look::alert,
                                              &look::boost, &look::tooDear, &look::plain, &look::teal};
  return *hues[int(tone_)];
}

// Bar and slider

void Bar::paint(Painter& painter, const Rect& room) {
  look::Outline outline = hasOutline_ ? look::Outline::Yes : look::Outline::No;
  float share = shownShare();
  if (preview_ <= share) return look::bar(painter, room, share, hue(), outline);
  Colour pale = mix(hue().face, Colour(), 0.68f);
  look::bar(painter, room, preview_, {pale, pale, pale}, outline);
  Rect filled{room.corner, {std::max(room.size.y, room.size.x * share), room.size.y}};
  if (share > 0) look::bar(painter, filled, 1, hue(), look::Outline::No);
}

void Slider::paint(Painter& painter, const Rect& room) {
  Painter::Scope scope(painter);
  if (!isInteractable_) painter.grey();
  Bar::paint(painter, room);
  float radius = room.size.y * 0.9f, way = room.size.x - room.size.y;
  ShapeStyle knob = look::button(look::plain);
  knob.gloss = {0, 0, 0, 0};
  knob.lip = radius * 0.2f;
  painter.disc(room.corner + glm::vec2(room.size.y / 2 + way * shownShare(), room.size.y / 2), radius, knob);
}

bool Slider::canDrag(const Pointer& pointer) const {
  glm::vec2 way = pointer.position - pointer.start;
  return isInteractable_ && std::abs(way.x) >= std::abs(way.y);
}

void Slider::follow(const Pointer& pointer) {
  Rect room = need<Rectangle>(object()).rect();
  float place = Canvas::toLocal(object(), pointer.position).x - room.corner.x - room.size.y / 2;
  setShare(place / std::max(room.size.x - room.size.y, 1.f));
}

// Ring

void Ring::paint(Painter& painter, const Rect& room) {
  float radius = std::min(room.size.x, room.size.y) / 2;
  if (hasTrack_) painter.ring(room.middle(), radius, width_, look::ringTrack);
  painter.ring(room.middle(), radius, width_, hue().face, 0, 360 * shownShare());
}

}  // namespace ladle
