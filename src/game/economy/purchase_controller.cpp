/*
 * Sells what the player can unlock. A purchase begins as an Item with key, price, unlock time and
 * perhaps an obstacle, built by the method for its type and completed by Known. Purchase and
 * PurchaseWithHC refuse it or take the money and pass it to Deliver, which unlocks it at once or
 * registers a timed event. That event carries the key by which Known recognises a purchase on its
 * way. Boosts bypass all this and only cost currency.
 */
#include "game/economy/purchase_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/prerequisites.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"
#include "kernel/signals.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {
namespace {

/// What the purchases of each kind differ in.
struct Kind {
  const char *name, *words;  // for timers, signals and analytics, and for the log
  // Logged by Purchase when it refuses, whatever the reason; the exact reason travels in the
  // exception, if there is one.
  const char* refused;
  const char* refusedWithHC = nullptr;  // none: nothing more is logged
  void (*tell)(SignalBus& signals, const IPurchaseEvent& event);
  bool isFood = false;  // a product or a dish: is refused without an exception, and its screen tells analytics
};

// Wraps the common purchase data in the event type of one kind. Each instance has the same
// signature, so the table below can hold it as a plain function pointer.
template <class Event>
void tell(SignalBus& signals, const IPurchaseEvent& event) {
  signals.fireAbstract(Event{{event}});
}

// Indexed by the numeric value of UnlockType, so the order must follow that enum. An entry in the
// wrong place would log, report and signal one kind as another.
const Kind kinds[] = {
    {.name = "ProductLine",
     .words = "product line",
     .refused = "Attempted to purchase product that cannot be purchased.",
     .tell = &tell<ProductLinePurchasedEvent>},
    {.name = "Product",
     .words = "product",
     .refused = "Attempted to purchase product that cannot be purchased.",
     .tell = &tell<ProductPurchasedEvent>,
     .isFood = true},
    {.name = "Recipe",
     .words = "recipe",
     .refused = "Attempted to purchase recipe that cannot be purchased.",
     .refusedWithHC = "Attempted to purchase recipe with HC that cannot be purchased.",
     .tell = &tell<RecipePurchasedEvent>,
     .isFood = true},
    {.name = "Table",
     .words = "table",
     .refused = "Attempted to purchase a table that cannot be purchased.",
     .tell = &tell<TablePurchasedEvent>},
    {.name = "Waiter",
     .words = "waiter",
     .refused = "Cannot purchase a waiter.",
     .refusedWithHC = "Cannot purchase a waiter.",
     .tell = &tell<WaiterPurchasedEvent>},
    {.name = "Cook", .words = "cook", .refused = "Cannot purchase a cook.", .tell = &tell<CookPurchasedEvent>},
    {.name = "VIPTable",
     .words = "VIP table",
     .refused = "Attempted to purchase vip table when cannot be purchase.",
     .refusedWithHC = "Attempted to purchase vip table when cannot be purchase.",
     .tell = &tell<VIPBoostPurchasedEvent>},
};
const Kind& KindOf(UnlockType type) {
  return kinds[int(type)];
}

}  // namespace

PurchaseController::PurchaseController(const EconomicData& economicData, PersistentStateData& state,
                                       PersistentUniverseStateData& universeState, ICurrencyController& currencies,
                                       IUnlockController& unlocks, const IUnlockReadyController& ready,
                                       const IUnlockTimerController& timers, const IPriceOverrideManager& overrides,
                                       IPersistentTimelineEventManager& timeline,
                                       zeph::IAdMediationAdapter& advertisements, SignalBus& signals,
                                       zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      universeState_(universeState),
      currencies_(currencies),
      unlocks_(unlocks),
      ready_(ready),
      timers_(timers),
      overrides_(overrides),
      timeline_(timeline),
      advertisements_(advertisements),
      signals_(signals),
      logger_(logger) {}

// What there is to buy

PurchaseController::Item PurchaseController::Known(Item item) const {
  // There is one key for all waiters, one for all cooks and one for the VIP table, whatever the
  // identifier. While one cook is on its way, the next cannot be bought.
  bool isOneOfAKind =
      item.type == UnlockType::Waiter || item.type == UnlockType::Chef || item.type == UnlockType::VIPTable;
  item.key = UnlockableEventKeyGenerator::Generate(item.type, isOneOfAKind ? "static" : item.identifier);
  // An obstacle found earlier is kept, so OnItsWay is reported only when nothing else stands in
  // the way. Unlocks that are ready but not yet collected count as well.
  if (!item.obstacle && (timers_.HasIdentifier(item.key) || ready_.HasIdentifier(item.key)))
    item.obstacle = Refusal::Reason::OnItsWay;
  return item;
}

PurchaseController::Item PurchaseController::ProductLine(const std::string& identifier) const {
  const ProductLineEconomicData& line = Require(economicData_.productLines, identifier);
  // Abs makes the price positive whichever sign the content gives it: -50 and 50 both become 50,
  // which Purchase then negates to take it. Price overrides are not consulted for lines.
  Item item{UnlockType::ProductLine, identifier, line.unlockPrice.Abs(), line.unlockTime};
  if (state_.persistentProductLineData.Require(identifier)->isUnlocked) item.obstacle = Refusal::Reason::AlreadyOwned;
  return Known(item);
}

PurchaseController::Item PurchaseController::Product(const std::string& identifier) const {
  const ProductEconomicData& product = Require(economicData_.products, identifier);
  Item item{UnlockType::Product, identifier, PriceOf(SpendableType::Product, identifier, product.unlockPrice),
            product.unlockTime};
  // HasAllFor lets a product without a line pass, so this case is caught here before it could be
  // sold.
  if (!LineThatMakes(identifier, economicData_))
    throw ControllerException(*this, "No product line makes \"" + identifier + "\"");
  // Missing requirements are looked at first, so an owned product whose requirements are not met
  // is reported as NeedsOthers.
  if (!HasAllFor(state_, product, economicData_))
    item.obstacle = Refusal::Reason::NeedsOthers;
  else if (state_.persistentProductData.Require(identifier)->isUnlocked)
    item.obstacle = Refusal::Reason::AlreadyOwned;
  return Known(item);
}

PurchaseController::Item PurchaseController::Recipe(const std::string& identifier) const {
  const RecipeEconomicData& recipe = Require(economicData_.recipes, identifier);
  Item item{UnlockType::Recipe, identifier, PriceOf(SpendableType::Recipe, identifier, recipe.unlockPrice),
            recipe.unlockTime};
  // The same precedence as for products: NeedsOthers comes before AlreadyOwned.
  if (!HasAllFor(state_, recipe))
    item.obstacle = Refusal::Reason::NeedsOthers;
  else if (state_.persistentRecipeData.Require(identifier)->isUnlocked)
    item.obstacle = Refusal::Reason::AlreadyOwned;
  return Known(item);
}

CurrencyValue PurchaseController::PriceOf(SpendableType type, const std::string& identifier,
                                          const CurrencyValue& price) const {
  // The key has to match in full, including the purchase type and the -1 at its end. An override
  // is returned as it was entered, without Abs, so it must be a positive amount.
  auto* overridden = overrides_.FindOverridenPrice({SpendType::Purchase, type, identifier, -1});
  return overridden ? *overridden : price.Abs();
}

PurchaseController::Item PurchaseController::Table(int tableId) const {
  auto& isUnlocked = state_.persistentTablesData.isUnlocked;
  auto index = std::size_t(tableId);
  // The saved flags set the number of tables: with 4 flags, 0 to 3 are valid and 4 is NoMore. The
  // item then has an empty price and time, which is harmless because its obstacle stops the
  // purchase.
  if (tableId < 0 || index >= isUnlocked.size())
    return Known({UnlockType::Table, toText(tableId), {}, {}, Refusal::Reason::NoMore});
  // The lists of prices and times must reach as far as the flags, or at() throws.
  Item item{UnlockType::Table, toText(tableId), economicData_.tables.unlockPrices.at(index).Abs(),
            economicData_.tables.unlockTimes.at(index)};
  if (isUnlocked[index]) item.obstacle = Refusal::Reason::AlreadyOwned;
  return Known(item);
}

// Has no ownership check, so the one obstacle it can get is OnItsWay. Once that is over, it can be
// bought again.
PurchaseController::Item PurchaseController::VIPTable() const {
  return Known(
      {UnlockType::VIPTable, "0", economicData_.vipBoost.vipBoostUnlockCost.Abs(), economicData_.vipBoost.unlockTime});
}

// Shared by cooks and waiters, which are bought in order and not by choice. The number owned is
// also the index of the next one: with 2 owned, the third price and time apply. Both lists need an
// entry for each index below the maximum.
PurchaseController::Item PurchaseController::Staff(UnlockType type, int owned, int most,
                                                   const std::vector<CurrencyValue>& prices,
                                                   const std::vector<SerializableTimespan>& unlockTimes) const {
  if (owned >= most) return Known({type, toText(owned), {}, {}, Refusal::Reason::NoMore});
  auto next = std::size_t(owned);
  return Known({type, toText(owned), prices.at(next).Abs(), unlockTimes.at(next)});
}
PurchaseController::Item PurchaseController::Cook() const {
  const CooksEconomicData& cooks = economicData_.cooks;
  return Staff(UnlockType::Chef, state_.persistentCooksData.ownedAmount, cooks.maximumCookCount, cooks.purchasePrices,
               cooks.unlockTimes);
}
PurchaseController::Item PurchaseController::Waiter() const {
  const WaitersEconomicData& waiters = economicData_.waiters;
  return Staff(UnlockType::Waiter, state_.persistentWaitersData.ownedAmount, waiters.maximumWaiterCount,
               waiters.purchasePrices, waiters.unlockTimes);
}

// Buying

bool PurchaseController::CanBePurchased(const Item& item) const {
  // Obstacles come first and make the balance irrelevant; an item without one can still fail on
  // its price.
  return !item.obstacle && currencies_.CanAffordPurchase(item.price);
}

void PurchaseController::Purchase(const Item& item, int screenID) {
  if (!CanBePurchased(item)) return Refuse(item, KindOf(item.type).refused);
  // The money goes before the delivery, so nothing after this point may refuse the item.
  currencies_.ChangeCurrency(-item.price);
  Deliver(item, screenID, item.price);
}

// Pays with a mix of two amounts chosen by the caller, and does not look at the item's own price.
// The caller must therefore work out a split that covers it.
void PurchaseController::PurchaseWithHC(const Item& item, int screenID, const CurrencyValue& softCurrency,
                                        const CurrencyValue& hardCurrency) {
  if (item.obstacle) return Refuse(item, KindOf(item.type).refusedWithHC);
  // Both amounts are checked before either is taken, so a shortage of one cannot leave the other
  // already spent.
  if (!currencies_.CanAffordPurchase(softCurrency) || !currencies_.CanAffordPurchase(hardCurrency)) {
    logger_.E("Attempted to purchase that cannot be purchased with HC.");
    return Refuse(item, KindOf(item.type).refusedWithHC);
  }
  currencies_.ChangeCurrency(-softCurrency);
  currencies_.ChangeCurrency(-hardCurrency);
  // Analytics gets the hard currency part alone as the cost.
  Deliver(item, screenID, hardCurrency);
}

void PurchaseController::Refuse(const Item& item, const char* message) const {
  if (message) logger_.E(message);
  // Products and recipes return quietly, so their callers learn of a refusal only by checking
  // beforehand. The other kinds throw, and an item without an obstacle can have failed only on its
  // price.
  if (!KindOf(item.type).isFood) throw Refusal(*this, item.obstacle.value_or(Refusal::Reason::TooExpensive));
}

// Expects the price to be paid already. The cost is passed separately from the item because it
// serves only for the report and may differ from the item's price.
void PurchaseController::Deliver(const Item& item, int screenID, const CurrencyValue& cost) {
  const Kind& kind = KindOf(item.type);
  if (!kind.isFood) {
    signals_.fire(UnlockHappenedAnalyticsEvent{"Progression_Unlock_" + std::string(kind.name), item.identifier,
                                               cost.Amount().GetScientificNotation() + "-" + cost.Identifier(),
                                               screenID});
  }
  // An unlock time too short to notice skips the timeline, and with it the purchase event of the
  // kind below.
  if (item.unlockTime.LessThanAFrame()) {
    Unlock(item);
    return logger_.I("PurchaseController: Purchasing " + std::string(kind.words) + " instantly.");
  }
  // Registered under the item's key, not its identifier, so that Known can find the same key
  // later. For a cook the identifier still tells which one it was, such as 2 for the third.
  timeline_.RegisterPersistentEvent(item.key, item.unlockTime, item.identifier, kind.name, {}, false);
  // Told last, when the timeline already has the event.
  kind.tell(signals_, {item.key, item.identifier, kind.name});
}

void PurchaseController::Unlock(const Item& item) {
  switch (item.type) {
    case UnlockType::ProductLine:
      return unlocks_.UnlockProductLine(item.identifier);
    case UnlockType::Product:
      return unlocks_.UnlockProduct(item.identifier);
    case UnlockType::Recipe:
      return unlocks_.UnlockRecipe(item.identifier);
    case UnlockType::Table:
      // The identifier was written from a number by Table, so reading it back cannot come up
      // empty: table 3 became the text 3 and is 3 again here.
      return unlocks_.UnlockTable(*fromText<int>(item.identifier));
    case UnlockType::Waiter:
      // Waiters, cooks and the VIP table are unlocked without an identifier, since there is no
      // choice of which one comes next.
      return unlocks_.UnlockWaiter();
    case UnlockType::Chef:
      return unlocks_.UnlockCook();
    case UnlockType::VIPTable:
      return unlocks_.UnlockVIPTable();
  }
}

// Looks at the price alone. It can be true while a VIP table is on its way and a purchase would be
// refused.
bool PurchaseController::VIPTableUnlockCanBeAfforded() const {
  return currencies_.CanAffordPurchase(VIPTable().price);
}

// Tokens and the payer

bool PurchaseController::CanBoostBePurchased(const CurrencyValue& value) const {
  return currencies_.CanAffordPurchase(value);
}
void PurchaseController::PurchaseBoost(const CurrencyValue& value) {
  // Does nothing when the balance is too low, without a log line or an exception, so callers who
  // need to know must ask CanBoostBePurchased first. Abs before the minus makes this a deduction
  // whichever sign the value has.
  if (CanBoostBePurchased(value)) currencies_.ChangeCurrency(-value.Abs());
}

// Brings the saved payer flag to the advertisements. Until it is called, they do not know of a
// payment made in an earlier session.
void PurchaseController::Initialize() {
  advertisements_.SetAdsDisabled(universeState_.isUserPayer);
}
void PurchaseController::SetUserIsAPayer() {
  // Sets the saved flag and the running advertisements together: the first alone would act only
  // after the next Initialize, the second alone would be forgotten with the session.
  universeState_.isUserPayer = true;
  advertisements_.SetAdsDisabled(true);
}

}  // namespace ladle::world
