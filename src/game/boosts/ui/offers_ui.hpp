#pragma once
#include <vector>

#include "game/boosts/boost_data.hpp"
#include "game/presentation/hud/in_game_ui_view.hpp"
#include "game/presentation/widgets/forward.hpp"

namespace ladle::world {

inline namespace boosts {
class OfferRequestPrompter;
}

inline namespace ui {

/// A button of the head-up display that is there while its boost is offered. Its ring shows the time that has run.
class OfferButton final : public Component {
 public:
  INJECT(OfferButton, (OfferRequestPrompter & prompter)) { prompter_ = &prompter; }

  BoostId GetBoostID() const { return boostID_; }
  void BoostStarted(const IBoostData& offer);
  void BoostEnded();
  void StopCounter() { isPaused_ = true; }
  void ContinueCounting() { isPaused_ = false; }
  void Clicked();

 private:
  DESCRIBED(OfferButton);
  void fixedStep() override;

  BoostId boostID_{};
  Ref<FillBar> fillBar_;  // in tenths of a second

  OfferRequestPrompter* prompter_ = nullptr;
  const IBoostData* offer_ = nullptr;  // while it stands
  float elapsed_ = 0;
  bool isPaused_ = false;
};

/// Shows and hides the OfferButtons among its neighbours, the newest last. Their rings stand still as long as the time
/// of offers does: from the opening of an offer's popup, or of a full screen, until the display is back.
class OffersUI final : public Component, public IHudListener {
 public:
  INJECT(OffersUI, (IBoostRegistrator & registrator, OfferRequestPrompter& prompter));

  void ContinueCounting();
  void StopButtonCounters();
  void OnHudOpened() override { ContinueCounting(); }
  void OnHudCoveredByFullScreen() override { StopButtonCounters(); }

 private:
  DESCRIBED(OffersUI);
  void started() override;

  IBoostRegistrator* registrator_ = nullptr;
  OfferRequestPrompter* prompter_ = nullptr;
  std::vector<Ref<OfferButton>> buttons_;
  Subscriptions registered_;
};

}  // namespace ui

}  // namespace ladle::world
