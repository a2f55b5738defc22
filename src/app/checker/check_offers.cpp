// Every offer can come, be shown and be bought.
#include <set>

#include "app/checker/rules.hpp"
#include "game/shop/offers/data/shop_offers_data.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

// Checks one offer file by itself, except for products, which is shared by the calls for all offer
// files and so finds a product that two offers claim. An offer that cannot be read adds nothing to
// it.
void checkOffer(Rules& rules, const std::string& address, const PriceList& prices, std::set<std::string>& products) {
  SingleShopOfferData offer;
  if (!rules.read(offer, address)) return;
  const JsonNode& text = rules.text(address);
  rules.identifier(offer.identifier, text);
  rules.need(address == "offers/" + offer.identifier + ".json", text, "an offer's file bears its identifier");
  rules.need(!offer.offerContents.empty(), text, "an offer gives something");
  // An event offer may do without a duration of its own.
  rules.need(offer.isEvent || offer.offerDuration > 0, text, "an offer needs an offerDuration");
  rules.need(offer.isInstant || offer.offerActivationDuration > 0, text,
             "it is instant or has an activation's duration");
  // Exactly one of the two must hold: a universal offer that names a world fails, and so does a
  // local one that names none.
  rules.need(offer.isUniversal == offer.shopOfferWorldId.empty(), text, "an offer is universal or names its world");
  // Only the undiscounted product must be unique; two offers may share a discounted one.
  rules.need(products.insert(offer.undiscountedProductIdentifier).second, text, "another offer has this product");
  for (const std::string& product : {offer.undiscountedProductIdentifier, offer.discountedProductIdentifier})
    rules.need(prices.find(product), text, "store.json has no price for " + product);

  rules.prefab(offer.popupPrefabAddress, text);
  rules.prefab(offer.buttonPrefabAddress, text);
  if (offer.showInShop) rules.prefab(offer.shopItemPrefabAddress, text);
  // The cart icon is optional, so its file is looked for only when an address is given.
  if (!offer.shopCartIconAddress.empty()) rules.file(offer.shopCartIconAddress, text);
  rules.textKey("Shop/" + offer.bundleDescription, text);
}

const Rule offers([](Rules& rules) {
  const std::string listAddress = std::string("offers/") + ShopOffersData::Address + ".json";
  ShopOffersData list;
  PriceList prices;
  if (!rules.read(list, listAddress) || !rules.read(prices, "store.json")) return;
  // Shows only that each enabled offer has a file. Its content is checked below, where every offer
  // file is read, enabled or not.
  for (auto& place : list.enabledShopOffers)
    rules.file("offers/" + place.shopOfferAddress + ".json", rules.text(listAddress));

  std::set<std::string> products;
  // The list lies in the same folder as the offers and would fail as one of them.
  for (auto& address : rules.content().list("offers/"))
    if (address != listAddress) checkOffer(rules, address, prices, products);
});

}  // namespace
}  // namespace ladle
