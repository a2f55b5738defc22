/*
 * Turns the states of a boost into what the player sees in the restaurant. The base class
 * subscribes on creation, keeps the offer's data while the offer stands, and hands the states on
 * through virtual methods, on which the telephone and the jukebox build. A tap needs the kept data
 * to open the popup, so it does nothing at other times. DeliveryPhone stands apart and subscribes
 * for itself.
 */
#include "game/boosts/objects/boost_visuals.hpp"

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/production/signs/boost_world_ui_shower.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline boosts {

using enum BoostStateEnum;

FIELDS_OF(BoostVisualsBase, ClickableMono)

void BoostVisualsBase::created() {
  if (auto* collider = object().get<BoxCollider>()) collider->setEnabled(false);
  auto started = [this](BoostStateEnum state, const IBoostData& data) {
    // An offer already accepted when its state starts is not shown. As boostData_ then stays null,
    // its end is skipped below too, and OfferEnded runs only after an offer that was shown.
    if (state == BoostOffered && data.IsAccepted) return;
    if (state == BoostOffered) ShowOffer(&data);
    StateStarted(state);
  };
  auto ended = [this](BoostStateEnum state, auto&) {
    if (state != BoostOffered || !boostData_) return;
    ShowOffer(nullptr);
    OfferEnded();
  };
  // The cast yields null for visuals that delay nothing, while Jukebox can hold its boost back. It
  // needs the complete object, so it could not be done in the base constructor.
  registered_ = ListenToBoost(*registrator_, id_, {BoostOffered, BoostActive, BoostDeactivating, BoostOfferRejecting},
                              {started, ended, dynamic_cast<IBoostOfferDelayer*>(this)});
}

void BoostVisualsBase::ShowOffer(const IBoostData* offer) {
  // Stored before the early return, so that an offer that ends while the object is ending still
  // clears the pointer.
  boostData_ = offer;
  if (isEnding()) return;
  if (auto* collider = object().get<BoxCollider>()) collider->setEnabled(offer);
  if (auto* sign = object().getBelow<BoostWorldUIShower>()) offer ? sign->ShowUI() : sign->HideUI();
}

void BoostVisualsBase::OnObjectClicked() {
  if (boostData_) prompter_->PromptOffer(id_, *boostData_, "World");
}

// Those that do nothing more

class CookBoostVisuals final : public BoostVisualsBase {
 public:
  CookBoostVisuals() : BoostVisualsBase(BoostId::CookBoost) {}
  DESCRIBED(CookBoostVisuals);
};
FIELDS_OF(CookBoostVisuals, BoostVisualsBase)

class CutterBoostVisuals final : public BoostVisualsBase {
 public:
  CutterBoostVisuals() : BoostVisualsBase(BoostId::CutterBoost) {}
  DESCRIBED(CutterBoostVisuals);
};
FIELDS_OF(CutterBoostVisuals, BoostVisualsBase)

class GourmetBoostVisuals final : public BoostVisualsBase {
 public:
  GourmetBoostVisuals() : BoostVisualsBase(BoostId::GourmetBoost) {}
  DESCRIBED(GourmetBoostVisuals);
};
FIELDS_OF(GourmetBoostVisuals, BoostVisualsBase)

class VIPBoostVisuals final : public BoostVisualsBase {
 public:
  VIPBoostVisuals() : BoostVisualsBase(BoostId::VIPBoost) {}
  DESCRIBED(VIPBoostVisuals);
};
FIELDS_OF(VIPBoostVisuals, BoostVisualsBase)

class StockBoostVisuals final : public BoostVisualsBase {
 public:
  StockBoostVisuals() : BoostVisualsBase(BoostId::StockBoost) {}
  DESCRIBED(StockBoostVisuals);
};
FIELDS_OF(StockBoostVisuals, BoostVisualsBase)

// The telephone

/// Rings while a delivery is offered.
class DeliveryOfferBoostVisuals final : public BoostVisualsBase {
 public:
  DeliveryOfferBoostVisuals() : BoostVisualsBase(BoostId::DeliveryBoost) {}

 private:
  DESCRIBED(DeliveryOfferBoostVisuals);
  void StateStarted(BoostStateEnum state) override {
    if (state == BoostOffered) StartPhoneRing(ringing_.token()).forget();
  }
  void OfferEnded() override {
    // A cancelled source stays cancelled, so a fresh one takes its place for the next offer.
    // Cancelling ends the loop but not a ring already sounding, hence the stop that follows.
    std::exchange(ringing_, {}).cancel();
    if (audioSource_) audioSource_->DirectStop();
  }
  Task<> StartPhoneRing(CancelToken token) {
    while (audioSource_) {
      // Not awaited, so the delay runs from the start of one ring to the start of the next: at 6,
      // rings begin at about 0, 6 and 12 seconds.
      audioSource_->Play().forget();
      co_await seconds(delayBetweenPhoneRings_, token);
    }
  }

  Ref<zeph::ZephAudioSource> audioSource_;
  float delayBetweenPhoneRings_ = 6;
  CancelSource ringing_;
};
FIELDS_OF(DeliveryOfferBoostVisuals, BoostVisualsBase, audioSource_, delayBetweenPhoneRings_)

/// Meanwhile the Animator beside it is "Ringing".
class DeliveryPhone final : public Component {
  DESCRIBED(DeliveryPhone);
  void created() override {
    registered_ = ListenToBoost(*registrator_, BoostId::DeliveryBoost, {BoostOffered},
                                {[this](auto, auto&) { Ring(true); }, [this](auto, auto&) { Ring(false); }});
  }
  void Ring(bool isRinging) {
    if (auto* animator = object().get<Animator>()) animator->setBool("Ringing", isRinging);
  }

  IBoostRegistrator* registrator_ = nullptr;
  Subscription registered_;
  WANTS(DeliveryPhone, registrator_);
};
FIELDS(DeliveryPhone)

// The jukebox

FIELDS_OF(ShowtimeJukebox, BoostVisualsBase)
FIELDS_OF(Jukebox, ShowtimeJukebox, model_, endAnimEase_)

void ShowtimeJukebox::StateStarted(BoostStateEnum state) {
  if (state == BoostOffered) JukeboxOfferReady();
  if (state == BoostActive) JukeboxOfferActivated();
  if (state == BoostDeactivating) JukeboxOfferDeactivated();
  if (state == BoostOfferRejecting) JukeboxOfferRejected();
}

void Jukebox::StateStarted(BoostStateEnum state) {
  // Reset before the listeners hear of the new run. Left true from the last show, it would let the
  // next deactivation pass without waiting.
  if (state == BoostActive) jukeboxEndingAnimOver_ = false;
  ShowtimeJukebox::StateStarted(state);
  if (state == BoostOfferRejecting && model_) scaleTo(*model_, glm::vec3(1), 2).ease(endAnimEase_);
}

Task<> Jukebox::ReadyToContinue(int, BoostStateEnum state) {
  // Other states go on at once. The listeners are part of the condition, so the wait also ends
  // when the last of them leaves.
  if (state == BoostDeactivating)
    co_await when([this] { return jukeboxEndingAnimOver_ || JukeboxOfferDeactivated.isEmpty(); });
}

}  // namespace ladle::world::inline boosts
