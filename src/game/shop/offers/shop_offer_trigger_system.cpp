/*
 * Follows the signals named by each enabled offer that may still be offered, and passes them on to
 * the manager as TriggerOffer.
 */
#include "game/shop/offers/shop_offer_trigger_system.hpp"

#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"

namespace ladle::world {

static bool MayComeAgain(const ShopOfferAccessor& offer) {
  const SingleShopOfferData& data = offer.Definition();
  switch (offer.OfferState()) {
    case ShopOfferState::NotOffered:
      return true;
    case ShopOfferState::Offered:
      // How the running offer will end is not known yet, so either flag is enough to go on
      // following it.
      return data.reofferWhenOver || data.reofferWhenRejected;
    case ShopOfferState::TimedOut:
      return data.reofferWhenRejected;
    default:
      return data.reofferWhenOver;
  }
}

void ShopOfferTriggerSystem::Initialize() {
  for (const ShopOfferAccessor* offer : offers_.GetAllEnabledOfferAccessors()) {
    if (!MayComeAgain(*offer)) continue;
    // The callback keeps the accessor's pointer, which has to stay valid until Dispose drops the
    // subscriptions.
    for (const ShopOfferTrigger& trigger : offer->Definition().offerTriggers)
      following_ += trigger.Follow(signals_, [this, offer](auto&) { manager_.TriggerOffer(offer->Identifier()); });
  }
}

}  // namespace ladle::world
