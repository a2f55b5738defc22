/*
 * Turns a product's identifier into goods for the player: it looks up the contents, checks them
 * all, grants them one by one, runs the caller's callback and then saves. Nothing is changed
 * before the checks have passed, so both early returns leave the game as it was. The only wait is
 * for the local save at the end, so no other work comes between check and grant. From the first
 * grant on, failures are logged and passed over.
 */
#include "game/shop/purchase_realizer_system.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

PurchaseRealizerSystem::PurchaseRealizerSystem(ICurrencyController& currencies, const EconomyContextAccessor& economy,
                                               const ShopMappingAccessor& mapping, RestaurantManagerSystem& manager,
                                               RevenueBoostAccessor& revenueBoost, universe::IWorldManager& world,
                                               zeph::IZephLogger& logger)
    : currencies_(currencies),
      economy_(economy),
      mapping_(mapping),
      manager_(manager),
      revenueBoost_(revenueBoost),
      world_(world),
      logger_(logger) {}

Task<Realization> PurchaseRealizerSystem::RealizePurchase(std::string productId, ProductKind kind,
                                                          std::function<void()> onGranted) {
  logger_.I("Realizing Purchase. Product ID: " + productId);
  const auto contents = mapping_.ContentsOf(productId, kind == ProductKind::MultiContent);
  if (contents.empty()) {
    logger_.I("Realizing Purchase. Product Exists: false");
    co_return Realization::NothingGranted;
  }
  // Checked for the whole product before anything is granted, because a grant is not taken back.
  // If one of three contents names an unknown currency, the other two are withheld as well.
  if (!std::ranges::all_of(contents, [this](auto& content) { return CanBeGranted(content); })) {
    logger_.E("The product {0} holds a currency that this world does not have", {productId});
    co_return Realization::NothingGranted;
  }

  std::string granted;
  // A content that throws adds nothing to the log text, and the others still follow. The answer
  // does not become NothingGranted then, since that would invite another try at goods that are
  // partly handed out.
  for (auto& content : contents) Attempt([&] { granted += "ProductValue: " + Grant(content); });
  logger_.I("Realized Purchase. " + granted);
  // The callback may be empty; calling an empty std::function would throw.
  if (onGranted) Attempt(onGranted);

  // Both saves are started before the wait, and after the callback, so that they include its
  // changes. Only the local one decides the answer: if it reports false, the goods are in the game
  // but the result is Granted. The server's is not waited for.
  Task<bool> saving = world_.DataSaver().SaveDataToLocal({.overrideCurrentSave = true});
  world_.DataSaver().QueueSaveDataToServer().forget();
  const bool isSaved = co_await std::move(saving);
  co_return isSaved ? Realization::GrantedAndSaved : Realization::Granted;
}

// Only a currency can be refused, as it may be missing from this world's economy; boosts and
// managers pass.
bool PurchaseRealizerSystem::CanBeGranted(const ShopOfferContentWrapper& content) const {
  const OfferContentData& data = content.OfferContentData;
  return data.contentType != ShopContentType::CurrencyOffer ||
         economy_.IsCurrencyIdentifierValid(data.currencyContent.identifier);
}

std::string PurchaseRealizerSystem::Grant(const ShopOfferContentWrapper& content) {
  const OfferContentData& data = content.OfferContentData;
  const ManagerOfferData& manager = data.managerOfferContent;
  switch (data.contentType) {
    case ShopContentType::CurrencyOffer:
      // Abs makes this a gain whatever the sign in the data: -50 and 50 both add 50. The log text
      // shows the value with its own sign.
      currencies_.ChangeCurrency(data.currencyContent.GetCurrencyValue().Abs());
      return data.currencyContent.GetCurrencyValue().ToString() + " ";
    case ShopContentType::RevenueBoostOffer:
      // The boost's length comes from the wrapper, not from the content data that the other two
      // cases use.
      revenueBoost_.AddDurationToRevenueWithDuration(content.ActiveDuration);
      return "doubleRev " + toText(content.ActiveDuration);
    case ShopContentType::ManagerOffer:
      manager_.IncreaseManagerDuration(manager.totalExistTime, manager.offlineEarningMaxTimeInHours);
      return "manager " + toText(manager.totalExistTime) + " " + toText(manager.offlineEarningMaxTimeInHours);
  }
  // Reached only by a content type without a case above, for which nothing is granted.
  return "";
}

/// Once the first thing is granted there is no way back, so a step that fails must not keep the others from the player.
void PurchaseRealizerSystem::Attempt(const std::function<void()>& step) {
  try {
    step();
  } catch (const std::exception&) {
    logger_.E("Exception at PurchaseRealizerSystem.RealizePurchase: " + console::describe(std::current_exception()));
  }
}

}  // namespace ladle::world
