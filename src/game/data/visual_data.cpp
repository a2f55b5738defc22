/*
 * Lists the fields of all visual records for the kernel's type descriptions; there is no other
 * logic here. The lists follow the header: first the base with its identifier, then the records
 * built on it, and last VisualData, which gathers them for one world. A record type that is new in
 * the header needs a list of its own here, and also an entry in the list of VisualData if it
 * becomes a member there. The order of the names is that of the members in the header, which makes
 * the two easy to compare.
 */
#include "game/data/visual_data.hpp"

namespace ladle::inline data {

// The identifier is listed this once. FIELDS_OF names IVisualData as the base, so the lists of
// derived records contain just their own members, and a record such as InspectorVisualData comes
// down to a single address. GeneralProductlineVisualData and VisualData have no base and therefore
// use FIELDS. The constant Identifier of GeneralProductlineVisualData is not listed, since it is
// static and no part of the single record's data. Renaming a member in the header means renaming
// it here as well.
FIELDS(IVisualData, identifier)
FIELDS_OF(CurrencyVisualData, IVisualData, name, iconAddress)
FIELDS_OF(StarRewardVisualData, IVisualData, imageAddress)
FIELDS(GeneralProductlineVisualData, jointPrefabAddresses, cutPointPrefabAddresses, jointPreviewPrefabAddresses,
       cutPointPreviewPrefabAddresses, stockBoxPrefabAddress)
FIELDS_OF(ProductLineVisualData, IVisualData, name, description, prefabAddress, previewAddress, iconAddress)
FIELDS_OF(ProductVisualData, IVisualData, name, iconAddress, prefabAddress, stockPrefabAddress, menuIconAddresses)
FIELDS_OF(RecipeVisualData, IVisualData, name, iconAddress, prefabAddress, serviceType, grillMesh)
FIELDS_OF(RecipeCategoryVisualData, IVisualData, recipeThemeId)
FIELDS_OF(OrderVisualData, IVisualData, trayPrefabAddress, deliveryPrefabAddress)
FIELDS_OF(UIData, IVisualData, prefabAddress)
FIELDS_OF(IconSpriteSheetVisualData, IVisualData, address)
FIELDS_OF(MissionVisualData, IVisualData, text, detailedDescription)
FIELDS_OF(MissionIconData, IVisualData, iconAddress)
FIELDS_OF(CookVisualData, IVisualData, prefabAddress, name, description)
FIELDS_OF(WaiterVisualData, IVisualData, prefabAddress, name, description)
FIELDS_OF(CutterVisualData, IVisualData, prefabAddress)
FIELDS_OF(TableVisualData, IVisualData, prefabAddresses, previewAddress, name, description)
FIELDS_OF(OfflineEarningTruckVisualData, IVisualData, prefabAddress)
FIELDS_OF(CookTableVisualData, IVisualData, prefabAddress)
FIELDS_OF(JukeboxVisualData, IVisualData, prefabAddress)
FIELDS_OF(OffersVisualData, IVisualData, prefabAddress)
FIELDS_OF(CustomerVisualData, IVisualData, prefabAddress)
FIELDS_OF(CasualCarVisualData, IVisualData, prefabAddress)
FIELDS_OF(VIPCustomerVisualData, IVisualData, prefabAddress, carAddress)
FIELDS_OF(VIPTableVisualData, IVisualData, prefabAddress, disabledPrefabAddress, previewAddress, name, description)
FIELDS_OF(InspectorVisualData, IVisualData, address)
FIELDS_OF(ManagerVisualData, IVisualData, address)
FIELDS_OF(BoostedCookVisualData, IVisualData, address, carAddress)
FIELDS_OF(BoostedCutterVisualData, IVisualData, address, carAddress)
FIELDS_OF(BoostedGourmetVisualData, IVisualData, address)
FIELDS_OF(StockBoostVisualData, IVisualData, address, carAddress)
FIELDS_OF(BoostNotificationIconAddresses, IVisualData, jukeboxBoostIconAddress, vipBoostIconAddress,
          cookBoostIconAddress, cutterBoostIconAddress, deliveryBoostIconAddress, gourmetBoostIconAddress,
          productSaleBoostIconAddress, stockBoostIconAddress)
FIELDS_OF(DeliveryBoostUIVisualData, IVisualData, title, description, requiredProductTitle, availableProductTitle,
          productLevelTitle)
FIELDS_OF(JukeboxBoostUIVisualData, IVisualData, title, description, rewardDescription, footerIconAddress)
FIELDS_OF(CookBoostUIVisualData, IVisualData, title, description, rewardDescription, footerIconAddress)
FIELDS_OF(CutterBoostUIVisualData, IVisualData, title, description, rewardDescription)
FIELDS_OF(VIPBoostUIVisualData, IVisualData, title, rewardDescription, footerIconAddress)
FIELDS_OF(StockBoostUIVisualData, IVisualData, title, description, rewardDescription, footerIconAddress)
FIELDS_OF(ProductSaleBoostUIVisualData, IVisualData, title, description)
FIELDS_OF(GourmetBoostUIVisualData, IVisualData, title, descriptionOneFoodReady, descriptionTwoFoodsReady, levelTitle,
          priceTitle, upgradeTitle)
FIELDS_OF(DoubleRevenuBoostUIVisualData, IVisualData, title, description)
FIELDS(VisualData, currencyVisualData, starRewardVisualData, generalProductlineVisualData, productLineVisualData,
       productVisualData, recipeVisualData, recipeCategoryVisualData, staticUIData, dynamicUIData, cooksVisualData,
       waitersVisualData, cuttersVisualData, iconSpriteSheetsVisualData, orderVisualData, tableVisualData,
       truckVisualData, cookTableVisualData, jukeboxVisualData, offersVisualData, vipCustomerVisualData,
       vipTableVisualData, activeBoostIconAddresses, boostedCookVisualData, boostedCutterVisualData,
       boostedGourmetVisualData, customerVisualData, casualCarVisualData, stockBoostVisualData, inspectorVisualData,
       managerVisualData, missionVisualData, missionIconData, managerIconAddress, deliveryBoostUIVisualData,
       jukeboxBoostUIVisualData, cookBoostUIVisualData, cutterBoostUIVisualData, vipBoostUIVisualData,
       stockBoostUIVisualData, productSaleBoostUIVisualData, gourmetBoostUIVisualData, doubleRevenueBoostUIVisualData)

}  // namespace ladle::inline data
