#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline asset_provider {
class AssetIcon;
}

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

inline namespace ui {

/// The part of an offer's popup that tells what one kind of boost brings. The popup has the title and the buttons, and
/// shows the panel of the offer's type.
class OfferUIItemMono : public Component {
 public:
  const std::string& OfferType() const { return offerType_; }
  /// Of the sheet, for what it shows now.
  virtual float Height() const { return height_; }
  const std::string& SmallIcon() const { return smallIcon_; }
  /// Keys of the table: the title's is the world's.
  virtual const std::string& Title() const = 0;
  const std::string& AdKey() const { return adKey_; }
  /// Minutes, for the text of the advertisement's button.
  virtual float AdAmount() const { return 0; }

  /// Once, when the world makes its screens.
  virtual void OnAwake() {}
  /// What it listens to ends with the opening.
  virtual void Show(const IBoostData& offer, Subscriptions& whileOpen) = 0;
  virtual void OnClosed() {}
  /// For the driver's `open`.
  virtual std::shared_ptr<IBoostData> Sample() { return std::make_shared<IBoostData>(); }
  /// For analytics.
  virtual std::string GetContent(const IBoostData&) const { return ""; }

  /// False while the player has still to choose, or would get nothing for it.
  virtual bool CanBeAccepted() const { return true; }
  Event<>& ChoiceChanged() { return choiceChanged_; }
  /// What is left of the popup once the offer is accepted.
  enum class Afterwards { Closes, StaysWithoutButtons, OffersAgain };
  virtual Afterwards AfterAccepting() const { return Afterwards::Closes; }
  /// It has been paid for. The popup may be closed by then.
  virtual void OfferAccepted() {}

 protected:
  DESCRIBED(OfferUIItemMono);
  BoostContextAccessor& Boosts() const { return *boosts_; }
  /// "25" for a price that is multiplied by 0.75.
  static std::string PercentOff(float multiplier);

  // Each panel has those that it needs
  Ref<Label> descriptionText_, rewardDescription_;
  Ref<zeph::AssetIcon> icon_;

 private:
  std::string offerType_, smallIcon_, adKey_ = "Common/boostFree";
  float height_ = 1020;
  BoostContextAccessor* boosts_ = nullptr;
  Event<> choiceChanged_;
  WANTS(OfferUIItemMono, boosts_);
};

}  // namespace ui

}  // namespace ladle::world
