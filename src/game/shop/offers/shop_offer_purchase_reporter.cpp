/*
 * Remembers which offer was pressed, where and at which price, until the store answers, and then
 * reports the sale. Pressed files the order under the offer's identifier; the listener takes it
 * out by the offerID of the goods, so the two must be the same text. Orders live in memory alone,
 * so an approval that finds none, as after a restart, is not reported from here.
 */
#include "game/shop/offers/shop_offer_purchase_reporter.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "kernel/signals.hpp"
#include "services/online/attribution.hpp"

namespace ladle::world::inline systems {

using Price = ShopOfferElementData::Price;

ShopOfferPurchaseReporter::ShopOfferPurchaseReporter(StorePurchaseSystem& purchases,
                                                     const ShopOfferShopDataLoaderSystem& prices,
                                                     zeph::IAttributionManager& attribution, SignalBus& signals)
    : prices_(prices), attribution_(attribution), signals_(signals) {
  listening_ = purchases.Answered().add([this](const PersistentPendingPurchaseData& goods, const StoreAnswer& answer) {
    // Taken out whatever the verdict, so that a refused order is not reported with a later
    // approval.
    auto order = orders_.extract(goods.offerID);
    if (order && answer.verdict == StoreAnswer::Verdict::Approved) Approved(order.mapped());
  });
}

void ShopOfferPurchaseReporter::Pressed(const ShopOfferAccessor& offer, ShopOfferPlace place, Price price) {
  // A second press before the answer replaces the first. The order keeps a pointer, so the
  // accessor has to outlive it.
  orders_[offer.Identifier()] = {&offer, place, price};
  prices_.Report(offer, ShopOfferAnalyticsProgressionState::PurchaseClicked, place, price);
}

void ShopOfferPurchaseReporter::Approved(const Order& order) const {
  const auto& [offer, place, price] = order;
  // Read at the approval and not at the press, so these are the store's prices of that moment.
  const ShopOfferElementData prices = prices_.GetShopOfferElementData(*offer);
  prices_.Report(*offer, ShopOfferAnalyticsProgressionState::Purchase, place, price);
  signals_.fire(ShopPurchaseEvent{offer->Identifier(), price == Price::Discounted, prices.Of(price),
                                  prices.priceCurrencyIso,
                                  place == ShopOfferPlace::Shop ? ShopItemType::Bundle : ShopItemType::Offer});
  attribution_.SendAttributionRevenueEvent(prices.Of(price), prices.priceCurrencyIso, "");
}

void ShopOfferPurchaseReporter::ClaimedAtOnce(const ShopOfferAccessor& offer) const {
  const std::string& product = offer.Definition().undiscountedProductIdentifier;
  const ShopOfferElementData prices = prices_.GetShopOfferElementData(offer);
  signals_.fire(ShopPurchaseHappenedEvent{"ProductID: " + product + ". IsDiscounted: False",
                                          prices.Cost(Price::Undiscounted), -1});
  signals_.fire(
      ShopPurchaseEvent{product, false, prices.undiscountedPrice, prices.priceCurrencyIso, ShopItemType::Single});
}

}  // namespace ladle::world::inline systems
