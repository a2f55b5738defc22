/*
 * Gives read access to the visual data without copying it: getters return references or pointers
 * into the VisualData passed to the constructor. Those that take an identifier go through Get and
 * return null if nothing matches. Those without one read a field directly and touch neither the
 * identifier set nor the logger.
 */
#pragma once
#include <string_view>
#include <unordered_set>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class VisualAccessor final : public IVisualAccessor {
 public:
  INJECTED(VisualAccessor, (const VisualData& visualData, zeph::IZephLogger& logger));

  // True for an identifier of any gathered kind. A product's identifier passes here, yet
  // GetRecipeVisualData returns null for it unless a recipe bears it too.
  bool VisualPartExistsForEconomicPart(const std::string& ecp) const override { return identifiers_.contains(ecp); }
  // The caller must check for null here and in the other getters that take an identifier.
  const CurrencyVisualData* GetCurrencyVisualData(const std::string& ecp) const override;
  // Compared with the identifier of the star reward record itself, despite the parameter's name.
  const StarRewardVisualData* GetStarRewardVisualData(const std::string& currencyIdentifier) const override;
  const UIData* GetUIVisualData(const std::string& ecp) const override;
  // The static list alone: what GetUIVisualData finds in the dynamic one is not in here.
  const std::vector<UIData>& GetStaticUIVisualData() const override { return data_.staticUIData; }
  const ProductLineVisualData* GetProductLineVisualData(const std::string& ecp) const override;
  const ProductVisualData* GetProductVisualData(const std::string& ecp) const override;
  const RecipeVisualData* GetRecipeVisualData(const std::string& ecp) const override;
  const RecipeCategoryVisualData* GetRecipeCategoryVisualData(const std::string& ecp) const override;
  // This and GetMissionIconData search separate lists but log the same kind, "mission", so the
  // message does not tell which of the two was asked.
  const MissionVisualData* GetMissionVisualData(const std::string& missionType) const override;
  const MissionIconData* GetMissionIconData(const std::string& missionType) const override;

  // Cooks, waiters and cutters come as lists of which only the first record is handed out. An
  // empty list makes at(0) throw std::out_of_range. The identifiers of later records still count
  // in VisualPartExistsForEconomicPart.
  const CookVisualData& GetCookVisualData() const override { return data_.cooksVisualData.at(0); }
  const WaiterVisualData& GetWaiterVisualData() const override { return data_.waitersVisualData.at(0); }
  const CutterVisualData& GetCutterVisualData() const override { return data_.cuttersVisualData.at(0); }
  const CustomerVisualData& GetCustomerVisualData() const override { return data_.customerVisualData; }
  const VIPCustomerVisualData& GetVIPCustomerVisualData() const override { return data_.vipCustomerVisualData; }
  const InspectorVisualData& GetInspectorVisualData() const override { return data_.inspectorVisualData; }
  const ManagerVisualData& GetManagerVisualData() const override { return data_.managerVisualData; }
  const std::string& GetManagerIconAddress() const override { return data_.managerIconAddress; }
  // The identifiers of the order, table, cook table and truck records are in the set as well,
  // though no getter looks these records up by identifier.
  const OrderVisualData& GetOrderVisualData() const override { return data_.orderVisualData; }
  const TableVisualData& GetTableVisualData() const override { return data_.tableVisualData; }
  const VIPTableVisualData& GetVIPTableVisualData() const override { return data_.vipTableVisualData; }
  const CookTableVisualData& GetCookTableVisualData() const override { return data_.cookTableVisualData; }
  const GeneralProductlineVisualData& GetGeneralProductlineVisualData() const override {
    return data_.generalProductlineVisualData;
  }
  const CasualCarVisualData& GetCasualCarVisualData() const override { return data_.casualCarVisualData; }
  const OfflineEarningTruckVisualData& GetOfflineEarningTruckVisualData() const override {
    return data_.truckVisualData;
  }
  const JukeboxVisualData& GetJukeboxVisualData() const override { return data_.jukeboxVisualData; }

  const BoostNotificationIconAddresses& GetBoostNotificationIconAddresses() const override {
    return data_.activeBoostIconAddresses;
  }
  const BoostedCookVisualData& GetBoostedCookVisualData() const override { return data_.boostedCookVisualData; }
  const BoostedGourmetVisualData& GetBoostedGourmetVisualData() const override {
    return data_.boostedGourmetVisualData;
  }
  const StockBoostVisualData& GetStockBoostVisualData() const override { return data_.stockBoostVisualData; }
  const DeliveryBoostUIVisualData& GetDeliveryBoostUIVisualData() const override {
    return data_.deliveryBoostUIVisualData;
  }
  const JukeboxBoostUIVisualData& GetJukeboxBoostUIVisualData() const override {
    return data_.jukeboxBoostUIVisualData;
  }
  const CookBoostUIVisualData& GetCookBoostUIVisualData() const override { return data_.cookBoostUIVisualData; }
  const CutterBoostUIVisualData& GetCutterBoostUIVisualData() const override { return data_.cutterBoostUIVisualData; }
  const VIPBoostUIVisualData& GetVipBoostUIVisualData() const override { return data_.vipBoostUIVisualData; }
  const StockBoostUIVisualData& GetStockBoostUIVisualData() const override { return data_.stockBoostUIVisualData; }
  const ProductSaleBoostUIVisualData& GetProductSaleBoostUIVisualData() const override {
    return data_.productSaleBoostUIVisualData;
  }
  const GourmetBoostUIVisualData& GetGourmetBoostUIVisualData() const override {
    return data_.gourmetBoostUIVisualData;
  }
  const DoubleRevenuBoostUIVisualData& GetDoubleRevenueBoostUIVisualData() const override {
    return data_.doubleRevenueBoostUIVisualData;
  }

 private:
  // Defined in the .cpp, so a getter that uses it has to be defined there too and not inline here.
  template <class Record>
  const Record* Get(const std::vector<Record>& records, const std::string& identifier, std::string_view kind) const;

  // Must outlive this object and whatever callers keep of the results. Changing a list would leave
  // the pointers already handed out dangling.
  const VisualData& data_;
  zeph::IZephLogger& logger_;
  // Views and not copies, so the text they were made from has to stay in place. Filled once by the
  // constructor: a record added to the data later would be refused by Get as unknown.
  std::unordered_set<std::string_view> identifiers_;
};

}  // namespace ladle::world::inline accessors
