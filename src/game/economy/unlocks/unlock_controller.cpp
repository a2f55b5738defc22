/*
 * Carries out unlocks of product lines, products, recipes, tables, staff and decorations. Apart
 * from decorations, an unlock first checks whether it is due, then changes the persistent state
 * and fires an event for it. The checks combine the unlock times of the economic data with the
 * keys held by ready_, or by timers_ for products and recipes. What waited in ready_ is taken out
 * of it in the same call. Decoration unlocks go to the universe state instead, and ask only
 * whether the entry is new.
 */
#include "game/economy/unlocks/unlock_controller.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/prerequisites.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

UnlockController::UnlockController(const EconomicData& economicData, zeph::IZephLogger& logger,
                                   PersistentStateData& state, PersistentUniverseStateData& universeState,
                                   SignalBus& signals, const IUnlockTimerController& timers,
                                   IUnlockReadyController& ready)
    : economicData_(economicData),
      logger_(logger),
      state_(state),
      universeState_(universeState),
      signals_(signals),
      timers_(timers),
      ready_(ready) {}

// Callers use this before they change anything, so a refused unlock leaves the state as it was.
void UnlockController::Refuse(const std::string& message) const {
  logger_.E(message);
  throw ControllerException(*this, message);
}

void UnlockController::SendAnalyticsEvent(const std::string& eventName, const std::string& progId) {
  // A table with the number 3 is sent as "Progression_Realize_Table" with the id "3".
  signals_.fire(UnlockRealizeAnalyticEvent{"Progression_Realize_" + eventName, progId});
}

bool UnlockController::IsWaiting(UnlockType type, const std::string& identifier) const {
  return ready_.HasIdentifier(UnlockableEventKeyGenerator::Generate(type, identifier));
}

// Product lines, products and recipes

bool UnlockController::IsProductLineUnlocked(const std::string& identifier) const {
  // Require is used here and in the two methods below, so the identifier must be one that the
  // persistent state knows.
  return state_.persistentProductLineData.Require(identifier)->isUnlocked;
}
bool UnlockController::IsProductUnlocked(const std::string& identifier) const {
  return state_.persistentProductData.Require(identifier)->isUnlocked;
}
bool UnlockController::IsRecipeUnlocked(const std::string& identifier) const {
  return state_.persistentRecipeData.Require(identifier)->isUnlocked;
}

bool UnlockController::CanProductLineBeUnlocked(const std::string& identifier) const {
  // An unlocked line is turned down first, so a second UnlockProductLine for it ends in Refuse.
  return !IsProductLineUnlocked(identifier) &&
         (Require(economicData_.productLines, identifier).unlockTime.LessThanAFrame() ||
          IsWaiting(UnlockType::ProductLine, identifier));
}

bool UnlockController::CanProductBeUnlocked(const std::string& identifier) const {
  if (IsProductUnlocked(identifier)) return false;
  const ProductEconomicData& product = Require(economicData_.products, identifier);
  // The prerequisites count even when the timer has run, unlike for a recipe, where a timer leaves
  // only the ingredients to be checked.
  if (!HasAllFor(state_, product, economicData_)) return false;
  // A product that takes time needs its key in timers_ at this moment, so UnlockProduct has to be
  // called before the timer's entry is dropped.
  return product.unlockTime.LessThanAFrame() ||
         timers_.HasIdentifier(UnlockableEventKeyGenerator::Generate(UnlockType::Product, identifier));
}

bool UnlockController::CanRecipeBeUnlocked(const std::string& identifier) const {
  if (IsRecipeUnlocked(identifier)) return false;
  const RecipeEconomicData& recipe = Require(economicData_.recipes, identifier);
  // What is paid for comes, even if a new release has put another dish before it.
  if (timers_.HasIdentifier(UnlockableEventKeyGenerator::Generate(UnlockType::Recipe, identifier)))
    return HasIngredients(state_, recipe);
  // Reached only without a timer. All prerequisites must then be met and the recipe must take no
  // time; one that takes time is turned down until it has a timer.
  return HasAllFor(state_, recipe) && recipe.unlockTime.LessThanAFrame();
}

void UnlockController::UnlockProductLine(const std::string& identifier) {
  if (!CanProductLineBeUnlocked(identifier)) Refuse("Attempted to unlock product that cannot be unlocked.");
  const ProductLineEconomicData& line = Require(economicData_.productLines, identifier);
  // The flag is set before the key leaves ready_, so the change event fired by that removal goes
  // out with the line already unlocked.
  state_.persistentProductLineData.Require(identifier)->isUnlocked = true;
  // A line that takes no time may be unlocked without ever having waited, and removing a key that
  // is not there would log an error.
  if (IsWaiting(UnlockType::ProductLine, identifier)) ready_.RemoveProductlineFromReadyToUnlocks(identifier);
  signals_.fireAbstract(ProductLineUnlockedEvent{identifier});
  SendAnalyticsEvent("ProductLine", identifier);
  // The first product comes along with its line, so producedProducts must not be empty. The other
  // products of the line need an UnlockProduct of their own.
  UnlockProduct(line.producedProducts.at(0));
}

void UnlockController::UnlockProduct(const std::string& identifier) {
  // Logs and returns where the other unlocks throw, so UnlockProductLine still completes when its
  // first product may not be unlocked yet.
  if (!CanProductBeUnlocked(identifier)) return logger_.E("Attempted to unlock product that cannot be unlocked.");
  state_.persistentProductData.Require(identifier)->isUnlocked = true;
  signals_.fireAbstract(ProductUnlockedEvent{identifier});
}

void UnlockController::UnlockRecipe(const std::string& identifier) {
  // The last recipe in the economic data skips the check and needs neither a timer nor
  // prerequisites. Reordering the recipes therefore changes which one has this privilege.
  bool isSignature = economicData_.recipes.back().identifier == identifier;
  if (!isSignature && !CanRecipeBeUnlocked(identifier)) Refuse("Attempted to unlock recipe that cannot be unlocked.");
  state_.persistentRecipeData.Require(identifier)->isUnlocked = true;
  signals_.fireAbstract(RecipeUnlockedEvent{identifier});
}

// Tables

bool UnlockController::CanTableBeUnlocked(int tableId) const {
  auto& isUnlocked = state_.persistentTablesData.isUnlocked;
  auto index = std::size_t(tableId);
  // The tests run from left to right, so a negative or too large number gives false before it is
  // used as an index. Each table in the state needs an entry in unlockTimes, or at throws.
  return tableId >= 0 && index < isUnlocked.size() && !isUnlocked[index] &&
         (economicData_.tables.unlockTimes.at(index).LessThanAFrame() || IsWaiting(UnlockType::Table, toText(tableId)));
}

void UnlockController::UnlockTable(int tableId) {
  if (!CanTableBeUnlocked(tableId)) Refuse("Attempted to unlock a table that cannot be unlocked.");
  state_.persistentTablesData.isUnlocked[std::size_t(tableId)] = true;
  // The key holds the number as text, so it is built with the same toText as in
  // CanTableBeUnlocked.
  if (IsWaiting(UnlockType::Table, toText(tableId))) ready_.RemoveTableFromReadyToUnlocks(toText(tableId));
  SendAnalyticsEvent("Table", toText(tableId));
  signals_.fireAbstract(TableUnlockedEvent{tableId});
}

bool UnlockController::VIPTableIsReadyToUnlock() const {
  return economicData_.vipBoost.unlockTime.LessThanAFrame() || IsWaiting(UnlockType::VIPTable);
}

void UnlockController::UnlockVIPTable() {
  if (!VIPTableIsReadyToUnlock()) Refuse("Attempted to unlock vip table when cannot be unlocked.");
  state_.persistentVIPBoostData.isUnlocked = true;
  signals_.fireAbstract(VIPBoostUnlockedEvent{});
  if (IsWaiting(UnlockType::VIPTable)) ready_.RemoveVIPTableFromReadyToUnlocks();
  // A VIP table that takes no time is not reported, whereas product lines, tables and staff are
  // reported in either case.
  if (!economicData_.vipBoost.unlockTime.LessThanAFrame()) SendAnalyticsEvent("VIPTable", "0");
}

// Staff

bool UnlockController::CanCookBeUnlocked() const {
  int owned = state_.persistentCooksData.ownedAmount;
  // The amount owned is also the index of the next cook: with 2 owned, unlockTimes[2] decides.
  // Comparing with the maximum first keeps the index from going past the last cook, as long as
  // unlockTimes has an entry for each one up to the maximum.
  return owned < economicData_.cooks.maximumCookCount &&
         (economicData_.cooks.unlockTimes.at(std::size_t(owned)).LessThanAFrame() || IsWaiting(UnlockType::Chef));
}

void UnlockController::UnlockCook() {
  if (!CanCookBeUnlocked()) Refuse("Attempted to unlock a cook when it cannot be unlocked.");
  // With 2 cooks owned, previous is 2, the event carries 2 and 3, and analytics gets the id "2",
  // which is the index of the new cook.
  int previous = state_.persistentCooksData.ownedAmount++;
  if (IsWaiting(UnlockType::Chef)) ready_.RemoveCookFromReadyToUnlocks();
  signals_.fireAbstract(CookUnlockedEvent{previous, previous + 1});
  SendAnalyticsEvent("Cook", toText(previous));
}

bool UnlockController::CanWaiterBeUnlocked() const {
  int owned = state_.persistentWaitersData.ownedAmount;
  // Works as for cooks: the amount owned picks the unlock time of the next waiter, and the maximum
  // is tested before the lookup.
  return owned < economicData_.waiters.maximumWaiterCount &&
         (economicData_.waiters.unlockTimes.at(std::size_t(owned)).LessThanAFrame() || IsWaiting(UnlockType::Waiter));
}

void UnlockController::UnlockWaiter() {
  if (!CanWaiterBeUnlocked()) Refuse("Attempted to unlock a waiter when it cannot be unlocked.");
  // The key is the same for every waiter, so it has to leave ready_ here; otherwise it would let
  // the next one be unlocked as well.
  int previous = state_.persistentWaitersData.ownedAmount++;
  if (IsWaiting(UnlockType::Waiter)) ready_.RemoveWaiterFromReadyToUnlocks();
  signals_.fireAbstract(WaiterUnlockedEvent{previous, previous + 1});
  SendAnalyticsEvent("Waiter", toText(previous));
}

// Decorations

void UnlockController::UnlockDecoration(const std::string& skinID) {
  // Unlocking again does nothing, which keeps the list free of duplicates and the signal to one
  // for each new skin.
  if (IsDecorationUnlocked(skinID)) return;
  universeState_.persistentDecorationUnlockData.push_back(skinID);
  signals_.fire(InspectorDecorationUnlock{skinID});
  logger_.I("Decoration '" + skinID + "' has unlocked successfully.");
}

void UnlockController::UnlockDecorationSpot(const std::string& clusterID) {
  auto& spots = universeState_.persistentDecorationSpotUnlockData;
  // A repeated unlock is ignored, as for skins, but a new spot is only logged and fires no signal.
  if (contains(spots, clusterID)) return;
  spots.push_back(clusterID);
  logger_.I("Decoration Spot '" + clusterID + "' has unlocked successfully.");
}

void UnlockController::SetDecorationPref(const std::string& clusterID, int skinIndex) {
  // Each cluster has one entry at most: an existing one is overwritten in place, and only a
  // cluster without one gets a new entry. Whether the skin is unlocked is not checked.
  for (auto& pref : universeState_.persistentDecorationPrefsData)
    if (pref.clusterID == clusterID) return void(pref.skinIndex = skinIndex);
  universeState_.persistentDecorationPrefsData.Add({clusterID, skinIndex});
}

void UnlockController::SetDecorationSheening(const std::string& clusterID, bool sheening) {
  auto& sheens = state_.persistentDecorationSpotSheenData;
  // The list is used as a set. Asking for the state a spot already has changes nothing, so callers
  // need not check first. It lives in state_, unlike the unlocks and preferences, which are in
  // universeState_.
  auto found = std::find(sheens.begin(), sheens.end(), clusterID);
  if (sheening && found == sheens.end()) sheens.push_back(clusterID);
  if (!sheening && found != sheens.end()) sheens.erase(found);
}

bool UnlockController::IsAnyDecorationSheening() const {
  return !state_.persistentDecorationSpotSheenData.empty();
}
bool UnlockController::IsDecorationUnlocked(const std::string& skinID) const {
  return contains(universeState_.persistentDecorationUnlockData, skinID);
}

}  // namespace ladle::world
