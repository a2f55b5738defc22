/*
 * Makes the scene's own mixer adjuster available for injection; the reference must be set in the
 * scene, because Install dereferences it.
 */
#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/presentation/audio/mixer_adjuster.hpp"

namespace ladle::world::inline quor_audio {

class QuorAudioInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bindInstance(*mixerAdjuster_); }

 private:
  DESCRIBED(QuorAudioInstaller);
  Ref<QuorMixerAdjuster> mixerAdjuster_;
};

FIELDS(QuorAudioInstaller, mixerAdjuster_)

}  // namespace ladle::world::inline quor_audio
