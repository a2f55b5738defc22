#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/shop/offers/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

/// The part of an offer's card that shows what it is. A card has one of these, and may do without any of their fields.
namespace ladle::world::inline ui {

class ShopOfferSingleCurrencyItem;
class ShopUI;

/// A cell for each content, a stamp that tells its value, and the time that is left.
class ShopOfferTypeElement : public Component {
 public:
  /// Once. `shopUI` is absent in the popup.
  void Setup(const ShopOfferAccessor& offer, ShopUI* shopUI);
  void ShowValue(const ShopOfferElementData& prices);
  /// With what was paid for, which may not be what is on sale now.
  void SwitchToClaimLayout(const std::vector<ShopOfferContentWrapper>& goods);
  /// Stops the countdown.
  void Clear() { counting_.end(); }

 protected:
  DESCRIBED(ShopOfferTypeElement);
  virtual void SetupInternal(const ShopOfferAccessor&) {}
  Ref<Label> titleText_;

 private:
  void FillCells(const std::vector<ShopOfferContentWrapper>& contents, ShopUI* shopUI);
  void CountDown(const ShopOfferAccessor& offer);

  std::vector<Ref<ShopOfferSingleCurrencyItem>> currencyItems_;
  Ref<ShopOfferSingleCurrencyItem> managerItem_;  // without it, the manager takes one of the others
  Ref<Object> stampObject_, timerObject_;
  Ref<Label> valueStampText_, timerText_;
  int timerDigitCount_ = 2;

  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  Subscription counting_;
  WANTS(ShopOfferTypeElement, times_);
};

/// With the offer's own title and picture.
class ShopOfferBundleTypeElement final : public ShopOfferTypeElement {
 private:
  DESCRIBED(ShopOfferBundleTypeElement);
  void SetupInternal(const ShopOfferAccessor& offer) override;

  Ref<ImageView> cartImage_;
};

/// With the name and the picture of the world that the player is in.
class ShopOfferWorldOfferTypeElement final : public ShopOfferTypeElement {
  DESCRIBED(ShopOfferWorldOfferTypeElement);
  void SetupInternal(const ShopOfferAccessor& offer) override;

  Ref<ImageView> worldImage_;
  std::vector<Ref<ImageView>> worldSigns_;
  const WorldUnlockAccessor* worlds_ = nullptr;
  WANTS(ShopOfferWorldOfferTypeElement, worlds_);
};

}  // namespace ladle::world::inline ui
