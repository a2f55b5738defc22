#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"

namespace ladle::world::inline accessors {

/// Tells what things look like. Who implements this gets the world's visual data.
class IVisualAccessor {
 public:
  virtual ~IVisualAccessor() = default;

  // By the identifier of the economy's item. There is none for some; an identifier that no record at all has is an
  // error in the log.
  virtual bool VisualPartExistsForEconomicPart(const std::string& ecp) const = 0;
  virtual const CurrencyVisualData* GetCurrencyVisualData(const std::string& ecp) const = 0;
  virtual const StarRewardVisualData* GetStarRewardVisualData(const std::string& currencyIdentifier) const = 0;
  virtual const UIData* GetUIVisualData(const std::string& ecp) const = 0;
  /// The screens that come with the world.
  virtual const std::vector<UIData>& GetStaticUIVisualData() const = 0;
  virtual const ProductLineVisualData* GetProductLineVisualData(const std::string& ecp) const = 0;
  virtual const ProductVisualData* GetProductVisualData(const std::string& ecp) const = 0;
  virtual const RecipeVisualData* GetRecipeVisualData(const std::string& ecp) const = 0;
  virtual const RecipeCategoryVisualData* GetRecipeCategoryVisualData(const std::string& ecp) const = 0;
  virtual const MissionVisualData* GetMissionVisualData(const std::string& missionType) const = 0;
  /// Only for missions that have visual data too.
  virtual const MissionIconData* GetMissionIconData(const std::string& missionType) const = 0;

  // People, furniture and cars
  virtual const CookVisualData& GetCookVisualData() const = 0;
  virtual const WaiterVisualData& GetWaiterVisualData() const = 0;
  virtual const CutterVisualData& GetCutterVisualData() const = 0;
  virtual const CustomerVisualData& GetCustomerVisualData() const = 0;
  virtual const VIPCustomerVisualData& GetVIPCustomerVisualData() const = 0;
  virtual const InspectorVisualData& GetInspectorVisualData() const = 0;
  virtual const ManagerVisualData& GetManagerVisualData() const = 0;
  virtual const std::string& GetManagerIconAddress() const = 0;
  virtual const OrderVisualData& GetOrderVisualData() const = 0;
  virtual const TableVisualData& GetTableVisualData() const = 0;
  virtual const VIPTableVisualData& GetVIPTableVisualData() const = 0;
  virtual const CookTableVisualData& GetCookTableVisualData() const = 0;
  virtual const GeneralProductlineVisualData& GetGeneralProductlineVisualData() const = 0;
  virtual const CasualCarVisualData& GetCasualCarVisualData() const = 0;
  virtual const OfflineEarningTruckVisualData& GetOfflineEarningTruckVisualData() const = 0;
  virtual const JukeboxVisualData& GetJukeboxVisualData() const = 0;

  // Boosts: who comes, and what their screens say
  virtual const BoostNotificationIconAddresses& GetBoostNotificationIconAddresses() const = 0;
  virtual const BoostedCookVisualData& GetBoostedCookVisualData() const = 0;
  virtual const BoostedGourmetVisualData& GetBoostedGourmetVisualData() const = 0;
  virtual const StockBoostVisualData& GetStockBoostVisualData() const = 0;
  virtual const DeliveryBoostUIVisualData& GetDeliveryBoostUIVisualData() const = 0;
  virtual const JukeboxBoostUIVisualData& GetJukeboxBoostUIVisualData() const = 0;
  virtual const CookBoostUIVisualData& GetCookBoostUIVisualData() const = 0;
  virtual const CutterBoostUIVisualData& GetCutterBoostUIVisualData() const = 0;
  virtual const VIPBoostUIVisualData& GetVipBoostUIVisualData() const = 0;
  virtual const StockBoostUIVisualData& GetStockBoostUIVisualData() const = 0;
  virtual const ProductSaleBoostUIVisualData& GetProductSaleBoostUIVisualData() const = 0;
  virtual const GourmetBoostUIVisualData& GetGourmetBoostUIVisualData() const = 0;
  virtual const DoubleRevenuBoostUIVisualData& GetDoubleRevenueBoostUIVisualData() const = 0;
};

/// What a thing looks like, or else a record that says nothing.
template <class Record>
const Record& OrEmpty(const Record* record) {
  static const Record empty;
  return record ? *record : empty;
}

}  // namespace ladle::world::inline accessors
