#include "foundation/audio/zeph_audio_source.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline quor_audio {

/// Plays one sound for as long as the jukebox does, and lets it ring on while the mixer fades back.
class JukeboxLowpassMusicPlayer final : public Component, public IJukeboxBoostOfferListener {
 public:
  void StateStarted(BoostStateEnum, const JukeboxBoostData&) override {
    closing_.end();
    audioSource_->Play().forget();
  }
  void StateEnded(BoostStateEnum, const JukeboxBoostData&) override {
    closing_ = Loop::current().after(closeDuration_, [source = audioSource_] {
      if (source) source->DirectStop();
    });
  }

 private:
  DESCRIBED(JukeboxLowpassMusicPlayer);
  void started() override { listening_ += boosts_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive}); }
  void destroyed() override { listening_.clear(); }

  Ref<zeph::ZephAudioSource> audioSource_;
  float closeDuration_ = 1;  // seconds

  RestaurantBoostOfferManager* boosts_ = nullptr;
  Subscriptions listening_;
  Subscription closing_;
  WANTS(JukeboxLowpassMusicPlayer, boosts_);
};
FIELDS(JukeboxLowpassMusicPlayer, audioSource_, closeDuration_)

}  // namespace ladle::world::inline quor_audio
