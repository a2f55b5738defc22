#include "engine/world/sound_emitter.hpp"

#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "kernel/class.hpp"

namespace ladle {

FIELDS(SoundEmitter, sound_, group_, volume_, pitch_, priority_, loops_, playsAtOnce_)
METHODS(SoundEmitter, play, stop)

void SoundEmitter::Inject(Mixer& mixer) {
  source_.emplace(mixer);
  if (!sound_.empty()) source_->setClip(mixer.clip(sound_));
  source_->setGroup(group_.empty() ? mixer.defaultGroup() : mixer.group(group_));
  source_->setVolume(volume_);
  source_->setPitch(pitch_);
  source_->setPriority(priority_);
  source_->setLoops(loops_);
  source_->setScene(scene().id());
}

void SoundEmitter::play() {
  if (!source_ || !isActive()) return;
  source_->stop();
  source_->play();
}

void SoundEmitter::stop() {
  if (source_) source_->stop();
}

void SoundEmitter::enabled() {
  if (playsAtOnce_) play();
}

}  // namespace ladle
