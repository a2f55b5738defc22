/*
 * Decides in each update which of the playing sources get a voice on the device, and keeps the
 * device in step with them. Sources are in playing_ whether or not they are heard; a voice number
 * of 0 means that the device knows nothing of them. update() follows the device, moves the fade,
 * ends what has run out, lets choose() mark the audible ones, and then starts, changes or cuts
 * voices. Groups multiply their volumes up to the root, and snapshots fade a separate share of
 * each group, so the two do not disturb each other.
 */
#include "engine/sound/mixer.hpp"

#include <algorithm>
#include <cmath>

#include "engine/content/content.hpp"
#include "engine/sound/clip.hpp"
#include "engine/sound/mixer_settings.hpp"
#include "engine/sound/source.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"

namespace ladle {
namespace {

constexpr float silence = -80;          // decibels
constexpr float inaudible = 0.0001f;    // the same as a factor
constexpr int clipVoices = 4;           // so often a clip is heard at once
constexpr double longestPatience = 60;  // seconds between two looks for a device

}  // namespace

// -20 decibels give 0.1. From -80 down the result is exactly 0 rather than a very small factor.
float toFactor(float decibels) {
  return decibels <= silence ? 0 : std::pow(10.f, decibels / 20);
}

SoundGroup::SoundGroup(std::string name, const SoundGroup* parent, float volume)
    : name_(std::move(name)), parent_(parent) {
  setVolume(volume);
}

void SoundGroup::setVolume(float decibels) {
  volume_ = decibels;
  own_ = toFactor(decibels);
}

// A group with 0.5 of its own and a full share, below a parent at 0.5, gives 0.25.
float SoundGroup::factor() const {
  return own_ * share_ * (parent_ ? parent_->factor() : 1);
}

float SoundGroup::lowPass() const {
  return parent_ ? std::min(lowPass_, parent_->lowPass()) : lowPass_;
}

Mixer::Mixer(Clock& clock, Content& content, std::function<std::unique_ptr<Speakers>()> open)
    : clock_(clock), content_(content), open_(std::move(open)) {
  MixerSettings settings;
  if (auto found = content.get<MixerSettings>("mixer.json")) settings = *found;
  voices_ = std::size_t(std::max(settings.voices, 0));
  for (const SoundGroupSettings& one : settings.groups) {
    // The parent is looked up among the groups made so far, so it has to stand before its children
    // in the settings; otherwise the group gets no parent. Groups are held by pointer, so parents
    // stay where they are while the list grows.
    groups_.push_back(std::make_unique<SoundGroup>(one.name, group(one.parent), one.volume));
    if (!one.parameter.empty()) parameters_.push_back({one.parameter, groups_.back().get(), false, one.volume});
    if (!one.lowPassParameter.empty())
      parameters_.push_back({one.lowPassParameter, groups_.back().get(), true, Voicing::open});
  }
  defaultGroup_ = group(settings.defaultGroup);
  for (const MixerSnapshot& snapshot : settings.snapshots) snapshots_.emplace(snapshot.name, snapshot.volumes);
  if (!settings.snapshots.empty()) firstSnapshot_ = settings.snapshots.front().name;
  reset();
  if (open_) speakers_ = open_();
}

Mixer::~Mixer() {
  stopAll();
}

SoundGroup* Mixer::group(std::string_view name) const {
  auto found = std::find_if(groups_.begin(), groups_.end(), [name](auto& group) { return group->name() == name; });
  return found == groups_.end() ? nullptr : found->get();
}

std::optional<float> Mixer::parameter(std::string_view name) const {
  for (const Parameter& one : parameters_)
    if (one.name == name) return one.isLowPass ? one.group->lowPass_ : one.group->volume();
  return {};
}

std::optional<float> Mixer::initialParameter(std::string_view name) const {
  for (const Parameter& one : parameters_)
    if (one.name == name) return one.initial;
  return {};
}

bool Mixer::setParameter(std::string_view name, float value) {
  // Only the first parameter of that name is set. Low passes are kept between 10 and
  // Voicing::open, while volumes are taken as they come.
  for (const Parameter& one : parameters_) {
    if (one.name != name) continue;
    if (one.isLowPass)
      one.group->lowPass_ = std::clamp(value, 10.f, Voicing::open);
    else
      one.group->setVolume(value);
    return true;
  }
  return false;
}

void Mixer::reset() {
  for (const Parameter& one : parameters_) setParameter(one.name, one.initial);
  fadeToSnapshot(firstSnapshot_, 0);
}

bool Mixer::fadeToSnapshot(std::string_view name, double seconds) {
  auto snapshot = snapshots_.find(name);
  if (snapshot == snapshots_.end()) return false;
  for (auto& group : groups_) {
    auto volume = snapshot->second.find(group->name());
    // The fade begins at the present share, so one that interrupts another goes on without a jump.
    // Groups the snapshot does not name go to their full share.
    group->shareFrom_ = group->share_;
    group->shareTo_ = volume == snapshot->second.end() ? 1 : toFactor(volume->second);
  }
  fadeStart_ = clock_.unscaledTime();
  fadeSeconds_ = seconds;
  // Applied at once, so that a fade of 0 seconds holds from this call on and not from the next
  // update.
  fade();
  return true;
}

/// By power, so that two tunes that cross leave no hole in the middle.
void Mixer::fade() {
  float done = fadeSeconds_ > 0 ? float(std::min((clock_.unscaledTime() - fadeStart_) / fadeSeconds_, 1.0)) : 1;
  for (auto& group : groups_) {
    // Halfway, a group going from 0 to 1 and one going from 1 to 0 both have the square root of
    // 0.5, about 0.71, and their powers still add up to 1.
    float from = group->shareFrom_, to = group->shareTo_;
    group->share_ = std::sqrt(std::lerp(from * from, to * to, done));
  }
}

std::shared_ptr<const SoundClip> Mixer::clip(std::string_view name) {
  if (auto known = clips_.find(name); known != clips_.end()) return known->second;
  std::string address = "sounds/" + std::string(name) + ".wav";
  std::filesystem::path file = content_.file(address);
  try {
    auto clip = std::make_shared<SoundClip>(file.empty() ? address : file.string());
    // Only a clip that loaded is kept, so later calls with its name share it.
    return clips_.emplace(name, std::move(clip)).first->second;
  } catch (const std::exception& e) {
    content_.complain(e.what());
    return nullptr;  // and looked for again next time: content may still be on its way
  }
}

void Mixer::play(std::shared_ptr<const SoundClip> clip, const Shot& how) {
  if (!clip || isResting_) return;
  SoundSource* oldest = nullptr;
  int count = 0;
  for (auto& shot : shots_) {
    if (shot->clip() != clip || !shot->isPlaying()) continue;
    // A shot of this clip that is still at its very beginning would sound together with the new
    // one, which is therefore dropped.
    if (shot->position() == 0) return;
    // Shots are appended as they are played, so the first one found is the oldest. With four
    // playing it makes room for the new one.
    if (!oldest) oldest = shot.get();
    ++count;
  }
  if (count >= clipVoices) oldest->stop();

  auto& shot = shots_.emplace_back(std::make_unique<SoundSource>(*this));
  shot->setClip(std::move(clip));
  shot->setGroup(how.group ? how.group : defaultGroup_);
  shot->setVolume(how.volume);
  shot->setPitch(how.pitch);
  shot->setPriority(how.priority);
  shot->setScene(how.scene);
  shot->setIgnoresPause(how.ignoresPause);
  // Marks a source that the mixer owns: choose() may end it, and update() frees it once it has
  // stopped.
  shot->isShot_ = true;
  shot->play();
}

void Mixer::stopAll() {
  stopIf([](auto&) { return true; });
}

void Mixer::stopScene(int id) {
  stopIf([id](const SoundSource& source) { return source.scene() == id; });
}

void Mixer::setSceneMuted(int id, bool isMuted) {
  std::erase(mutedScenes_, id);
  if (isMuted) mutedScenes_.push_back(id);
}

void Mixer::setPaused(bool isPaused) {
  for (SoundSource* source : playing_) source->settle();
  isPaused_ = isPaused;
}

void Mixer::setResting(bool isResting) {
  isResting_ = isResting;
  // A device that is not ready yet is told by followDevice() when it becomes so.
  if (isReady_) speakers_->setResting(isResting);
}

void Mixer::update() {
  followDevice();
  fade();
  // From the back, since a source that stops can leave playing_ by forget().
  for (std::size_t i = playing_.size(); i-- > 0;) {
    SoundSource& source = *playing_[i];
    if (source.state_ != SoundSource::State::Playing || source.isPlaying()) continue;
    // Comes before stop(): the voice is 0 afterwards, so a cut in forget() finds nothing to end
    // and the sound can ring out.
    silence(source, isResting_ ? Speakers::Ending::Cut : Speakers::Ending::RingOut);
    source.stop();
  }
  choose();
  for (SoundSource* source : playing_) {
    if (source->isHeard_)
      hear(*source);
    else
      silence(*source, Speakers::Ending::Cut);
  }
  // Stopped shots are freed here and not where they stop, because playing_ and wanted_ hold plain
  // pointers to them during the steps above.
  std::erase_if(shots_, [](auto& shot) { return shot->state_ == SoundSource::State::Stopped; });
  if (isReady_) speakers_->update();
}

void Mixer::stopIf(const std::function<bool(const SoundSource&)>& condition) {
  // A copy, as stopping a source can change playing_ under the loop.
  auto all = playing_;
  for (SoundSource* source : all)
    if (condition(*source)) source->stop();
}

void Mixer::forget(SoundSource& source) {
  silence(source, Speakers::Ending::Cut);
  source.isHeard_ = false;
  std::erase(playing_, &source);
}

/// A device may be found late, go, and come back. Nobody who plays a sound notices.
void Mixer::followDevice() {
  if (!open_) return;
  if (!speakers_) {
    // What was opened is asked for its state in the next update.
    if (clock_.unscaledTime() >= nextLook_) speakers_ = open_();
    return;
  }
  auto state = speakers_->state();
  if (state == Speakers::State::Ready && !isReady_) {
    isReady_ = true;
    patience_ = 1;
    speakers_->setResting(isResting_);
    if (isSilenceTold_) console::info("there is a sound device now");
    isSilenceTold_ = false;
  }
  if (state != Speakers::State::Gone) return;
  if (!isSilenceTold_) console::warn("no sound device: the game plays on silently");
  isSilenceTold_ = true;
  // Voice numbers belong to the device that goes. At 0, hear() starts the sources on the next
  // device, from the position they have reached by then.
  for (SoundSource* source : playing_) source->voice_ = 0;
  speakers_.reset();
  isReady_ = false;
  // After a device that worked, the waits are 1, 2, 4, 8, 16, 32 and then 60 seconds, for as long
  // as each new one is gone as well. One that becomes ready sets the wait back to 1.
  nextLook_ = clock_.unscaledTime() + patience_;
  patience_ = std::min(patience_ * 2, longestPatience);
}

/// Marks those that can be heard. Shots that are left out end: coming back in their middle they would sound odd.
void Mixer::choose() {
  wanted_.clear();
  for (SoundSource* source : playing_) {
    source->isHeard_ =
        source->isMoving() && source->loudness() > inaudible && std::ranges::count(mutedScenes_, source->scene()) == 0;
    if (source->isHeard_) wanted_.push_back(source);
  }
  dropEchoes();
  // There are voices enough, and what follows needs more sources than voices.
  if (wanted_.size() <= voices_) return;
  // Higher priority goes first, then the louder, then the one with the higher order_.
  auto isFirst = [](const SoundSource* a, const SoundSource* b) {
    if (a->priority() != b->priority()) return a->priority() > b->priority();
    if (a->loudness() != b->loudness()) return a->loudness() > b->loudness();
    return a->order_ > b->order_;
  };
  // Brings the best voices_ sources to the front without sorting the rest. Those behind fall
  // silent; a source that is not a shot keeps playing and can be chosen again in a later update.
  std::nth_element(wanted_.begin(), wanted_.begin() + std::ptrdiff_t(voices_), wanted_.end(), isFirst);
  for (std::size_t i = voices_; i < wanted_.size(); ++i) {
    wanted_[i]->isHeard_ = false;
    if (wanted_[i]->isShot_) wanted_[i]->stop();
  }
}

/// Fifty coins that land together must not be fifty times as loud: of sounds that are alike and began in the same frame
/// one is heard, and of one clip only the newest few.
void Mixer::dropEchoes() {
  // From the back of the list, each source is compared with those behind it that are still heard.
  // A looping source is never dropped here, but it counts against others of its clip.
  for (auto source = wanted_.rbegin(); source != wanted_.rend(); ++source) {
    SoundSource& one = **source;
    int newer = 0;
    for (auto other = wanted_.rbegin(); other != source && one.isHeard_ && !one.loops(); ++other) {
      const SoundSource& two = **other;
      if (!two.isHeard_ || two.clip_ != one.clip_) continue;
      bool isTwin = two.position() == one.position() && two.pitch() == one.pitch() && two.loudness() == one.loudness();
      // With three others of the clip behind it, newer reaches 3 and the source is heard; a fourth
      // makes it 4 and drops it. Of six different shots of a clip the last four remain.
      one.isHeard_ = !isTwin && ++newer < clipVoices;
    }
  }
  std::erase_if(wanted_, [](const SoundSource* source) { return !source->isHeard_; });
}

/// A device that rests keeps what it is given, and would let all of it sound at once afterwards.
void Mixer::hear(SoundSource& source) {
  // While the device rests, sources that already have a voice are still kept up to date, but no
  // new voice starts.
  if (!isReady_ || (isResting_ && !source.voice_)) return;
  Voicing now{source.loudness(), source.pitch(), source.loops(),
              source.group() ? source.group()->lowPass() : Voicing::open};
  if (!source.voice_) {
    source.voice_ = ++lastVoice_;
    speakers_->start(source.voice_, source.clip_, source.position(), now);
  } else if (now != source.voicing_) {
    // The device hears only of changes; voicing_ holds what it was last told.
    speakers_->change(source.voice_, now);
  }
  source.voicing_ = now;
}

void Mixer::silence(SoundSource& source, Speakers::Ending ending) {
  // A voice other than 0 implies a device, since followDevice() sets the voices to 0 before it
  // lets the device go.
  if (source.voice_) speakers_->end(source.voice_, ending);
  source.voice_ = 0;
}

}  // namespace ladle
