/*
 * Binds a timeline's tracks to objects and drives them through time. play() finds each track's
 * object and makes its mixer, advance() moves the time on, and show() hands it to the mixers. What
 * belongs to one run lives in a shared Playing, and playing_ names the current one. A mixer may
 * stop or restart the player, so advance() and show() hold their own reference and compare it with
 * playing_ before going on.
 */
#include "engine/timeline/timeline_player.hpp"

#include <cmath>

#include "engine/content/content.hpp"
#include "engine/scene/phase_list.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/class.hpp"

namespace ladle {

using TimelinePlayers = PhaseList<TimelinePlayer, Phase::Animation>;

struct TimelinePlayer::Playing {
  struct Track {
    Ref<Object> bound;
    TimelineTrack::Mixer mixer;
  };
  std::shared_ptr<const Timeline> timeline;  // the mixers look into it
  std::vector<Track> tracks;
};

FIELDS(TimelinePlayer, (address_, "timeline"), loops_)
METHODS(TimelinePlayer, play, stop)

void TimelinePlayer::created() {
  if (!address_.empty()) timeline_ = scene().content().get<Timeline>(address_);
}

void TimelinePlayer::enabled() {
  scene().part<TimelinePlayers>().add(*this);
  play();
}

void TimelinePlayer::disabled() {
  scene().part<TimelinePlayers>().remove(*this);
  stop();
}

void TimelinePlayer::play() {
  if (!timeline_ || !isActive()) return;
  playing_ = std::make_shared<Playing>();
  playing_->timeline = timeline_;
  for (auto& track : timeline_->tracks) {
    if (!track) continue;
    Object* bound = object().find(track->target);
    if (!bound)
      scene().content().complain("\"" + object().path() + "\" has no \"" + track->target + "\" for its timeline");
    else if (auto mixer = track->createMixer(*bound))
      playing_->tracks.push_back({bound, std::move(mixer)});
  }
  time_ = 0;
  show();
}

void TimelinePlayer::stop() {
  // playing_ is emptied before the event, so listeners find the player stopped and another stop()
  // from there does nothing.
  if (std::exchange(playing_, nullptr) && !isEnding()) stopped_(*this);
}

void TimelinePlayer::advance(double seconds) {
  if (!playing_) return;
  auto playing = playing_;
  float length = playing->timeline->length;
  time_ += float(seconds);
  // Looping needs a length above 0, as fmod by 0 gives no number. With length 4, a time of 9.5
  // goes on at 1.5 when it loops and otherwise ends at 4.
  bool isOver = time_ >= length && !(loops_ && length > 0);
  time_ = isOver ? length : std::fmod(time_, length);
  show();
  if (isOver && playing == playing_) stop();
}

/// The very end shows the last moment, in which the clips that reach it still hold.
void TimelinePlayer::show() {
  auto playing = playing_;  // a track may switch on what stops it
  float time = std::min(time_, std::nextafter(playing->timeline->length, 0.f));
  for (auto& track : playing->tracks)
    if (track.bound && playing == playing_) track.mixer(time);
}

}  // namespace ladle
