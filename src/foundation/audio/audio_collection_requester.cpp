#include "foundation/audio/audio_collection_requester.hpp"

#include "foundation/audio/audio_player.hpp"

namespace ladle::zeph::inline audio {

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
