/*
 * Holds the fixed words for event names and parameter keys, and the function that joins three of
 * them into a name. A name takes one word each from EventCategory, EventSubCategory and EventName,
 * in that order. Parameters take their keys from ParameterKey, and the manager compares against
 * some of these to decide what to rewrite. The text in quotes is what gets sent, so a constant may
 * be renamed freely, but its text may not.
 */
#pragma once
#include <string>
#include <string_view>

// The words of which events are made. Reports that were collected earlier rely on their spelling.
namespace ladle::zeph::inline analytics {

/// "Progression_Level_Up"
inline std::string JoinEventName(std::string_view category, std::string_view subCategory, std::string_view name) {
  // An empty part still leaves its underscore: "Ad", "" and "Reward" give "Ad__Reward". The length
  // isn't limited here, but the manager's full form cuts names at 39 units.
  // "Progression_StaticBoost_ProductToRecipe" has exactly 39 and stays whole, while
  // "Progression_OfflineEarning_SettingsFeedback" has 43 and arrives as
  // "Progression_OfflineEarning_SettingsFeed". A new word that is long can therefore make two
  // names end up the same.
  return std::string(category).append("_").append(subCategory).append("_").append(name);
}

/// The first part of a name.
namespace EventCategory {
// First also exists in EventName with the same text; the namespace tells which place in the name
// is meant.
constexpr char Progression[] = "Progression", First[] = "First", Ad[] = "Ad", Player[] = "Player", Visual[] = "Visual";
}  // namespace EventCategory

/// The second.
namespace EventSubCategory {
// ABTest is sent as "ABtest", with a small t, and has to stay so for the sake of the reports
// already collected. Open, Purchase, Shop, Offer, Mission and DailyLogin are found in EventName as
// well, so code that opens both namespaces with using must qualify them.
constexpr char Inspector[] = "Inspector", Mouse[] = "Mouse", Offer[] = "Offer", Unlock[] = "Unlock",
               Upgrade[] = "Upgrade", Tutorial[] = "Tutorial", Boost[] = "Boost", StaticBoost[] = "StaticBoost",
               Initial[] = "Initial", Timer[] = "Timer", Realize[] = "Realize", Level[] = "Level", Deck[] = "Deck",
               OfflineEarning[] = "OfflineEarning", Mission[] = "Mission", Attempt[] = "Attempt", Failed[] = "Failed",
               Success[] = "Success", Impression[] = "Impression", Watched[] = "Watched", World[] = "World",
               Connectivity[] = "Connectivity", ABTest[] = "ABtest", Open[] = "Open", ClickUI[] = "ClickUI",
               Scroll[] = "Scroll", Closed[] = "Closed", Login[] = "Login", Session[] = "Session", Shop[] = "Shop",
               Purchase[] = "Purchase", Sent[] = "Sent", Manager[] = "Manager", DailyLogin[] = "DailyLogin",
               Liveops[] = "Liveops", Language[] = "Language", OpenTime[] = "OpenTime", Decoration[] = "Decoration",
               Asset[] = "Asset", Follow[] = "Follow", User[] = "User";
}  // namespace EventSubCategory

/// The third.
namespace EventName {
// Some constants differ from their text, so search reports for the text and not for the constant.
// OfflineTruck is sent as "OfflineEarning", BoostJukebox as "BoostJukeBox" although Jukebox itself
// is "Jukebox", WorldClickable as "WorldClickables", RewardPop as "RewardPopUp" and Max as
// "MaxButton".
constexpr char SessionInfo[] = "SessionInfo", Reward[] = "Reward", DecorMode[] = "DecorMode",
               DecorFooter[] = "DecorFooter", Recipe[] = "Recipe", ProductLine[] = "ProductLine", First[] = "First",
               Rest[] = "Rest", Product[] = "Product", ProductToRecipe[] = "ProductToRecipe",
               ProductButton[] = "ProductButton", Waiter[] = "Waiter", Cook[] = "Cook", Close[] = "Close",
               Cutter[] = "Cutter", VIPTable[] = "VIPTable", Usage[] = "Usage", Table[] = "Table", Truck[] = "Truck",
               VIP[] = "VIP", Jukebox[] = "Jukebox", Delivery[] = "Delivery", DailyLogin[] = "DailyLogin",
               Gourmet[] = "Gourmet", Stock[] = "Stock", ProductSale[] = "ProductSale", Revenue[] = "Revenue",
               Activated[] = "Activated", Claimed[] = "Claimed", OfflineManager[] = "OfflineManager",
               EventTimer[] = "EventTimer", Up[] = "Up", Switch[] = "Switch", Info[] = "Info", Open[] = "Open",
               Change[] = "Change", Purchase[] = "Purchase", Menu[] = "Menu", MenuRecipeCard[] = "MenuRecipeCard",
               MenuDeckCard[] = "MenuDeckCard", Shop[] = "Shop", OfflineTruck[] = "OfflineEarning",
               Settings[] = "Settings", BoostCook[] = "BoostCook", BoostCutter[] = "BoostCutter",
               BoostVIP[] = "BoostVIP", BoostJukebox[] = "BoostJukeBox", BoostDelivery[] = "BoostDelivery",
               BoostGourmet[] = "BoostGourmet", BoostStock[] = "BoostStock", BoostProductSale[] = "BoostProductSale",
               BoostRevenue[] = "BoostRevenue", WorldClickable[] = "WorldClickables", ShopPurchase[] = "ShopPurchase",
               Mission[] = "Mission", RewardPop[] = "RewardPopUp", RewardCollected[] = "RewardCollected",
               LevelUI[] = "LevelUI", IntroUI[] = "IntroUI", WorldsUI[] = "WorldsUI", SettingsAudio[] = "SettingsAudio",
               Satisfaction[] = "Satisfaction", WorldGo[] = "WorldGo", SettingsFeedback[] = "SettingsFeedback",
               SettingsFbLogin[] = "SettingsFbLogin", SettingsSFX[] = "SettingsSFX", Max[] = "MaxButton",
               Resume[] = "Resume", Pause[] = "Pause", Review[] = "Review", DebugCanvas[] = "DebugCanvas",
               Download[] = "Download", ShopOffer[] = "ShopOffer", Offer[] = "Offer", Catch[] = "Catch",
               Click[] = "Click", EventWorld[] = "EventWorld", FreeClaim[] = "FreeClaim", Delete[] = "Delete";
}  // namespace EventName

/// What parameters are called.
namespace ParameterKey {
// The manager fills in WorldID, SC and HC itself when an event asks for them. It changes the
// values of ProgressionID, Content, Cost and Amount on the way through its full form. It compares
// whole keys, so RewardAmount, GetAmount and PayAmount pass as they were given, and a caller who
// wants the plain exponent there must write it. Two keys with the same text would be treated
// alike.
constexpr char WorldID[] = "world_id", Multiplier[] = "multiplier", SC[] = "player_SC", HC[] = "player_HC",
               ProgressionID[] = "prog_id", Cost[] = "cost", UpgradeLevel[] = "upgrade_lvl",
               ScreenSequenceID[] = "screen_sequence_id", BoostCount[] = "boost_count", State[] = "state",
               Index[] = "index", ShopProductType[] = "shop_product_type", PriceType[] = "price_type",
               Result[] = "result", Content[] = "content", Threshold[] = "threshold", LoginType[] = "login_type",
               TotalTime[] = "total_time", Time[] = "time", Name[] = "name", RemainingTime[] = "remaining_time",
               Value[] = "value", GroupID[] = "group_id", PrestigePoint[] = "prestige_point", Amount[] = "amount",
               RewardAmount[] = "reward_amount", GetAmount[] = "get_amount", PayAmount[] = "pay_amount",
               AdUnitId[] = "ad_unit_id", NetworkName[] = "network_name", OpenType[] = "open_type",
               Direction[] = "direction", Duration[] = "duration", ClosedType[] = "closed_type", Summary[] = "summary",
               CollectionType[] = "collection_type", ScreenOpenTimeInterval[] = "screen_open_time_interval",
               Identifier[] = "identifier", RemoteUserId[] = "remote_user_id", PurchaseType[] = "purchase_type";
}  // namespace ParameterKey

}  // namespace ladle::zeph::inline analytics
