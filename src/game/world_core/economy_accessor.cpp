/*
 * Gives the game one object per currency, through which its balance is read, changed and watched.
 * The context accessor works out on construction which currencies are valid and makes their
 * accessors on demand; the definition accessor checks the currencies with fixed parts against it.
 * Reads go straight to the saved balance, while changes go through the currency controller. Change
 * signals come back to each accessor, which passes on only those of its own currency.
 */
#include "game/world_core/economy_accessor.hpp"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// One currency

EconomyAccessor::EconomyAccessor(std::string identifier, const PersistentStateData& state,
                                 const PersistentUniverseStateData& universeState, ICurrencyController& controller,
                                 IVisualAccessor& visuals, SignalBus& signals)
    : identifier_(std::move(identifier)), controller_(controller), visuals_(visuals) {
  balance_ = state.persistentCurrencyData.Find(identifier_);
  // The world's own save comes first; the universe's is asked only when that one has no such
  // currency.
  if (!balance_) balance_ = universeState.persistentCurrencyData.Find(identifier_);
  listening_ = signals.on<CurrencyChangedEvent>([this](const CurrencyChangedEvent& event) {
    if (event.CurrencyIdentifier == identifier_) dataChanged_(event);
  });
}

zeph::BigNum EconomyAccessor::CurrentAmount() const {
  return balance_ ? balance_->Amount() : zeph::BigNum::Zero;
}
const std::string& EconomyAccessor::Name() const {
  return OrEmpty(visuals_.GetCurrencyVisualData(identifier_)).name;
}
const std::string& EconomyAccessor::IconAddress() const {
  return OrEmpty(visuals_.GetCurrencyVisualData(identifier_)).iconAddress;
}

bool EconomyAccessor::CanAffordPurchase(zeph::BigNum amount) const {
  return controller_.CanAffordPurchase({identifier_, amount.Abs()});
}
void EconomyAccessor::AddCurrency(zeph::BigNum amount) {
  controller_.ChangeCurrency({identifier_, amount.Abs()});
}
void EconomyAccessor::RemoveCurrency(zeph::BigNum amount) {
  // It is minus the absolute value, so 5 and -5 both take 5 away.
  controller_.ChangeCurrency({identifier_, -amount.Abs()});
}

void EconomyAccessor::HoldBack(zeph::BigNum amount) {
  // The exchange stores the new amount and returns the old one, so listeners are called only when
  // the two differ. The balance itself hasn't moved, which is why the event carries it twice.
  if (std::exchange(heldBack_, amount) != amount) dataChanged_({identifier_, CurrentAmount(), CurrentAmount()});
}

Subscription EconomyAccessor::RegisterToDataChange(std::function<void(const CurrencyChangedEvent&)> callback) {
  // The callback is copied here, not moved, since it is still needed below. That first call goes
  // to the new listener alone and not through dataChanged_, so the others hear nothing.
  Subscription listening = dataChanged_.add(callback);
  callback({identifier_, CurrentAmount(), CurrentAmount()});
  return listening;
}

// All of them

EconomyContextAccessor::EconomyContextAccessor(const EconomicData& economicData, const UniverseData& universeData,
                                               const PersistentStateData& state,
                                               const PersistentUniverseStateData& universeState,
                                               Factory<EconomyAccessor, std::string> make,
                                               Lazy<IPurchaseController> purchases, zeph::IZephLogger& logger)
    : make_(make), purchases_(purchases), logger_(logger) {
  // The world's balances go first and so lead the list. Either content list is enough to name a
  // currency, and one that both saves hold is entered once.
  for (auto* balances : {&state.persistentCurrencyData, &universeState.persistentCurrencyData}) {
    for (auto& balance : *balances) {
      auto& identifier = balance.Identifier();
      bool isNamed = contains(economicData.currencies, identifier) || contains(universeData.currencies, identifier);
      if (isNamed && !contains(identifiers_, identifier)) identifiers_.push_back(identifier);
    }
  }
}

bool EconomyContextAccessor::IsCurrencyIdentifierValid(const std::string& identifier) const {
  return contains(identifiers_, identifier);
}

EconomyAccessor& EconomyContextAccessor::Get(const std::string& identifier) {
  // An unknown identifier is logged and then served like any other, so the caller still gets an
  // accessor.
  if (!IsCurrencyIdentifierValid(identifier))
    logger_.E("Invalid currency identifier : " + (identifier.empty() ? "EMPTY" : identifier));
  // The first request adds an empty slot, which the next line fills. Later ones get the same
  // accessor, with its listeners and the amount it holds back.
  auto& accessor = generated_[identifier];
  if (!accessor) accessor = make_(identifier);
  return *accessor;
}

bool EconomyContextAccessor::CanAfford(const CurrencyValue& value) {
  // Validity is checked first, so an unknown currency is simply not affordable and Get logs
  // nothing. What is held back still counts as owned here.
  return IsCurrencyIdentifierValid(value.Identifier()) && Get(value.Identifier()).CurrentAmount() >= value.Amount();
}

// Their parts

CurrencyDefinitionAccessor::CurrencyDefinitionAccessor(const EconomicData& economicData,
                                                       EconomyContextAccessor& economy)
    : definitions_(economicData.currencyDefinitionData), economy_(economy) {}

const std::string& CurrencyDefinitionAccessor::GetDefinedCurrency(DefinedCurrency definedCurrency) const {
  switch (definedCurrency) {
    case DefinedCurrency::SoftCurrency:
      return definitions_.softCurrency;
    case DefinedCurrency::HardCurrency:
      return definitions_.hardCurrency;
    case DefinedCurrency::LevelSystemCurrency:
      return definitions_.levelSystemCurrency;
    case DefinedCurrency::StarSystemCurrency:
      return definitions_.starSystemCurrency;
    case DefinedCurrency::GeneralBoostCurrency:
      return definitions_.generalBoostCurrency;
    case DefinedCurrency::DecorationCurrency:
      return definitions_.decorationCurrency;
  }
  // Only a number cast to the enum that matches none of its values gets here.
  throw std::out_of_range("definedCurrency");
}

std::vector<std::string> CurrencyDefinitionAccessor::GetDefinedCurrencies() const {
  return {definitions_.softCurrency, definitions_.hardCurrency, definitions_.levelSystemCurrency,
          definitions_.starSystemCurrency, definitions_.generalBoostCurrency};
}

void CurrencyDefinitionAccessor::Initialize() {
  std::string invalid;
  // All invalid ones are gathered before the throw, so that one error names them together. The
  // context accessor fills its list in its constructor, so it can already answer here.
  for (auto& identifier : GetDefinedCurrencies())
    if (!economy_.IsCurrencyIdentifierValid(identifier))
      invalid += "\n\t" + (identifier.empty() ? "<null>" : identifier);
  if (!invalid.empty())
    throw std::runtime_error("CurrencyDefinitionAccessor: Invalid currency identifiers provided" + invalid);
}

}  // namespace ladle::world
