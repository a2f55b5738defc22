#pragma once
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::inline data {

struct CanvasUIData {
  std::string identifier;
  DESCRIBED(CanvasUIData);
};

/// What the game's screens are called.
struct CanvasUIsData {
  CanvasUIData menuUIData, productLineUIData, accountUIData, inGameUIData, truckUIData, offlineEarningUIData,
      levelUpRewardUIData, unlockUIData, offerUIData, successfulRecipeUnlockedUIData, successfulProductUnlockedUIData,
      leaderboardUIData, shopUIData, shopPurchasedItemsUIData, missionsUIData, worldsUIData, userReviewUIData,
      worldIntroUIData, worldInfoUIData, shopOfferUIData, restaurantMouseUIData, purchasedRevenuePopupUIData,
      productToRecipeUIData, dailyRewardUIData, deliveryOfferUIData, revenueOfferUIData, decorationFooterUIData,
      customerSatisfactionUIData, newWorldUIData, managerUIData, managerClaimPopupUIData, offlineIncomeUIData,
      stockOfferUIData, vipOfferUIData, congratzNewWorldPopupUIData, feedbackPopupUIData, areYouSureUIData,
      eventWorldPopupUIData, eventPassCanvasUIData, eventPassPurchasePopupCanvasUIData, inspectorUIData,
      decorationRewardPopupUIData, customerRushEventUIData, infoManagerUIData, infoProgressUIData,
      infoDecorationRewardUIData, infoCustomerSatisfactionUIData;

  /// Those that are there from the start, in the order in which they are loaded. Whoever uses another loads it himself.
  std::vector<CanvasUIData> StaticCanvasUIDatas() const;
  DESCRIBED(CanvasUIsData);
};

}  // namespace ladle::inline data
