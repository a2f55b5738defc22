/*
 * Fills the part of an offer's card that tells what it holds. Setup hands out the content cells
 * first, then starts the countdown if the card has a timer object, and last lets the subclass set
 * title and pictures through SetupInternal. The value stamp is not part of that: it waits for
 * ShowValue and its prices. SwitchToClaimLayout fills the same cells again with other goods, but
 * leaves the countdown's subscription running until Clear.
 */
#include "game/shop/offers/ui/offer_elements.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/shop/ui/content_cell.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

FIELDS(ShopOfferTypeElement, titleText_, currencyItems_, managerItem_, stampObject_, timerObject_, valueStampText_,
       timerText_, timerDigitCount_)
FIELDS_OF(ShopOfferBundleTypeElement, ShopOfferTypeElement, cartImage_)
FIELDS_OF(ShopOfferWorldOfferTypeElement, ShopOfferTypeElement, worldImage_, worldSigns_)

void ShopOfferTypeElement::Setup(const ShopOfferAccessor& offer, ShopUI* shopUI) {
  FillCells(offer.Contents(), shopUI);
  if (timerObject_) CountDown(offer);
  SetupInternal(offer);
}

// The cursor moves only when an ordinary cell is taken. With three cells and the contents
// currency, manager, boost, a card with managerItem_ uses two cells and hides the third, while one
// without it uses all three. Contents that come after the last cell has been taken are not shown.
void ShopOfferTypeElement::FillCells(const std::vector<ShopOfferContentWrapper>& contents, ShopUI* shopUI) {
  auto cell = currencyItems_.begin();
  for (const ShopOfferContentWrapper& content : contents) {
    if (managerItem_ && content.OfferContentData.contentType == ShopContentType::ManagerOffer) {
      managerItem_->Setup(content);
    } else if (cell != currencyItems_.end()) {
      (*cell)->object().setActive(true);
      (*cell)->Setup(content);
      (*cell++)->OfferInfo(shopUI);
    }
  }
  // On a second filling there may be fewer goods than before, and the old ones must not stay
  // visible.
  for (; cell != currencyItems_.end(); ++cell) (*cell)->object().setActive(false);
}

void ShopOfferTypeElement::CountDown(const ShopOfferAccessor& offer) {
  timerObject_->setActive(offer.IsOffered());
  counting_ = offer.RegisterToRemainingTimeChange(ShopOfferState::Offered, [this](Utc::duration left) {
    using namespace std::chrono;
    if (isEnding()) return;
    timerText_->setText(times_->ConvertToStringLimited(duration_cast<microseconds>(left), timerDigitCount_));
  });
}

void ShopOfferTypeElement::ShowValue(const ShopOfferElementData& prices) {
  // A factor of 1 promises nothing extra, so the stamp appears only above that.
  if (stampObject_) stampObject_->setActive(prices.ValueFactor() > 1);
  if (valueStampText_) valueStampText_->setText(std::to_string(prices.ValueFactor()) + "×");
}

void ShopOfferTypeElement::SwitchToClaimLayout(const std::vector<ShopOfferContentWrapper>& goods) {
  FillCells(goods, nullptr);
  if (stampObject_) stampObject_->setActive(false);
  if (timerObject_) timerObject_->setActive(false);
  if (titleText_) titleText_->setKey("Shop/Shop Purchased Title");
}

void ShopOfferBundleTypeElement::SetupInternal(const ShopOfferAccessor& offer) {
  if (titleText_) titleText_->setKey("Shop/" + offer.Definition().bundleDescription);
  if (cartImage_) cartImage_->setPicture(offer.Definition().shopCartIconAddress);
}

void ShopOfferWorldOfferTypeElement::SetupInternal(const ShopOfferAccessor&) {
  const WorldInfo& world = worlds_->GetCurrentWorldInfo();
  // All worlds share this one key; the world's name goes in as the parameter "world".
  if (titleText_) titleText_->setKey("Shop/SWO_WorldID", {}, {{"world", WorldNameKey(world)}});
  if (worldImage_) worldImage_->setPicture(world.introImageAddress);
  for (auto& sign : worldSigns_) sign->setIcon(world.iconAddress);
}

}  // namespace ladle::world::inline ui
