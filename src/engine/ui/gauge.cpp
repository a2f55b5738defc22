/*
 * Works out how full a gauge looks at this moment and paints that as a bar or a ring. The share
 * itself changes at once; what is seen is computed from the clock at each painting, between the
 * share shown when the glide began and the new one. So a glide needs no update of its own.
 */
#include "engine/ui/gauge.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/ease.hpp"
#include "engine/paint/look.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(Gauge, Graphic, share_, tone_)
FIELDS_OF(Bar, Gauge, (hasOutline_, "outlined"))
FIELDS_OF(Ring, Gauge, width_, (hasTrack_, "track"))

void Gauge::setShare(float share) {
  glideTo(share, 0);
}

void Gauge::glideTo(float share, double seconds) {
  share = std::clamp(share, 0.f, 1.f);
  // Repeating the same share does not restart a glide that is on its way.
  if (share == share_) return;
  // Must come before the fields below change, as shownShare reads them. A glide from 0 to 1 that
  // is turned back at half its time starts from 0.875, where it was seen.
  from_ = shownShare();
  glideBegan_ = Loop::current().clock().unscaledTime();
  glideSeconds_ = seconds;
  share_ = share;
}

float Gauge::shownShare() const {
  double time = Loop::current().clock().unscaledTime() - glideBegan_;
  // Zero seconds end here, so the division below has no zero to meet.
  if (time >= glideSeconds_) return share_;
  return from_ + (share_ - from_) * ease(Ease::OutCubic, float(time / glideSeconds_));
}

const look::Hue& Gauge::hue() const {
  // In the order of Tone, whose value is the index.
  static constexpr const look::Hue* hues[] = {&look::buy,   &look::claim,   &look::info,  &look::alert,
                                              &look::boost, &look::tooDear, &look::plain, &look::teal};
  return *hues[int(tone_)];
}

// Bar

void Bar::paint(Painter& painter, const Rect& room) {
  look::Outline outline = hasOutline_ ? look::Outline::Yes : look::Outline::No;
  float share = shownShare();
  if (preview_ <= share) return look::bar(painter, room, share, hue(), outline);
  Colour pale = mix(hue().face, Colour(), 0.68f);
  look::bar(painter, room, preview_, {pale, pale, pale}, outline);
  // Never narrower than high: in a bar of 200 by 40, a share of 0.1 is painted 40 wide, not 20.
  Rect filled{room.corner, {std::max(room.size.y, room.size.x * share), room.size.y}};
  if (share > 0) look::bar(painter, filled, 1, hue(), look::Outline::No);
}

// Ring

void Ring::paint(Painter& painter, const Rect& room) {
  float radius = std::min(room.size.x, room.size.y) / 2;
  if (hasTrack_) painter.ring(room.middle(), radius, width_, look::ringTrack);
  painter.ring(room.middle(), radius, width_, hue().face, 0, 360 * shownShare());
}

}  // namespace ladle
