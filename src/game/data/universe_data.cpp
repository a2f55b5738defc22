/*
 * Connects the universe's records with the kernel's type descriptions and turns the text of an
 * event reward's type into its enum value. Each field list belongs to a struct that is marked
 * DESCRIBED in the header, from the small records up to UniverseData, which holds them. Type()
 * leans on a description as well: when the text names no member, it hands the enum's description
 * to the exception, whose message lists the permitted names.
 */
#include "game/data/universe_data.hpp"

#include "kernel/class.hpp"

namespace ladle::inline data {

// A list repeats the names of the struct's data members, so a member that is added or renamed in
// the header needs the same change here. SagaMapChunkData takes FIELDS_OF because it has a base;
// its inherited identifier is listed with IVisualData and not again.
FIELDS(WorldInfo, identifier, prettyName, iconAddress, introImageAddress, worldOpenReward)
FIELDS_OF(SagaMapChunkData, IVisualData, backgroundAddress, iconAddress, distanceFieldAddress, worldIdentifier, height)
FIELDS(IdentifiedCurrencyValue, productId, value)
FIELDS(ShopItemData, costProductId, rewardProductId, discounted, prefabAddress, unDiscountedCostProductId, title)
FIELDS(ShopOfferData, triggerIdentifier, offerIdentifier)
FIELDS(ShopFreeItemData, currencyId, rewardAmount)
FIELDS(ShopFreeItemsData, scStackIconAddress, offlineHours, freeItemDatas)
FIELDS(ShopItemsHolderVisualDataByItemCount, itemCount, prefabAddress)
FIELDS(ShopVisualData, doubleRevenueIconAddress, shopFreeSCItemHolderPrefabAddress, shopItemsHolders)
FIELDS(AdsData, minTimeAfterRV, minTimeAfterIV, minTimeBeforeFirstIV, maxRewardedVideoAmountForADay, bannerEnabled,
       regionAdMapping, androidRewardedAdUnitIds, iOSRewardedAdUnitIds, androidInterstitialAdUnitIds,
       iOSInterstitialAdUnitIds)
FIELDS(UserReviewPromptData, userReviewPromptPeriod, userReviewPromptCount)
FIELDS(DailyLoginReward, type, decorationID, decorationSkinID, decotExplanation, currencyValue)
FIELDS(DailyLoginData, dailyRewards, claimTime)
FIELDS(EventTimerAbData, eventTimerData)
FIELDS(EventWorldThresholdRewardData, type, decorationID, decorationSkinID, currencyValue, profilePictureAddress)
FIELDS(EventWorldThresholdData, threshold, freeReward, passReward)
FIELDS(EventWorldPassData, worldIdentifier, eventWorldThresholdDatas, eventPassProductId)
FIELDS(EventWorldData, worldId, activeDuration, notificationItemAddress, fullscreenUIAddress)
FIELDS(UniverseData, currencies, onPauseSessionTimeoutTimeInMinutes, identifiedCurrencyValues, hcShopData,
       allWorldIdentifiers, sagaMapChunkData, adsData, eventTimerAbData, userReviewPromptData, scShopData,
       shopOfferDatas, shopFreeItemDatas, shopVisualData, dailyLoginData, eventWorldPassData, eventWorldData)

InvalidStringToEnumCastException::InvalidStringToEnumCastException(const std::string& stringToCast,
                                                                   const Description& enumeration)
    : std::invalid_argument("<b>Invalid string as enum.</b> String " + stringToCast + " can not be casted as " +
                            std::string(classOf(*enumeration.type).name) + ". It should be one of " +
                            std::string(enumeration.enumNames) + ".") {}

// Parses the text anew at each call and stores no result, so a wrong name goes unnoticed by the
// record until its type is asked for. "Decoration" gives the member whose number is 10.
EventPassRewardType EventWorldThresholdRewardData::Type() const {
  auto parsed = parseEnum<EventPassRewardType>(type);
  // The message quotes the text as the record holds it, so the wrong entry can be searched for in
  // the data.
  if (!parsed) throw InvalidStringToEnumCastException(type, describe<EventPassRewardType>());
  return *parsed;
}

}  // namespace ladle::inline data
