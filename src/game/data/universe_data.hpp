/*
 * Declares the records for content that does not belong to a single world: the worlds and their
 * map, the shop, advertisements, daily rewards and events. UniverseData holds the others by value,
 * directly or in lists. Records refer to worlds, products and offers by text, and nothing here
 * checks that the other side exists. Those with an Identifier() method or an identifier field can
 * be looked up with Find() and Require(), which take the first match, so a later duplicate is not
 * found.
 */
#pragma once
#include <stdexcept>

#include "foundation/collections/serializable_dictionary.hpp"
#include "game/data/values/reward.hpp"
#include "game/data/visual_data.hpp"

/// What all worlds share, as content from the universe's "un.json".
namespace ladle::inline data {

/// A text names no member of its enumeration.
class InvalidStringToEnumCastException : public std::invalid_argument {
 public:
  // Needs the description of an enum: its type pointer is dereferenced for the name and its list
  // of member names goes into the message.
  InvalidStringToEnumCastException(const std::string& stringToCast, const Description& enumeration);
};

// Worlds

struct WorldInfo {
  std::string identifier, prettyName, iconAddress, introImageAddress;
  // A copy of this reward shares its amounts, so adding to a currency that it already has changes
  // the content here too. Build a separate reward if the sum must not last.
  Reward worldOpenReward;
  DESCRIBED(WorldInfo);
};

/// A piece of the world map.
struct SagaMapChunkData : IVisualData {
  // The piece has two identifiers: the inherited one, by which Find() knows it, and that of a
  // world.
  std::string backgroundAddress, iconAddress, distanceFieldAddress, worldIdentifier;
  int height = 0;
  DESCRIBED(SagaMapChunkData);
};

// Shop

struct IdentifiedCurrencyValue {
  std::string productId;
  CurrencyValue value;

  // Makes the product the key of the record, so Find() on the list takes a product identifier and
  // yields the amount behind it.
  const std::string& Identifier() const { return productId; }
  DESCRIBED(IdentifiedCurrencyValue);
};

struct ShopItemData {
  std::string costProductId, rewardProductId;
  bool discounted = false;
  std::string prefabAddress, unDiscountedCostProductId, title;
  DESCRIBED(ShopItemData);
};

/// Which offer a trigger shows.
struct ShopOfferData {
  // Neither of the two is called identifier and there is no Identifier(), so Find() does not
  // accept this record; a search has to name the field it compares.
  std::string triggerIdentifier, offerIdentifier;
  DESCRIBED(ShopOfferData);
};

struct ShopFreeItemData {
  std::string currencyId;
  // Each entry carries its own currency, independent of currencyId.
  std::vector<CurrencyValue> rewardAmount;
  DESCRIBED(ShopFreeItemData);
};

struct ShopFreeItemsData {
  std::string scStackIconAddress;
  std::vector<int> offlineHours;
  std::vector<ShopFreeItemData> freeItemDatas;
  DESCRIBED(ShopFreeItemsData);
};

struct ShopItemsHolderVisualDataByItemCount {
  int itemCount = 0;
  std::string prefabAddress;
  DESCRIBED(ShopItemsHolderVisualDataByItemCount);
};

struct ShopVisualData {
  std::string doubleRevenueIconAddress, shopFreeSCItemHolderPrefabAddress;
  std::vector<ShopItemsHolderVisualDataByItemCount> shopItemsHolders;
  DESCRIBED(ShopVisualData);
};

// Advertisements, reviews, daily rewards

struct AdsData {
  float minTimeAfterRV = 0, minTimeAfterIV = 0, minTimeBeforeFirstIV = 0, maxRewardedVideoAmountForADay = 0;
  bool bannerEnabled = false;
  // Maps the text of a region to a number.
  zeph::SerializableDictionary<std::string, int> regionAdMapping;
  std::vector<std::string> androidRewardedAdUnitIds, iOSRewardedAdUnitIds, androidInterstitialAdUnitIds,
      iOSInterstitialAdUnitIds;
  DESCRIBED(AdsData);
};

struct UserReviewPromptData {
  int userReviewPromptPeriod = 0, userReviewPromptCount = 0;
  DESCRIBED(UserReviewPromptData);
};

struct DailyLoginReward {
  // The type is plain text here, without a converting method such as EventWorldThresholdRewardData
  // has.
  std::string type, decorationID, decorationSkinID, decotExplanation;
  CurrencyValue currencyValue;
  DESCRIBED(DailyLoginReward);
};

struct DailyLoginData {
  std::vector<DailyLoginReward> dailyRewards;
  std::string claimTime;  // a date whose time of day counts
  DESCRIBED(DailyLoginData);
};

// Events

/// Names the calendar of events for players whose save names none.
struct EventTimerAbData {
  std::string eventTimerData;
  DESCRIBED(EventTimerAbData);
};

// The numbers leave gaps between the members. Data name a member by its text, so Type() does not
// depend on the numbers.
enum class EventPassRewardType { Currency = 0, Decoration = 10, ProfilePicture = 20 };
ENUM(EventPassRewardType, Currency, Decoration, ProfilePicture)

struct EventWorldThresholdRewardData {
  // It alone decides what Type() answers; whether the fields for that kind of reward are filled is
  // not checked.
  std::string type;  // the name of an EventPassRewardType
  std::string decorationID, decorationSkinID;
  CurrencyValue currencyValue;
  std::string profilePictureAddress;

  /// Throws InvalidStringToEnumCastException.
  EventPassRewardType Type() const;
  DESCRIBED(EventWorldThresholdRewardData);
};

struct EventWorldThresholdData {
  int threshold = 0;
  // Each of the two has a type of its own, so one threshold can pair a currency with a decoration.
  EventWorldThresholdRewardData freeReward, passReward;
  DESCRIBED(EventWorldThresholdData);
};

struct EventWorldPassData {
  std::string worldIdentifier;
  std::vector<EventWorldThresholdData> eventWorldThresholdDatas;
  std::string eventPassProductId;

  // The world is the key here, as it is in EventWorldData, so one world identifier finds both the
  // pass and the event.
  const std::string& Identifier() const { return worldIdentifier; }
  DESCRIBED(EventWorldPassData);
};

struct EventWorldData {
  std::string worldId;
  float activeDuration = 0;
  std::string notificationItemAddress, fullscreenUIAddress;

  const std::string& Identifier() const { return worldId; }
  DESCRIBED(EventWorldData);
};

struct UniverseData {
  std::vector<std::string> currencies;           // those that the universe saves, not a world
  float onPauseSessionTimeoutTimeInMinutes = 0;  // after a longer pause the session begins anew
  std::vector<IdentifiedCurrencyValue> identifiedCurrencyValues;
  // The same record type serves scShopData below; only the list tells to which of the two shops an
  // item belongs.
  std::vector<ShopItemData> hcShopData;
  std::vector<WorldInfo> allWorldIdentifiers;  // in the order in which they are played
  std::vector<SagaMapChunkData> sagaMapChunkData;
  AdsData adsData;
  EventTimerAbData eventTimerAbData;
  UserReviewPromptData userReviewPromptData;
  std::vector<ShopItemData> scShopData;
  std::vector<ShopOfferData> shopOfferDatas;
  // One record in spite of its name: the items are in its freeItemDatas.
  ShopFreeItemsData shopFreeItemDatas;
  ShopVisualData shopVisualData;
  DailyLoginData dailyLoginData;
  std::vector<EventWorldPassData> eventWorldPassData;
  std::vector<EventWorldData> eventWorldData;
  DESCRIBED(UniverseData);
};

}  // namespace ladle::inline data
