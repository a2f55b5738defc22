#pragma once
#include <vector>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline quor_audio {

/// A sound, or a pause.
struct SongPart {
  Ref<zeph::ZephAudioSource> zephAudioSource;
  int loopCount = 1;  // lengths of its clip; its emitter must loop for more than one
  bool isDelay = false;
  int waitForSeconds = 0;

  DESCRIBED(SongPart);
};

/// Plays its song parts round and round while the player is in its world. The first time, the first sound is
/// only faded in, neither started nor waited for: it plays when it is ready, or in the next round. The player keeps
/// quiet for the jukebox, and ends with its object when the world closes.
class QuorAudioMusicPlayer final : public Component, public IJukeboxBoostOfferListener {
 public:
  /// From the first part, also when it plays already.
  void StartPlaying();
  void StopPlaying();

  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;
  void StateEnded(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 private:
  DESCRIBED(QuorAudioMusicPlayer);
  void started() override { Begin().forget(); }
  void destroyed() override;
  Task<> Begin();
  void Refresh();
  void Silence();
  Task<> PlaySongInLoop(CancelToken token);
  Task<> PlayPart(SongPart part, CancelToken token);
  void FadeIn(zeph::ZephAudioSource& part);

  std::vector<SongPart> songParts_;
  float fadeDuration_ = 0;
  bool onlyPlayWhenCalled_ = false, canPlayWithJukebox_ = false;

  zeph::IZephLogger* logger_ = nullptr;
  RestaurantBoostOfferManager* boosts_ = nullptr;
  universe::IWorldManager* world_ = nullptr;
  zeph::IAudioPlayer* audioPlayer_ = nullptr;

  bool isWanted_ = false, isJukeboxPlaying_ = false, isPlaying_ = false, isFirstAudioPlayed_ = false;
  CancelSource playing_;
  Subscriptions listening_;
  WANTS(QuorAudioMusicPlayer, logger_, boosts_, world_, audioPlayer_);
};

}  // namespace ladle::world::inline quor_audio
