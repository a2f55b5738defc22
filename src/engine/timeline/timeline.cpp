/*
 * Weighs a clip over time, as its easing in times its easing out, and makes both equally long
 * where two clips overlap.
 */
#include "engine/timeline/timeline.hpp"

#include "engine/motion/ease.hpp"

namespace ladle {

FIELDS(TimelineClip, start, length, easeIn, easeOut)
FIELDS(TimelineTrack, target)
FIELDS(Timeline, length, tracks)

float TimelineClip::weightAt(float time) const {
  if (time < start || time >= end()) return 0;
  // A span of 0 gives 1 at once, without dividing by it.
  auto share = [](float done, float span) { return done < span ? ease(Ease::InOutSine, done / span) : 1; };
  return share(time - start, easeIn) * share(end() - time, easeOut);
}

void TimelineClip::crossInto(TimelineClip& next) {
  if (end() > next.start) easeOut = next.easeIn = end() - next.start;
}

}  // namespace ladle
