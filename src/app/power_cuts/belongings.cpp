#include "app/power_cuts/belongings.hpp"

#include <algorithm>
#include <cstring>
#include <span>

#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "engine/device/preferences.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/online/player_id.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

constexpr const char* gems = "HC";

long gemsIn(const CurrencyValue& value) {
  return value.Identifier() == gems ? long(value.Amount().ToInt()) : 0;
}

class List {
 public:
  template <class... Parts>
  void add(const Parts&... parts) {
    ((text_ += toText(parts) + " "), ...);
    text_.back() = '\n';
  }
  std::string take() { return std::move(text_); }

 private:
  static std::string toText(const std::string& text) { return text; }
  template <class T>
  static std::string toText(const T& value) {
    return ladle::toText(value);
  }
  std::string text_;
};

std::string everywhere(const PersistentUniverseStateData& state, long gemsNow) {
  List list;
  list.add(std::string("gems"), gemsNow);
  for (auto& world : state.unlockedWorlds) list.add(std::string("world"), world);
  for (auto& spot : state.persistentDecorationSpotUnlockData) list.add(std::string("spot"), spot);
  for (auto& skin : state.persistentDecorationUnlockData) list.add(std::string("skin"), skin);
  for (auto& event : state.persistentEventWorldData)
    list.add(std::string("event"), event.worldIdentifier, int(event.passIsPurchased));
  return list.take();
}

std::string here(const PersistentStateData& state) {
  // What he waits for unlocks by itself.
  auto isPaid = [&](auto& item, world::UnlockType type) {
    const std::string timer = world::UnlockableEventKeyGenerator::Generate(type, item.identifier);
    return item.isUnlocked || Find(state.persistentUnlockTimeData, timer);
  };
  List list;
  list.add(std::string("level"), state.level, state.starLevel);
  for (auto& line : state.persistentProductLineData)
    if (line.isUnlocked) list.add(std::string("line"), line.identifier);
  for (auto& product : state.persistentProductData)
    if (isPaid(product, world::UnlockType::Product)) list.add(product.identifier, product.currentLevelState);
  for (auto& recipe : state.persistentRecipeData)
    if (isPaid(recipe, world::UnlockType::Recipe)) list.add(recipe.identifier, recipe.currentLevelState);
  const auto& tables = state.persistentTablesData.isUnlocked;
  list.add(std::string("people"), int(std::ranges::count(tables, true)), state.persistentCooksData.ownedAmount,
           state.persistentWaitersData.ownedAmount);
  list.add(std::string("missions"), state.persistentMissionData.activeGroup,
           int(state.persistentMissionData.completedMissions.Count()));
  return list.take();
}

}  // namespace

long gemsIn(Container& world, const PersistentPendingPurchaseData& purchase) {
  long sum = 0;
  for (auto& [content, hours] :
       world.get<world::ShopMappingAccessor>().ContentsOf(purchase.identifier, purchase.isOffer))
    if (content.contentType == ShopContentType::CurrencyOffer)
      sum += gemsIn(content.currencyContent.GetCurrencyValue());
  return sum;
}

long gemsIn(Container& world, const PersistentUniverseStateData& state) {
  long sum = 0;
  for (auto& balance : state.persistentCurrencyData) sum += gemsIn(balance.currencyValue);
  for (auto& reward : state.pendingRewards)
    for (auto& value : reward.currencyReward) sum += gemsIn(value);
  for (auto& purchase : state.pendingPurchasedItemsData) sum += gemsIn(world, purchase);
  return sum;
}

void Payments::note(int receipt, const std::string& player, long gems) {
  Payment& payment = all[receipt % room];
  std::strncpy(payment.player, player.c_str(), sizeof payment.player - 1);
  payment.gems = gems;
  count = std::max(count, receipt);
}

long Payments::gemsOf(const std::string& player) const {
  long sum = 0;
  for (const Payment& payment : std::span(all).first(std::min(count + 1, room)))
    if (payment.player == player) sum += payment.gems;
  return sum;
}

Belongings belongingsOf(Driver& driver, Payments& payments) {
  universe::WorldManager* manager = driver.host().activeWorld();
  if (!manager || !manager->LoadingComplete()) return {};
  const std::string& player = manager->UserIdentifier();
  if (player != driver.host().container().get<zeph::IZephIDManager>().ZephID()) return {};
  Container& world = manager->World();
  const auto& data = manager->Data();
  const PersistentUniverseStateData& state = *data.UniverseStateData;

  Container& project = driver.host().container();
  auto note = [&](const std::string& transaction, const PersistentPendingPurchaseData& goods) {
    const auto number = fromText<int>(transaction.substr(transaction.rfind('-') + 1));
    payments.note(number.value_or(0), player, gemsIn(world, goods));
  };
  if (const AuthService::User* user = project.get<AuthService>().currentUser())
    for (const FormerPlayer& before : FormerPlayers::Of(project.get<Preferences>(), user->userId))
      for (auto& goods : before.purchases)
        if (HasReceived(state, goods.lastTransactionID)) note(goods.lastTransactionID, goods);

  long sum = gemsIn(world, state);
  for (const StoreReceipt& receipt : project.get<LocalStore>().unfinished()) {
    if (!world.get<world::StorePurchaseSystem>().IsHis(receipt.note)) continue;
    PersistentPendingPurchaseData goods;
    std::ignore = fromJson(goods, receipt.note);
    note(receipt.transactionId, goods);
    if (!HasReceived(state, receipt.transactionId)) sum += gemsIn(world, goods);
  }

  Belongings belongings{
      player, manager->WorldIdentifier(), everywhere(state, sum - payments.gemsOf(player)), here(*data.StateData), {}};
  for (const std::string& name : world.get<IDataLoaderManager>().GetAllWorldIdentifiers()) {
    auto* other = world.get<universe::UniverseManager>().Find({name, player});
    if (other && other != manager && other->LoadingComplete())
      belongings.inOthers[name] = here(*other->Data().StateData);
  }
  return belongings;
}

}  // namespace ladle
