#pragma once
#include <deque>
#include <map>
#include <vector>

#include "engine/scene/scene_installer.hpp"
#include "engine/sound/source.hpp"
#include "foundation/audio/audio_player.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline audio {

/// A world's loaded collections, and the pool of sources on which single sounds play. The pool grows to the most that
/// ever played at once.
class AudioManager final : public Lifetime, public IAudioLoader, public IAudioPlayer, public IDisposable {
 public:
  /// `scene` is the id of the scene that its sounds belong to.
  INJECTED(AudioManager, (int scene, Owned<ITrackableAssetProvider> assets, IZephLogger& logger, Mixer& mixer));
  ~AudioManager() override;

  Task<> LoadCollection(CancelToken token, std::string collectionIdentifier) override;
  void ReleaseCollection(const std::string& collectionIdentifier) override;

  Task<bool> WaitUntilClipReady(std::string address, CancelToken token, std::string log, Patience patience) override;
  std::optional<AudioClip> GetAudioClip(const std::string& address) override;
  Task<> PlayAudio(std::string address, CancelToken token = {},
                   std::optional<AudioParameters> overrideParameters = {}) override;
  Subscription RegisterToUnload(std::function<void()> callback) override { return unloading_.add(std::move(callback)); }
  void WorldClosing() override;

  void Dispose() override;

  /// Idle ones too.
  const std::deque<SoundSource>& Sources() const { return allSources_; }

 private:
  std::optional<AudioAddress> Split(const std::string& address);
  SoundSource& TakeSource();
  Task<> ReturnWhenSilent(SoundSource* source);

  int scene_;
  Owned<ITrackableAssetProvider> assets_;
  IZephLogger& logger_;
  Mixer& mixer_;
  std::map<std::string, std::shared_ptr<const AudioCollection>> references_;
  std::deque<SoundSource> allSources_;
  std::deque<SoundSource*> idleSources_;
  Event<> unloading_;
};

class ZephAudioInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(ZephAudioInstaller);
};

}  // namespace ladle::zeph::inline audio
