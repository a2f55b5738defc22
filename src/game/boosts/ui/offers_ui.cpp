#include "game/boosts/ui/offers_ui.hpp"

#include "engine/scene/object.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"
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
  offer_ = &offer;
  elapsed_ = 0;
  object().setSiblingIndex(int(object().parent()->children().size()) - 1);
  object().setLocalScale({0.4f, 0.4f, 1});
  PopIn(object());
  fillBar_->SetMaxValue(std::max(1, Tenths(offer.OfferTimeoutTime)));
  fillBar_->SetValue(0, {.forceInstant = true});
}

void OfferButton::BoostEnded() {
  offer_ = nullptr;
  PopOut(object());
}

void OfferButton::fixedStep() {
  if (!offer_ || isPaused_ || elapsed_ >= offer_->OfferTimeoutTime) return;
  elapsed_ += float(Clock::fixedDelta);
  fillBar_->SetValue(Tenths(elapsed_));
}

void OfferButton::Clicked() {
  if (offer_) prompter_->PromptOffer(boostID_, *offer_, "SideUI");
}

// All of them

void OffersUI::Inject(IBoostRegistrator& registrator, OfferRequestPrompter& prompter) {
  registrator_ = &registrator;
  prompter_ = &prompter;
}

void OffersUI::started() {
  registered_ += prompter_->Prompted().add([this] { StopButtonCounters(); });
  for (Ref<OfferButton> button : object().parent()->getAllBelow<OfferButton>()) {
    buttons_.push_back(button);
    auto started = [button](auto, const IBoostData& offer) {
      if (button) button->BoostStarted(offer);
    };
    auto ended = [button](auto, auto&) {
      if (button) button->BoostEnded();
    };
    registered_ += ListenToBoost(*registrator_, button->GetBoostID(), {BoostStateEnum::BoostOffered}, {started, ended});
  }
}

void OffersUI::ContinueCounting() {
  for (auto& button : buttons_)
    if (button) button->ContinueCounting();
}

void OffersUI::StopButtonCounters() {
  for (auto& button : buttons_)
    if (button) button->StopCounter();
}

}  // namespace ladle::world::inline ui
