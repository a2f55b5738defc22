/*
 * Ties boosts that are on offer to buttons. At the start, the OfferButtons found below the common
 * parent are subscribed to their own boosts; the callbacks hand an offer to its button or take it
 * away, and the pointer the button holds decides whether updates and clicks have any effect.
 */
#include "game/boosts/ui/offers_ui.hpp"

#include "engine/scene/object.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/boosts/offers/state_delayers.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(OfferButton, boostID_, fillBar_)
METHODS(OfferButton, Clicked)
FIELDS(OffersUI)

static int Tenths(float seconds) {
  return saturate<int>(seconds * 10);
}

// One button

void OfferButton::BoostStarted(const IBoostData& offer) {
  if (offer.IsAccepted) return;
  offer_ = &offer;
  object().setSiblingIndex(int(object().parent()->children().size()) - 1);
  object().setLocalScale({0.4f, 0.4f, 1});
  PopIn(object());
  // An offer of 12.5 seconds gives a full bar of 125. The floor of 1 keeps the maximum above zero
  // when the time is shorter than a tenth.
  fillBar_->SetMaxValue(std::max(1, Tenths(offer.OfferTimeoutTime)));
  fillBar_->SetValue(0, {.forceInstant = true});
}

void OfferButton::BoostEnded() {
  // A second end finds null and plays nothing, as does the end of an offer that was skipped
  // because it was already accepted.
  if (std::exchange(offer_, nullptr)) PopOut(object());
}

void OfferButton::update() {
  if (auto timeLeft = offer_ ? offers_->TimeLeft(boostID_) : std::nullopt)
    fillBar_->SetValue(Tenths(offer_->OfferTimeoutTime - *timeLeft));
}

void OfferButton::Clicked() {
  if (offer_) prompter_->PromptOffer(boostID_, *offer_, "SideUI");
}

// All of them

void OffersUI::started() {
  for (Ref<OfferButton> button : object().parent()->getAllBelow<OfferButton>()) {
    auto started = [button](auto, const IBoostData& offer) {
      if (button) button->BoostStarted(offer);
    };
    auto ended = [button](auto, auto&) {
      if (button) button->BoostEnded();
    };
    registered_ += ListenToBoost(*registrator_, button->GetBoostID(), {BoostStateEnum::BoostOffered}, {started, ended});
  }
}

}  // namespace ladle::world::inline ui
