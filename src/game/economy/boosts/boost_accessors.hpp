#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace controllers {
class IBoostController;
}

inline namespace accessors {

/// One boost, by the name of its `BoostId`.
class BoostAccessor final {
 public:
  BoostAccessor(const BoostInstanceEconomicData& data, IPurchaseController& purchases)
      : data_(data), purchases_(purchases) {}

  // Seconds
  float Duration() const;
  float Timeout() const;

  const CurrencyValue& Cost() const;
  bool CanAffordActivationPrice(const CurrencyValue& value) const;
  /// Pays, if it can be afforded.
  void ActivateBoost(const CurrencyValue& value);

 private:
  const BoostInstanceEconomicData& data_;
  IPurchaseController& purchases_;
};

/// How strong boosts are, what they cost and look like, and which the player has had.
class BoostContextAccessor final {
 public:
  INJECTED(BoostContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                  const IVisualAccessor& visuals, IBoostController& controller,
                                  Lazy<IPurchaseController> purchases, SignalBus& signals, zeph::IZephLogger& logger));

  /// Throws std::out_of_range when there is no such boost.
  BoostAccessor& Get(const std::string& identifier);

  const BoostsEconomicData& BoostData() const;
  float CustomerSpawnCoeff() const;
  float WaiterSpeedCoeff() const;
  float BoostedCookCoeff() const;
  float BoostedCutterCoeff() const;
  float BoostedGourmetPriceMultiplier() const;
  float BoostedProductSalePriceMultiplier() const;
  int ProductSaleBoostProductAmount() const;
  int StockBoostMinAmount() const;
  int StockBoostMaxAmount() const;
  float StockBoostAmountCoeff() const;
  const CurrencyValue& RevenueBoostCost() const;
  float VIPBoostMultiplier() const;
  int MaxNumOfSimultaneousStockBoosts() const { return 2; }

  // What the save remembers
  bool BoostSystemEnabled() const;
  bool CookBoostUsed() const;
  bool CutterBoostUsed() const;
  bool JukeboxBoostUsed() const;
  bool VIPBoostUsed() const;
  bool StockBoostUsed() const;
  void BoostUsedForFirstTime(const std::string& type);
  void AttemptEnableBoostGenerationSystem();
  Subscription RegisterToBoostGenerationEnable(std::function<void()> callback);

  bool CanAffordActivationPrice(const CurrencyValue& value) const;
  bool CanAffordRevenueBoost() const { return CanAffordActivationPrice(RevenueBoostCost()); }
  /// Pays, if it can be afforded.
  void ActivateRevenueBoost();

  // Who comes
  const std::string& BoostedCookPrefabAddress() const;
  const std::string& BoostedCookCarPrefabAddress() const;
  const std::string& BoostedTruckmanPrefabAddress() const;
  const std::string& StockBoostCarPrefabAddress() const;
  const std::string& GourmetBoostCustomerPrefabAddress() const;
  const std::string& VIPBoostCustomerPrefabAddress() const;
  const std::string& BoostedVIPCarPrefabAddress() const;

  // The texts of the offers, and the icons of boosts that run
  const DeliveryBoostUIVisualData& DeliveryBoostUI() const;
  const JukeboxBoostUIVisualData& JukeboxBoostUI() const;
  const CookBoostUIVisualData& CookBoostUI() const;
  const CutterBoostUIVisualData& CutterBoostUI() const;
  const VIPBoostUIVisualData& VipBoostUI() const;
  const StockBoostUIVisualData& StockBoostUI() const;
  const ProductSaleBoostUIVisualData& ProductSaleBoostUI() const;
  const GourmetBoostUIVisualData& GourmetBoostUI() const;
  const DoubleRevenuBoostUIVisualData& DoubleRevenueBoostUI() const;
  const BoostNotificationIconAddresses& ActiveIcons() const;

  int TotalBoostCount = 0;  // offers since the world was loaded; their generator counts

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const IVisualAccessor& visuals_;
  IBoostController& controller_;
  Lazy<IPurchaseController> purchases_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  std::map<std::string, BoostAccessor> generated_;
};

/// Boosts that are offered one after the other.
class BoostBatchContextAccessor final {
 public:
  INJECTED(BoostBatchContextAccessor, (const EconomicData& economicData, zeph::IZephLogger& logger))
      : economicData_(economicData), logger_(logger) {}

  /// Throws std::out_of_range when there is no such batch.
  const BoostBatchEconomicData& Get(const std::string& identifier) const;

 private:
  const EconomicData& economicData_;
  zeph::IZephLogger& logger_;
};

/// Batches that come round and round.
class BoostBatchLoopContextAccessor final {
 public:
  INJECTED(BoostBatchLoopContextAccessor, (const EconomicData& economicData, zeph::IZephLogger& logger))
      : economicData_(economicData), logger_(logger) {}

  /// Each once, in the order of the content.
  std::vector<std::string> GetAllBoostBatchLoopIdentifiers() const;
  /// Throws std::out_of_range when there is no such loop.
  const BoostBatchLoopEconomicData& Get(const std::string& identifier) const;

 private:
  const EconomicData& economicData_;
  zeph::IZephLogger& logger_;
};

}  // namespace accessors

}  // namespace ladle::world
