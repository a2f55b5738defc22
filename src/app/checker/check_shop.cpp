// Every pack can be shown, bought and granted.
#include <map>

#include "app/checker/rules.hpp"
#include "game/data/universe_data.hpp"
#include "game/shop/shop_items.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

// Goes through the packs first and the layouts second, because a layout is chosen by how many
// packs a currency has, and that is known only after the last pack.
const Rule shop([](Rules& rules) {
  const std::string address = "data/Universe/un.json";
  UniverseData universe;
  PriceList prices;
  if (!rules.read(universe, address) || !rules.read(prices, "store.json")) return;
  auto& text = rules.text(address);

  std::map<std::string, int> packs;  // of each currency
  for (std::size_t i = 0; auto& pack : universe.hcShopData) {
    const JsonNode& where = text["hcShopData"].items()[i++];
    // Only the product that the pack's discounted flag selects needs a price.
    const std::string& cost = pack.discounted ? pack.costProductId : pack.unDiscountedCostProductId;
    rules.need(prices.find(cost), where, "store.json has no price for " + cost);
    rules.file(pack.prefabAddress, where);
    // The pack itself does not tell its currency; that comes from the value found under its reward
    // product. A pack without one is reported and not counted.
    auto* product = Find(universe.identifiedCurrencyValues, pack.rewardProductId);
    rules.need(product, where, "identifiedCurrencyValues has no " + pack.rewardProductId);
    if (product) ++packs[product->value.Identifier()];
  }

  const JsonNode& looks = partOf(text, "shopVisualData");
  rules.prefab(universe.shopVisualData.shopFreeSCItemHolderPrefabAddress, looks);
  for (auto& [currency, count] : packs) {
    // Three packs of one currency ask for a layout with a count of 3. An empty address means that
    // there is none, so there is no prefab to look for.
    const std::string layout = world::ItemHolderAddress(universe.shopVisualData, count, currency);
    rules.need(!layout.empty(), looks, "no layout has room for the packs of " + currency);
    if (!layout.empty()) rules.prefab(layout, looks);
  }
});

}  // namespace
}  // namespace ladle
