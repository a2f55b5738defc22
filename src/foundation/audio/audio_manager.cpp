#include "foundation/audio/audio_manager.hpp"

#include <stdexcept>

#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline audio {
namespace {

constexpr double longestWait = 5;  // seconds

}  // namespace

FIELDS(ZephAudioInstaller)

void ZephAudioInstaller::Install(Container& container) {
  container.bind<AudioManager>().given(scene().id()).andInterfaces().atStart();
}

AudioManager::AudioManager(int scene, Owned<ITrackableAssetProvider> assets, IZephLogger& logger, Mixer& mixer)
    : scene_(scene), assets_(std::move(assets)), logger_(logger), mixer_(mixer) {}

AudioManager::~AudioManager() = default;

Task<> AudioManager::LoadCollection(CancelToken token, std::string collectionIdentifier) {
  auto loading = assets_->LoadAsync<AudioCollection>(collectionIdentifier);
  Asset<AudioCollection> collection = co_await loading->GetAwaiter(token);
  bool isStillWanted = assets_->GetDependencyCount(collectionIdentifier) > 0;
  if (collection && isStillWanted) references_.emplace(collectionIdentifier, std::move(collection));
}

void AudioManager::ReleaseCollection(const std::string& collectionIdentifier) {
  assets_->ReleaseAsset(collectionIdentifier);
  if (assets_->GetDependencyCount(collectionIdentifier) == 0) references_.erase(collectionIdentifier);
}

std::optional<AudioAddress> AudioManager::Split(const std::string& address) {
  auto parts = AudioAddress::Split(address);
  if (!parts) logger_.E("ZephAudio: Invalid address \"{0}\", must be of format collectionId/audioClipId", {address});
  return parts;
}

Task<bool> AudioManager::WaitUntilClipReady(std::string address, CancelToken token, std::string log,
                                            Patience patience) {
  auto parts = Split(address);
  if (!parts) co_return false;
  auto isLoaded = [&] { return references_.contains(parts->collection); };
  if (isLoaded()) co_return true;

  CancelSource waiting{token};
  if (patience == Patience::FiveSeconds) waiting.cancelAfter(longestWait);
  if (co_await nextFrameWhen(isLoaded, waiting.token()).quietly()) co_return true;
  if (!token.isCancelled())
    logger_.W("ZephAudio: Timed out while waiting for \"{0}\" at \"{1}\": its collection is not loaded",
              {address, log});
  co_return false;
}

std::optional<AudioClip> AudioManager::GetAudioClip(const std::string& address) {
  auto parts = AudioAddress::Split(address);
  auto collection = parts ? references_.find(parts->collection) : references_.end();
  if (collection == references_.end()) throw std::logic_error("The collection of \"" + address + "\" is not loaded");
  if (const AudioIndex* entry = collection->second->GetAudio(parts->identifier))
    if (auto sound = mixer_.clip(entry->clip)) return AudioClip{std::move(sound), entry->parameters};
  logger_.W("ZephAudio: Requested invalid audio clip {0}. Returning null.", {address});
  return {};
}

Task<> AudioManager::PlayAudio(std::string address, CancelToken token,
                               std::optional<AudioParameters> overrideParameters) {
  if (!Split(address)) co_return;
  auto clip = GetAudioClip(address);
  if (!clip) co_return;
  SoundSource& source = TakeSource();
  source.setClip(clip->sound);
  overrideParameters.value_or(clip->parameters).Parse(source, mixer_);
  source.setScene(scene_);
  source.play();
  co_await ReturnWhenSilent(&source).endedBy(token).quietly();
}

SoundSource& AudioManager::TakeSource() {
  if (idleSources_.empty()) return allSources_.emplace_back(mixer_);
  SoundSource& oldest = *idleSources_.front();
  idleSources_.pop_front();
  return oldest;
}

/// It keeps its clip, whose last moments may still be on their way to the speakers.
Task<> AudioManager::ReturnWhenSilent(SoundSource* source) {
  co_await nextFrameWhen([source] { return !source->isPlaying(); });
  idleSources_.push_back(source);
}

void AudioManager::WorldClosing() {
  for (SoundSource& source : allSources_) source.stop();
  unloading_();
}

void AudioManager::Dispose() {
  assets_->ReleaseRemaining();
}

}  // namespace ladle::zeph::inline audio
