/*
 * Gathers what the rest of the game asks about boosts: strengths and prices from the content,
 * flags from the save, and addresses and texts from the visuals. Single boosts, batches and loops
 * are found by identifier through Demand, which logs a bad name before the lookup throws. Paying
 * goes through the purchase controller after a check that the price can be afforded, whereas
 * changes to the saved flags go through the boost controller. The values are read at each call;
 * only the BoostAccessor objects are kept.
 */
#include "game/economy/boosts/boost_accessors.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/boosts/boost_controller.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// Returns a reference into the given vector, which must not be rebuilt while a caller still holds
// the result.
template <class Record>
static const Record& Demand(const std::vector<Record>& records, const std::string& identifier,
                            zeph::IZephLogger& logger) {
  // Logging comes first because Require throws and would leave no trace of the name here. An empty
  // identifier is written as EMPTY, since it would be invisible in the message.
  if (!Find(records, identifier))
    logger.E("Invalid boost batch identifier {0}", {identifier.empty() ? "EMPTY" : identifier});
  return Require(records, identifier);
}

// One boost

float BoostAccessor::Duration() const {
  return data_.boostDuration;
}
float BoostAccessor::Timeout() const {
  return data_.timeoutTime;
}
const CurrencyValue& BoostAccessor::Cost() const {
  return data_.cost;
}
// Tests the price that the caller passes, which need not equal Cost().
bool BoostAccessor::CanAffordActivationPrice(const CurrencyValue& value) const {
  return purchases_.CanBoostBePurchased(value);
}
// When the price cannot be afforded this returns silently, and the caller gets no sign of it.
// Whoever starts the boost afterwards has to check CanAffordActivationPrice beforehand.
void BoostAccessor::ActivateBoost(const CurrencyValue& value) {
  if (CanAffordActivationPrice(value)) purchases_.PurchaseBoost(value);
}

// All boosts

BoostContextAccessor::BoostContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                           const IVisualAccessor& visuals, IBoostController& controller,
                                           Lazy<IPurchaseController> purchases, SignalBus& signals,
                                           zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      visuals_(visuals),
      controller_(controller),
      purchases_(purchases),
      signals_(signals),
      logger_(logger) {}

// Creates the accessor on the first request and returns the same object afterwards. The map does
// not move its elements when others are added, so a reference handed out earlier stays good as
// long as this object lives.
BoostAccessor& BoostContextAccessor::Get(const std::string& identifier) {
  // The arguments are evaluated before try_emplace looks for the key, so Demand checks the content
  // on each call, even for a boost already in the map. If it throws, nothing is inserted.
  return generated_.try_emplace(identifier, Demand(economicData_.boosts, identifier, logger_), *purchases_)
      .first->second;
}

const BoostsEconomicData& BoostContextAccessor::BoostData() const {
  return economicData_.boostsConfig;
}
float BoostContextAccessor::CustomerSpawnCoeff() const {
  return BoostData().jukeboxBoostedCustomerSpawnCoeff;
}
float BoostContextAccessor::WaiterSpeedCoeff() const {
  return BoostData().jukeboxBoostedWaiterSpeedCoeff;
}
float BoostContextAccessor::BoostedCookCoeff() const {
  return BoostData().boostedCookCookingSpeedCoeff;
}
float BoostContextAccessor::BoostedCutterCoeff() const {
  return BoostData().boostedCutterCuttingSpeedCoeff;
}
float BoostContextAccessor::BoostedGourmetPriceMultiplier() const {
  return BoostData().boostedGourmetPriceMultiplier;
}
float BoostContextAccessor::BoostedProductSalePriceMultiplier() const {
  return BoostData().boostedProductSalePriceMultiplier;
}
int BoostContextAccessor::ProductSaleBoostProductAmount() const {
  return BoostData().productSaleBoostAmount;
}
int BoostContextAccessor::StockBoostMinAmount() const {
  return BoostData().stockBoostMinAmount;
}
int BoostContextAccessor::StockBoostMaxAmount() const {
  return BoostData().stockBoostMaxAmount;
}
float BoostContextAccessor::StockBoostAmountCoeff() const {
  return BoostData().stockBoostAmountCoeff;
}
// Both CanAffordRevenueBoost and ActivateRevenueBoost take the price from here, so the amount
// tested is the amount paid.
const CurrencyValue& BoostContextAccessor::RevenueBoostCost() const {
  return BoostData().revenueBoostCost;
}
// Comes from the vipBoost record and not from boostsConfig like the other strengths.
float BoostContextAccessor::VIPBoostMultiplier() const {
  return economicData_.vipBoost.vipBoostOrderPriceMultiplier;
}

// This flag and the ones below are read from the save at each call, so a change made there shows
// at once.
bool BoostContextAccessor::BoostSystemEnabled() const {
  return state_.persistentBoostData.boostGenerationIsEnabled;
}
bool BoostContextAccessor::CookBoostUsed() const {
  return state_.persistentBoostData.cookBoostUsed;
}
bool BoostContextAccessor::CutterBoostUsed() const {
  return state_.persistentBoostData.cutterBoostUsed;
}
bool BoostContextAccessor::JukeboxBoostUsed() const {
  return state_.persistentBoostData.jukeboxBoostUsed;
}
bool BoostContextAccessor::VIPBoostUsed() const {
  return state_.persistentBoostData.vipBoostUsed;
}
bool BoostContextAccessor::StockBoostUsed() const {
  return state_.persistentBoostData.stockBoostUsed;
}
// The save is const here, so the flag is set by the controller, which knows boosts by fixed names
// and ignores any other.
void BoostContextAccessor::BoostUsedForFirstTime(const std::string& type) {
  controller_.BoostUsed(type);
}
// May be called repeatedly, as the controller signals only the change from off to on.
void BoostContextAccessor::AttemptEnableBoostGenerationSystem() {
  controller_.EnableBoostGeneration();
}
// Does not look at the saved flag. A caller who may come after the system was enabled has to ask
// BoostSystemEnabled as well.
Subscription BoostContextAccessor::RegisterToBoostGenerationEnable(std::function<void()> callback) {
  return signals_.on<BoostGenerationEnabledEvent>(std::move(callback));
}

// The purchase controller is held as a Lazy and is first reached for in calls such as this one or
// Get, not in the constructor.
bool BoostContextAccessor::CanAffordActivationPrice(const CurrencyValue& value) const {
  return purchases_->CanBoostBePurchased(value);
}
// Does nothing when the money is short, and pays the content's price otherwise.
void BoostContextAccessor::ActivateRevenueBoost() {
  if (CanAffordRevenueBoost()) purchases_->PurchaseBoost(RevenueBoostCost());
}

const std::string& BoostContextAccessor::BoostedCookPrefabAddress() const {
  return visuals_.GetBoostedCookVisualData().address;
}
const std::string& BoostContextAccessor::BoostedCookCarPrefabAddress() const {
  return visuals_.GetBoostedCookVisualData().carAddress;
}
// The truckman and his car both come from the stock boost's record, so they change together.
const std::string& BoostContextAccessor::BoostedTruckmanPrefabAddress() const {
  return visuals_.GetStockBoostVisualData().address;
}
const std::string& BoostContextAccessor::StockBoostCarPrefabAddress() const {
  return visuals_.GetStockBoostVisualData().carAddress;
}
const std::string& BoostContextAccessor::GourmetBoostCustomerPrefabAddress() const {
  return visuals_.GetBoostedGourmetVisualData().address;
}
// The same field that VIPBoostAccessor::CustomerAddress reads, so boosted and seated VIPs share
// one prefab.
const std::string& BoostContextAccessor::VIPBoostCustomerPrefabAddress() const {
  return visuals_.GetVIPCustomerVisualData().prefabAddress;
}
const std::string& BoostContextAccessor::BoostedVIPCarPrefabAddress() const {
  return visuals_.GetVIPCustomerVisualData().carAddress;
}

const DeliveryBoostUIVisualData& BoostContextAccessor::DeliveryBoostUI() const {
  return visuals_.GetDeliveryBoostUIVisualData();
}
const JukeboxBoostUIVisualData& BoostContextAccessor::JukeboxBoostUI() const {
  return visuals_.GetJukeboxBoostUIVisualData();
}
const CookBoostUIVisualData& BoostContextAccessor::CookBoostUI() const {
  return visuals_.GetCookBoostUIVisualData();
}
const CutterBoostUIVisualData& BoostContextAccessor::CutterBoostUI() const {
  return visuals_.GetCutterBoostUIVisualData();
}
const VIPBoostUIVisualData& BoostContextAccessor::VipBoostUI() const {
  return visuals_.GetVipBoostUIVisualData();
}
const StockBoostUIVisualData& BoostContextAccessor::StockBoostUI() const {
  return visuals_.GetStockBoostUIVisualData();
}
const ProductSaleBoostUIVisualData& BoostContextAccessor::ProductSaleBoostUI() const {
  return visuals_.GetProductSaleBoostUIVisualData();
}
const GourmetBoostUIVisualData& BoostContextAccessor::GourmetBoostUI() const {
  return visuals_.GetGourmetBoostUIVisualData();
}
const DoubleRevenuBoostUIVisualData& BoostContextAccessor::DoubleRevenueBoostUI() const {
  return visuals_.GetDoubleRevenueBoostUIVisualData();
}
const BoostNotificationIconAddresses& BoostContextAccessor::ActiveIcons() const {
  return visuals_.GetBoostNotificationIconAddresses();
}

// Batches and loops

const BoostBatchEconomicData& BoostBatchContextAccessor::Get(const std::string& identifier) const {
  return Demand(economicData_.boostBatches, identifier, logger_);
}

// Several loop records may carry one identifier; the first decides its place. Records a, b, a give
// a, b. The search is linear, which keeps the order that a set would lose.
std::vector<std::string> BoostBatchLoopContextAccessor::GetAllBoostBatchLoopIdentifiers() const {
  std::vector<std::string> identifiers;
  for (auto& loop : economicData_.boostBatchLoops)
    if (!contains(identifiers, loop.identifier)) identifiers.push_back(loop.identifier);
  return identifiers;
}
const BoostBatchLoopEconomicData& BoostBatchLoopContextAccessor::Get(const std::string& identifier) const {
  return Demand(economicData_.boostBatchLoops, identifier, logger_);
}

}  // namespace ladle::world
