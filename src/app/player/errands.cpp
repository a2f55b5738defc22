#include "app/player/errands.hpp"

#include <algorithm>

#include "app/player/player.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "kernel/text.hpp"

namespace ladle::player {

using namespace world;

namespace {

void tapInMenu(Player& player, const RecipeAccessor& recipe, const std::string& button) {
  player.open("Menu", "Footer/Buttons/Menu");
  if (Object* max = player.shown("Menu/Panel/Body/Max"); max && max->getBelow<Toggle>()->isOn()) player.tap(*max);
  auto& all = player.get<RecipeContextAccessor>().GetAllRecipeIdentifiers();
  const auto row = std::ranges::find(all, recipe.Identifier()) - all.begin();
  player.tapInList("Menu/Panel/Body/List", int(row), "Front/" + button);
}

void tapInPantry(Player& player, const ProductAccessor& product, const std::string& button) {
  player.open("ProductLine", "Footer/Buttons/Pantry");
  auto& lines = player.get<ProductLineContextAccessor>();
  ProductLineAccessor& line = lines.Get(product.BelongingProductLine());
  auto isShown = [&] {
    const Object* title = player.shown("ProductLine/Panel/Plate/Title");
    return title && title->get<Label>()->key() == "World/" + line.DisplayName();
  };
  for (std::size_t turns = 0; !isShown(); ++turns) {
    if (turns == lines.GetAllProductLineIdentifiers().size())
      throw Mishap("expected the arrows to lead to " + line.Identifier());
    player.tap("ProductLine/Panel/Arrows/Next");
  }
  player.tapInList("ProductLine/Panel/Body/List", line.GetIndexOfProduct(product.Identifier()), button);
}

template <class Item>
void upgradeWith(Player& player, const Item& item, auto tap) {
  const int level = item.CurrentLevelState();
  const CurrencyValue price = item.GetCurrentUpgradePrice();
  const std::string what = item.Identifier() + " to level " + toText(level + 1);
  tap();
  player.expect(what, [&] { return item.CurrentLevelState() > level; });
  player.noteBought(what, price);
}

/// Taps what buys it, and if need be what the dialog asks for the rest.
void pay(Player& player, const CurrencyValue& price, auto tap) {
  const bool isShort = !player.get<EconomyContextAccessor>().CanAfford(price);
  tap();
  if (isShort) player.tap(*player.uppermost()->getBelow<HCSpendUI>()->object().find("Dialog/Pay"));
}

template <class Item>
void unlockWith(Player& player, const Item& item, UnlockType type, auto tap) {
  pay(player, item.UnlockPrice(), tap);
  player.expect("to get " + item.Identifier(),
                [&] { return item.IsUnlocked() || isOnItsWay(player, type, item.Identifier()); });
  player.noteBought(item.Identifier(), item.UnlockPrice());
  if (item.IsUnlocked()) player.waitUntil([&, screen = player.uppermost()] { return player.uppermost() != screen; }, 2);
}

UnlockableWorldUIShowerView* plusOf(Player& player, UnlockableType kind) {
  for (auto* plus : player.all<UnlockableWorldUIShowerView>())
    if (plus->Offer() && plus->Offer()->UnlockableType == kind) return plus;
  return nullptr;
}

}  // namespace

void upgrade(Player& player, const RecipeAccessor& recipe) {
  const bool leaps = recipe.CurrentLevelState() + 1 == recipe.GetNextThresholdState();
  upgradeWith(player, recipe, [&] { tapInMenu(player, recipe, "Open/Upgrade"); });
  if (leaps) player.wait(0.5);  // its row celebrates, and takes no taps
}

void unlock(Player& player, const RecipeAccessor& recipe) {
  unlockWith(player, recipe, UnlockType::Recipe, [&] { tapInMenu(player, recipe, "Locked/Unlock"); });
}

void putOnMenu(Player& player, const RecipeAccessor& recipe, int place) {
  tapInMenu(player, recipe, "Open/Use");
  player.wait(0.6);  // the board rises
  player.tap("Menu/Panel/Deck/Board/" + toText(place));
  player.expect(recipe.Identifier() + " on the menu", [&] { return recipe.IsOnDeck(); }, 3);
  player.noteDone(recipe.Identifier() + " on the menu");
  player.wait(1);
}

void upgrade(Player& player, const ProductAccessor& product) {
  upgradeWith(player, product, [&] { tapInPantry(player, product, "Unlocked/Upgrade"); });
}

void unlock(Player& player, const ProductAccessor& product) {
  unlockWith(player, product, UnlockType::Product, [&] { tapInPantry(player, product, "Locked/Unlock"); });
}

bool isOffered(Player& player, UnlockableType kind) {
  return plusOf(player, kind);
}

void buyAtPlus(Player& player, UnlockableType kind, const std::string& what) {
  player.clearTheView();
  player.expect("a plus for " + what, [&] { return isOffered(player, kind); });
  const Ref plus(plusOf(player, kind));
  const UnlockPopupCanvasData offer = *plus->Offer();
  player.tapInTheWorld(plus->object());
  pay(player, offer.UnlockableCost, [&] { player.tap("Unlock/Panel/Body/Unlock"); });
  player.expect("to get " + what, [&] {
    const UnlockPopupCanvasData* next = plus ? plus->Offer() : nullptr;
    return !next || next->UnlockableIndex != offer.UnlockableIndex ||
           next->UnlockableIdentifier != offer.UnlockableIdentifier;
  });
  player.noteBought(what, offer.UnlockableCost);
}

bool openShop(Player& player) {
  const std::string door = "Footer/Buttons/Shop";
  if (!player.isUppermost("Shop") && !player.canTap("InGame/" + door)) return false;
  player.open("Shop", door);
  return true;
}

bool isOnItsWay(Player& player, UnlockType type, const std::string& identifier) {
  const std::string key = UnlockableEventKeyGenerator::Generate(type, identifier);
  return player.get<IUnlockTimerController>().HasIdentifier(key) ||
         player.get<UnlockReadyAccessor>().HasIdentifier(key);
}

}  // namespace ladle::player
