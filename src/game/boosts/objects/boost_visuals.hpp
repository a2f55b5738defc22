#pragma once
#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "game/economy/boosts/boost_data.hpp"
#include "game/production/signs/forward.hpp"
#include "game/world_core/taps/clickable.hpp"

namespace ladle::world::inline boosts {

class OfferRequestPrompter;

/// What offers a boost in the restaurant. While the offer stands, the `signs/boost.json` below it is shown, and a tap
/// on that or on its collider, if it has one, opens the popup. Each boost has its class, such as `CookBoostVisuals`.
class BoostVisualsBase : public ClickableMono {
 protected:
  explicit BoostVisualsBase(BoostId id) : id_(id) {}
  DESCRIBED(BoostVisualsBase);
  virtual void StateStarted(BoostStateEnum) {}
  virtual void OfferEnded() {}

 private:
  void created() final;
  void OnObjectClicked() final;
  void ShowOffer(const IBoostData* offer);

  BoostId id_;
  IBoostRegistrator* registrator_ = nullptr;
  OfferRequestPrompter* prompter_ = nullptr;
  const IBoostData* boostData_ = nullptr;  // while the offer stands
  Subscription registered_;
  WANTS(BoostVisualsBase, registrator_, prompter_);
};

/// Tells what becomes of the jukebox's boost, and holds no state.
class ShowtimeJukebox : public BoostVisualsBase {
 public:
  ShowtimeJukebox() : BoostVisualsBase(BoostId::JukeboxBoost) {}
  Event<> JukeboxOfferReady, JukeboxOfferActivated, JukeboxOfferRejected, JukeboxOfferDeactivated;

 protected:
  DESCRIBED(ShowtimeJukebox);
  void StateStarted(BoostStateEnum state) override;
};

/// While somebody listens to `JukeboxOfferDeactivated`, the boost does not end before he says that the show is over.
class Jukebox final : public ShowtimeJukebox, public IBoostOfferDelayer {
 public:
  Object& Model() const { return *model_; }
  void JukeboxBoostEndingAnimOver() { jukeboxEndingAnimOver_ = true; }
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  DESCRIBED(Jukebox);
  void StateStarted(BoostStateEnum state) override;

  Ref<Object> model_;
  Ease endAnimEase_ = Ease::OutBack;
  bool jukeboxEndingAnimOver_ = false;
};

}  // namespace ladle::world::inline boosts
