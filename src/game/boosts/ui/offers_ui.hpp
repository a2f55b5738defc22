#pragma once
#include "engine/scene/component.hpp"
#include "game/economy/boosts/boost_data.hpp"
#include "game/presentation/widgets/forward.hpp"

namespace ladle::world {

inline namespace boosts {
class OfferRequestPrompter;
}
inline namespace systems {
class OfferOfferedStateDelayerSystem;
}

inline namespace ui {

/// A button of the head-up display that is there while its boost is offered. Its ring shows the time that has run.
class OfferButton final : public Component {
 public:
  BoostId GetBoostID() const { return boostID_; }
  void BoostStarted(const IBoostData& offer);
  void BoostEnded();
  void Clicked();

 private:
  DESCRIBED(OfferButton);
  void update() override;

  BoostId boostID_{};
  Ref<FillBar> fillBar_;  // in tenths of a second

  OfferRequestPrompter* prompter_ = nullptr;
  const OfferOfferedStateDelayerSystem* offers_ = nullptr;
  const IBoostData* offer_ = nullptr;  // while it stands
  WANTS(OfferButton, prompter_, offers_);
};

/// Shows and hides the OfferButtons among its neighbours, the newest last.
class OffersUI final : public Component {
  DESCRIBED(OffersUI);
  void started() override;

  IBoostRegistrator* registrator_ = nullptr;
  Subscriptions registered_;
  WANTS(OffersUI, registrator_);
};

}  // namespace ui

}  // namespace ladle::world
