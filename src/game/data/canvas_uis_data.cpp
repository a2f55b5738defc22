/*
 * Describes the record of screen names field by field, so that generic code can read it from the
 * content, and picks from it the screens to load at the start. A field stands as a member in the
 * header, by name in the macro below and, if its screen is static, in the returned list as well,
 * so a new screen needs an entry in each place that applies. The list is built afresh from the
 * members at each call, and nothing is kept between calls.
 */
#include "game/data/canvas_uis_data.hpp"

namespace ladle::inline data {

// A screen has a record of its own with this one field, so in the content it is an object and not
// a bare text.
FIELDS(CanvasUIData, identifier)
FIELDS(CanvasUIsData, menuUIData, productLineUIData, accountUIData, inGameUIData, truckUIData, offlineEarningUIData,
       levelUpRewardUIData, unlockUIData, offerUIData, successfulRecipeUnlockedUIData, successfulProductUnlockedUIData,
       leaderboardUIData, shopUIData, shopPurchasedItemsUIData, missionsUIData, worldsUIData, userReviewUIData,
       worldIntroUIData, worldInfoUIData, shopOfferUIData, restaurantMouseUIData, purchasedRevenuePopupUIData,
       productToRecipeUIData, dailyRewardUIData, deliveryOfferUIData, revenueOfferUIData, decorationFooterUIData,
       customerSatisfactionUIData, newWorldUIData, managerUIData, managerClaimPopupUIData, offlineIncomeUIData,
       stockOfferUIData, vipOfferUIData, congratzNewWorldPopupUIData, feedbackPopupUIData, areYouSureUIData,
       eventWorldPopupUIData, eventPassCanvasUIData, eventPassPurchasePopupCanvasUIData, inspectorUIData,
       decorationRewardPopupUIData, customerRushEventUIData, infoManagerUIData, infoProgressUIData,
       infoDecorationRewardUIData, infoCustomerSatisfactionUIData)

std::vector<CanvasUIData> CanvasUIsData::StaticCanvasUIDatas() const {
  // This is not the order of the fields: revenueOfferUIData comes before deliveryOfferUIData here,
  // and customerRushEventUIData is last. Left out are offlineEarningUIData, eventPassCanvasUIData
  // and eventPassPurchasePopupCanvasUIData. The entries are copies, and one whose identifier is
  // empty is returned like the others.
  return {menuUIData,
          productLineUIData,
          accountUIData,
          inGameUIData,
          truckUIData,
          levelUpRewardUIData,
          unlockUIData,
          offerUIData,
          successfulRecipeUnlockedUIData,
          successfulProductUnlockedUIData,
          leaderboardUIData,
          shopUIData,
          shopPurchasedItemsUIData,
          missionsUIData,
          worldsUIData,
          userReviewUIData,
          worldIntroUIData,
          worldInfoUIData,
          shopOfferUIData,
          restaurantMouseUIData,
          purchasedRevenuePopupUIData,
          productToRecipeUIData,
          dailyRewardUIData,
          revenueOfferUIData,
          deliveryOfferUIData,
          decorationFooterUIData,
          customerSatisfactionUIData,
          newWorldUIData,
          managerUIData,
          managerClaimPopupUIData,
          offlineIncomeUIData,
          stockOfferUIData,
          congratzNewWorldPopupUIData,
          feedbackPopupUIData,
          areYouSureUIData,
          vipOfferUIData,
          eventWorldPopupUIData,
          inspectorUIData,
          decorationRewardPopupUIData,
          infoManagerUIData,
          infoProgressUIData,
          infoDecorationRewardUIData,
          infoCustomerSatisfactionUIData,
          customerRushEventUIData};
}

}  // namespace ladle::inline data
