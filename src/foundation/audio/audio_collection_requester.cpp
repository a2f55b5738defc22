#include <string>

#include "engine/scene/component.hpp"
#include "foundation/audio/audio_player.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline audio {

/// Keeps one collection loaded for a part of its object's life.
class AudioCollectionRequester final : public Component {
 public:
  enum class Lifecycle { AwakeDestroy, StartDestroy, EnableDisable };
  friend ENUM(Lifecycle, AwakeDestroy, StartDestroy, EnableDisable);

  INJECT(AudioCollectionRequester, (IAudioLoader * audioLoader));

 private:
  DESCRIBED(AudioCollectionRequester);
  void created() override { LoadIf(Lifecycle::AwakeDestroy); }
  void started() override { LoadIf(Lifecycle::StartDestroy); }
  void enabled() override { LoadIf(Lifecycle::EnableDisable); }
  void disabled() override;
  void destroyed() override { Release(); }
  void LoadIf(Lifecycle lifecycle);
  void Release();

  std::string collectionName_;
  Lifecycle lifecycle_ = Lifecycle::AwakeDestroy;
  Ref<IAudioLoader> audioLoader_;
  bool isHolding_ = false;
};

FIELDS(AudioCollectionRequester, collectionName_, lifecycle_)

void AudioCollectionRequester::Inject(IAudioLoader* audioLoader) {
  audioLoader_ = audioLoader;
}

void AudioCollectionRequester::disabled() {
  if (lifecycle_ == Lifecycle::EnableDisable) Release();
}

void AudioCollectionRequester::LoadIf(Lifecycle lifecycle) {
  if (lifecycle != lifecycle_ || !audioLoader_) return;
  isHolding_ = true;
  audioLoader_->LoadCollection(token(), collectionName_).forget();
}

void AudioCollectionRequester::Release() {
  if (std::exchange(isHolding_, false) && audioLoader_) audioLoader_->ReleaseCollection(collectionName_);
}

}  // namespace ladle::zeph::inline audio
