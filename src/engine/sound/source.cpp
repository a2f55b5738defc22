#include "engine/sound/source.hpp"

#include <algorithm>
#include <cmath>

#include "engine/sound/clip.hpp"
#include "engine/sound/mixer.hpp"
#include "kernel/clock.hpp"

namespace ladle {

SoundSource::SoundSource(Mixer& mixer) : mixer_(mixer) {}

SoundSource::~SoundSource() {
  stop();
}

void SoundSource::play() {
  if (!clip_) return;
  if (state_ == State::Playing) stop();
  if (state_ == State::Stopped) mixer_.playing_.push_back(this);
  state_ = State::Playing;
  since_ = mixer_.clock_.unscaledTime();
  order_ = ++mixer_.plays_;
  // By the moment alone, so that what begins together is still heard as one sound.
  bend_ = float(std::exp2(detune_ / 12 * std::sin(97 * since_)));
}

void SoundSource::stop() {
  if (state_ != State::Stopped) mixer_.forget(*this);
  state_ = State::Stopped;
  place_ = 0;
}

void SoundSource::pause() {
  if (!isPlaying()) return;
  settle();
  state_ = State::Paused;
}

bool SoundSource::isPlaying() const {
  return state_ == State::Playing && (loops_ ? clip_->length() > 0 : reached() < clip_->length());
}

double SoundSource::position() const {
  double place = reached(), length = clip_ ? clip_->length() : 0;
  if (place < length) return place;
  return loops_ && length > 0 ? std::fmod(place, length) : 0;
}

void SoundSource::setPosition(double seconds) {
  place_ = std::max(seconds, 0.0);
  since_ = mixer_.clock_.unscaledTime();
  if (voice_) mixer_.silence(*this, Speakers::Ending::Cut);  // and heard again from there
}

void SoundSource::setClip(std::shared_ptr<const SoundClip> clip) {
  stop();
  clip_ = std::move(clip);
}

void SoundSource::setPitch(float pitch) {
  settle();
  pitch_ = std::clamp(pitch, 0.01f, 16.f);
}

void SoundSource::setLoops(bool loops) {
  settle();
  loops_ = loops;
}

void SoundSource::setIgnoresPause(bool ignores) {
  settle();
  ignoresPause_ = ignores;
}

bool SoundSource::isMoving() const {
  return state_ == State::Playing && (ignoresPause_ || !mixer_.isPaused_);
}

double SoundSource::reached() const {
  return isMoving() ? place_ + (mixer_.clock_.unscaledTime() - since_) * pitch() : place_;
}

void SoundSource::settle() {
  place_ = position();
  since_ = mixer_.clock_.unscaledTime();
}

float SoundSource::loudness() const {
  return group_ ? volume_ * group_->factor() : volume_;
}

}  // namespace ladle
