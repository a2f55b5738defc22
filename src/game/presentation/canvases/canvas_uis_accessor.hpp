/*
 * Gives code a named method for each screen, so that the identifiers themselves stay in the
 * world's economic data. The methods read straight from that data and keep no copy, so a screen
 * renamed there needs no change here. The canvas manager and the loader use these names as keys,
 * and the loader also walks the whole list to make the screens.
 */
#pragma once
#include <string>
#include <vector>

#include "game/data/canvas_uis_data.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// What the world calls its screens. No code spells an identifier.
class CanvasUIsAccessor final {
 public:
  using Id = const std::string&;
  // The data passed in must outlive the accessor, which keeps a reference to a part of it.
  INJECTED(CanvasUIsAccessor, (const EconomicData& economy));

  /// Those that come with the world, in the order in which they are made.
  std::vector<std::string> GetAllCanvasIds() const;
  /// The same in every world, and its address too.
  static std::string DebugUIIdentifier() { return "DebugUI"; }

  // This and the methods below return references into the data. Copy the string if it has to
  // outlive the world's data.
  Id AccountUIIdentifier() const { return data_.accountUIData.identifier; }
  Id AreYouSureUIIdentifier() const { return data_.areYouSureUIData.identifier; }
  Id CongratzNewWorldPopupUIIdentifier() const { return data_.congratzNewWorldPopupUIData.identifier; }
  Id CustomerRushEventUIIdentifier() const { return data_.customerRushEventUIData.identifier; }
  Id CustomerSatisfactionUIIdentifier() const { return data_.customerSatisfactionUIData.identifier; }
  Id DailyRewardUIIdentifier() const { return data_.dailyRewardUIData.identifier; }
  Id DecorationRewardPopupUIIdentifier() const { return data_.decorationRewardPopupUIData.identifier; }
  Id DeliveryOfferUIIdentifier() const { return data_.deliveryOfferUIData.identifier; }
  // The pass itself; the popup that sells it has its own identifier in the next method.
  Id EventPassCanvasUIIdentifier() const { return data_.eventPassCanvasUIData.identifier; }
  Id EventPassPurchasePopupCanvasUIIdentifier() const { return data_.eventPassPurchasePopupCanvasUIData.identifier; }
  Id EventWorldPopupUIIdentifier() const { return data_.eventWorldPopupUIData.identifier; }
  Id FeedbackPopupUIIdentifier() const { return data_.feedbackPopupUIData.identifier; }
  // The canvas manager leaves this screen out when it looks for open popups, as it does the debug
  // screen. If the data gave a popup the same identifier, that popup would go unnoticed there.
  Id InGameUIIdentifier() const { return data_.inGameUIData.identifier; }
  // The field lacks the "Popup" of the method's name, as do those of the next three methods. It is
  // a different entry from customerSatisfactionUIData.
  Id InfoCustomerSatisfactionPopupUIIdentifier() const { return data_.infoCustomerSatisfactionUIData.identifier; }
  Id InfoDecorationRewardPopupUIIdentifier() const { return data_.infoDecorationRewardUIData.identifier; }
  Id InfoManagerPopupUIIdentifier() const { return data_.infoManagerUIData.identifier; }
  Id InfoProgressPopupUIIdentifier() const { return data_.infoProgressUIData.identifier; }
  Id InspectorUIIdentifier() const { return data_.inspectorUIData.identifier; }
  Id LeaderboardUIIdentifier() const { return data_.leaderboardUIData.identifier; }
  Id LevelUpRewardUIIdentifier() const { return data_.levelUpRewardUIData.identifier; }
  Id ManagerClaimPopupUIIdentifier() const { return data_.managerClaimPopupUIData.identifier; }
  Id ManagerUIIdentifier() const { return data_.managerUIData.identifier; }
  Id MenuUIIdentifier() const { return data_.menuUIData.identifier; }
  Id MissionsUIIdentifier() const { return data_.missionsUIData.identifier; }
  Id NewWorldUIIdentifier() const { return data_.newWorldUIData.identifier; }
  Id OfferUIIdentifier() const { return data_.offerUIData.identifier; }
  // Not to be confused with the next one: earning and income are separate entries with separate
  // identifiers.
  Id OfflineEarningUIIdentifier() const { return data_.offlineEarningUIData.identifier; }
  Id OfflineIncomeUIIdentifier() const { return data_.offlineIncomeUIData.identifier; }
  Id ProductLineUIIdentifier() const { return data_.productLineUIData.identifier; }
  Id ProductToRecipeUIIdentifier() const { return data_.productToRecipeUIData.identifier; }
  // Returns the identifier like its neighbours, although the name ends in UIData.
  Id PurchasedRevenuePopupUIData() const { return data_.purchasedRevenuePopupUIData.identifier; }
  Id RestaurantMouseUIIdentifier() const { return data_.restaurantMouseUIData.identifier; }
  Id RevenueOfferUIIdentifier() const { return data_.revenueOfferUIData.identifier; }
  Id ShopOfferUIIdentifier() const { return data_.shopOfferUIData.identifier; }
  Id ShopPurchasedItemsUIIdentifier() const { return data_.shopPurchasedItemsUIData.identifier; }
  Id ShopUIIdentifier() const { return data_.shopUIData.identifier; }
  Id StockOfferUIIdentifier() const { return data_.stockOfferUIData.identifier; }
  Id SuccessfulProductUnlockedUIIdentifier() const { return data_.successfulProductUnlockedUIData.identifier; }
  Id SuccessfulRecipeUnlockedUIIdentifier() const { return data_.successfulRecipeUnlockedUIData.identifier; }
  Id UnlockUIIdentifier() const { return data_.unlockUIData.identifier; }
  Id UserReviewUIIdentifier() const { return data_.userReviewUIData.identifier; }
  Id VipOfferUIIdentifier() const { return data_.vipOfferUIData.identifier; }
  Id WorldInfoUIIdentifier() const { return data_.worldInfoUIData.identifier; }
  Id WorldIntroUIIdentifier() const { return data_.worldIntroUIData.identifier; }
  Id WorldsUIIdentifier() const { return data_.worldsUIData.identifier; }

 private:
  // Refers to the canvasUIsData member of the EconomicData given to the constructor.
  const CanvasUIsData& data_;
};

}  // namespace ladle::world::inline accessors
