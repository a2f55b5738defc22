/*
 * Declares how the things of one world look and read on the screen, as plain records without
 * behaviour. Most build on IVisualData, whose identifier ties them to their item, and add the
 * addresses and text keys that this kind of thing needs. VisualData gathers them: kinds with many
 * items are lists to be searched by identifier, kinds with one look are single members. Each
 * struct marked DESCRIBED has its field list in the source file, and the two must be kept in step.
 */
#pragma once
#include <string>
#include <vector>

#include "kernel/describe.hpp"

/// The looks of one world as content, from its "vi.json". Each record belongs to the economy's item of its identifier.
/// An address is that of an asset; names, titles, texts and descriptions are keys of localised texts.
namespace ladle::inline data {

// The common base gives each record the identifier field that Find() and Require() compare. It has
// no virtual functions, so records are kept by their own type; a copy into a plain IVisualData
// would lose everything but the identifier.
struct IVisualData {
  std::string identifier;
  DESCRIBED(IVisualData);
};

// Money, food and what makes it

struct CurrencyVisualData : IVisualData {
  std::string name, iconAddress;
  DESCRIBED(CurrencyVisualData);
};
struct StarRewardVisualData : IVisualData {
  std::string imageAddress;
  DESCRIBED(StarRewardVisualData);
};
/// What all product lines are built of.
struct GeneralProductlineVisualData {
  // A constant and not a method, and the struct has no identifier field either, so Find() does not
  // accept this record. VisualData holds just one, which needs no search.
  static constexpr const char* Identifier = "GeneralProductlineVD";
  // Joints and cut points have two lists each, one for the prefabs themselves and one for their
  // previews.
  std::vector<std::string> jointPrefabAddresses, cutPointPrefabAddresses, jointPreviewPrefabAddresses,
      cutPointPreviewPrefabAddresses;
  std::string stockBoxPrefabAddress;
  DESCRIBED(GeneralProductlineVisualData);
};
struct ProductLineVisualData : IVisualData {
  std::string name, description, prefabAddress, previewAddress, iconAddress;
  DESCRIBED(ProductLineVisualData);
};
struct ProductVisualData : IVisualData {
  std::string name, iconAddress, prefabAddress, stockPrefabAddress;
  // Unlike iconAddress this is a list, so a product may have several menu icons or none.
  std::vector<std::string> menuIconAddresses;
  DESCRIBED(ProductVisualData);
};
struct RecipeVisualData : IVisualData {
  // The service type is neither an address nor a text key but a plain word, which is not checked
  // here.
  std::string name, iconAddress, prefabAddress, serviceType;
  std::string grillMesh;  // what turns over in the pan; only for what is grilled
  DESCRIBED(RecipeVisualData);
};
struct RecipeCategoryVisualData : IVisualData {
  // Refers to a theme by its identifier; it is neither an address nor a text key.
  std::string recipeThemeId;
  DESCRIBED(RecipeCategoryVisualData);
};
struct OrderVisualData : IVisualData {
  std::string trayPrefabAddress, deliveryPrefabAddress;
  DESCRIBED(OrderVisualData);
};

// Screens and icons

struct UIData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(UIData);
};
struct IconSpriteSheetVisualData : IVisualData {
  std::string address;
  DESCRIBED(IconSpriteSheetVisualData);
};
struct MissionVisualData : IVisualData {
  std::string text, detailedDescription;
  DESCRIBED(MissionVisualData);
};
struct MissionIconData : IVisualData {
  std::string iconAddress;
  DESCRIBED(MissionIconData);
};

// People and furniture

struct CookVisualData : IVisualData {
  std::string prefabAddress, name, description;
  DESCRIBED(CookVisualData);
};
struct WaiterVisualData : IVisualData {
  std::string prefabAddress, name, description;
  DESCRIBED(WaiterVisualData);
};
struct CutterVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(CutterVisualData);
};
struct TableVisualData : IVisualData {
  // A table number must be checked against the size of the list, which is empty until content
  // fills it. The preview, name and description below are shared by all these tables.
  std::vector<std::string> prefabAddresses;  // by table number
  std::string previewAddress, name, description;
  DESCRIBED(TableVisualData);
};
struct OfflineEarningTruckVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(OfflineEarningTruckVisualData);
};
struct CookTableVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(CookTableVisualData);
};
struct JukeboxVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(JukeboxVisualData);
};
struct OffersVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(OffersVisualData);
};
struct CustomerVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(CustomerVisualData);
};
struct CasualCarVisualData : IVisualData {
  std::string prefabAddress;
  DESCRIBED(CasualCarVisualData);
};
struct VIPCustomerVisualData : IVisualData {
  std::string prefabAddress, carAddress;
  DESCRIBED(VIPCustomerVisualData);
};
struct VIPTableVisualData : IVisualData {
  // The VIP table has a second prefab for its disabled state, and one prefab where TableVisualData
  // has a list.
  std::string prefabAddress, disabledPrefabAddress, previewAddress, name, description;
  DESCRIBED(VIPTableVisualData);
};
struct InspectorVisualData : IVisualData {
  std::string address;
  DESCRIBED(InspectorVisualData);
};
struct ManagerVisualData : IVisualData {
  std::string address;
  DESCRIBED(ManagerVisualData);
};

// Boosts: who comes, and what their screens say

struct BoostedCookVisualData : IVisualData {
  std::string address, carAddress;
  DESCRIBED(BoostedCookVisualData);
};
struct BoostedCutterVisualData : IVisualData {
  std::string address, carAddress;
  DESCRIBED(BoostedCutterVisualData);
};
struct BoostedGourmetVisualData : IVisualData {
  std::string address;
  DESCRIBED(BoostedGourmetVisualData);
};
struct StockBoostVisualData : IVisualData {
  std::string address, carAddress;
  DESCRIBED(StockBoostVisualData);
};
struct BoostNotificationIconAddresses : IVisualData {
  // Each boost has a member of its own instead of a record in a list. An icon for another boost
  // therefore takes a new member here and a new name in the field list.
  std::string jukeboxBoostIconAddress, vipBoostIconAddress, cookBoostIconAddress, cutterBoostIconAddress,
      deliveryBoostIconAddress, gourmetBoostIconAddress, productSaleBoostIconAddress, stockBoostIconAddress;
  DESCRIBED(BoostNotificationIconAddresses);
};
struct DeliveryBoostUIVisualData : IVisualData {
  // The description is joined by three separate titles, so the screen's labels can be localised
  // one by one.
  std::string title, description, requiredProductTitle, availableProductTitle, productLevelTitle;
  DESCRIBED(DeliveryBoostUIVisualData);
};
struct JukeboxBoostUIVisualData : IVisualData {
  std::string title, description, rewardDescription, footerIconAddress;
  DESCRIBED(JukeboxBoostUIVisualData);
};
struct CookBoostUIVisualData : IVisualData {
  std::string title, description, rewardDescription, footerIconAddress;
  DESCRIBED(CookBoostUIVisualData);
};
struct CutterBoostUIVisualData : IVisualData {
  // Has no footer icon, unlike the screens of the cook, jukebox, VIP and stock boosts.
  std::string title, description, rewardDescription;
  DESCRIBED(CutterBoostUIVisualData);
};
struct VIPBoostUIVisualData : IVisualData {
  // Has no general description, just that of the reward.
  std::string title, rewardDescription, footerIconAddress;
  DESCRIBED(VIPBoostUIVisualData);
};
struct StockBoostUIVisualData : IVisualData {
  std::string title, description, rewardDescription, footerIconAddress;
  DESCRIBED(StockBoostUIVisualData);
};
struct ProductSaleBoostUIVisualData : IVisualData {
  std::string title, description;
  DESCRIBED(ProductSaleBoostUIVisualData);
};
struct GourmetBoostUIVisualData : IVisualData {
  // There are two descriptions, for one food that is ready and for two; the choice between them is
  // left to whoever shows the screen.
  std::string title, descriptionOneFoodReady, descriptionTwoFoodsReady, levelTitle, priceTitle, upgradeTitle;
  DESCRIBED(GourmetBoostUIVisualData);
};
// The type is spelled "Revenu", but its member in VisualData "Revenue", so a search for one
// spelling misses the other.
struct DoubleRevenuBoostUIVisualData : IVisualData {
  std::string title, description;
  DESCRIBED(DoubleRevenuBoostUIVisualData);
};

// Holds everything by value, so copying it copies every list and text. Pointers that Find()
// returns into a list stay valid just as long as that list is neither changed nor destroyed.
struct VisualData {
  std::vector<CurrencyVisualData> currencyVisualData;
  std::vector<StarRewardVisualData> starRewardVisualData;
  GeneralProductlineVisualData generalProductlineVisualData;
  std::vector<ProductLineVisualData> productLineVisualData;
  std::vector<ProductVisualData> productVisualData;
  std::vector<RecipeVisualData> recipeVisualData;
  std::vector<RecipeCategoryVisualData> recipeCategoryVisualData;
  // Both lists have the same record type, but a search in one does not see the other: the caller
  // has to know whether a screen is static or dynamic.
  std::vector<UIData> staticUIData, dynamicUIData;
  std::vector<CookVisualData> cooksVisualData;
  std::vector<WaiterVisualData> waitersVisualData;
  std::vector<CutterVisualData> cuttersVisualData;
  std::vector<IconSpriteSheetVisualData> iconSpriteSheetsVisualData;
  OrderVisualData orderVisualData;
  // One record covers all ordinary tables; their differences lie in its prefabAddresses.
  TableVisualData tableVisualData;
  OfflineEarningTruckVisualData truckVisualData;
  CookTableVisualData cookTableVisualData;
  JukeboxVisualData jukeboxVisualData;
  OffersVisualData offersVisualData;
  VIPCustomerVisualData vipCustomerVisualData;
  VIPTableVisualData vipTableVisualData;
  // Holds the icons of all boosts together, while the screens' texts further down have one member
  // for each boost.
  BoostNotificationIconAddresses activeBoostIconAddresses;
  BoostedCookVisualData boostedCookVisualData;
  BoostedCutterVisualData boostedCutterVisualData;
  BoostedGourmetVisualData boostedGourmetVisualData;
  CustomerVisualData customerVisualData;
  CasualCarVisualData casualCarVisualData;
  StockBoostVisualData stockBoostVisualData;
  InspectorVisualData inspectorVisualData;
  ManagerVisualData managerVisualData;
  // Texts and icons of missions are separate lists with identifiers of their own, so finding a
  // record in one does not mean that the other has it too.
  std::vector<MissionVisualData> missionVisualData;
  std::vector<MissionIconData> missionIconData;
  // A bare address beside the records; managerVisualData has a different one of its own.
  std::string managerIconAddress;
  DeliveryBoostUIVisualData deliveryBoostUIVisualData;
  JukeboxBoostUIVisualData jukeboxBoostUIVisualData;
  CookBoostUIVisualData cookBoostUIVisualData;
  CutterBoostUIVisualData cutterBoostUIVisualData;
  VIPBoostUIVisualData vipBoostUIVisualData;
  StockBoostUIVisualData stockBoostUIVisualData;
  ProductSaleBoostUIVisualData productSaleBoostUIVisualData;
  GourmetBoostUIVisualData gourmetBoostUIVisualData;
  DoubleRevenuBoostUIVisualData doubleRevenueBoostUIVisualData;
  DESCRIBED(VisualData);
};

}  // namespace ladle::inline data
