/*
 * Passes the balances of the soft and hard currency to analytics: both at the start and whenever
 * the world is reported as active, and one at a time as a change is signalled. The two currencies
 * are found by their defined role, and one that the economy does not know is logged.
 */
#include "game/online/analytics/analytics_currency_updater_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"
#include "services/online/analytics.hpp"

namespace ladle::world::inline systems {

// The identifiers are copied once here, so a later change of the definitions would go unnoticed.
AnalyticsCurrencyUpdaterSystem::AnalyticsCurrencyUpdaterSystem(SignalBus& signals, zeph::IAnalyticsManager& analytics,
                                                               EconomyContextAccessor& economy,
                                                               const CurrencyDefinitionAccessor& definitions,
                                                               universe::IWorldManager& world,
                                                               zeph::IZephLogger& logger)
    : signals_(signals),
      analytics_(analytics),
      economy_(economy),
      world_(world),
      logger_(logger),
      soft_(definitions.GetDefinedCurrency(DefinedCurrency::SoftCurrency)),
      hard_(definitions.GetDefinedCurrency(DefinedCurrency::HardCurrency)) {}

void AnalyticsCurrencyUpdaterSystem::Initialize() {
  // Told before listening begins, since the signals bring only the changes that come later.
  TellBalances();
  listening_ += signals_.on<CurrencyChangedEvent>([this](const CurrencyChangedEvent& change) {
    // A signal without a difference is dropped, and so are currencies that are neither of the two.
    if (change.CurrentAmount == change.PreviousAmount) return;
    if (change.CurrencyIdentifier == soft_)
      analytics_.SetSoftCurrency(change.CurrentAmount.GetScientificNotation());
    else if (change.CurrencyIdentifier == hard_)
      analytics_.SetHardCurrency(change.CurrentAmount.GetScientificNotation());
  });
  // The world that he comes from has gone on earning while this one was loaded.
  listening_ += world_.BindToWorldState([this](bool isActive) {
    if (isActive) TellBalances();
  });
  // Checked last and without stopping: a bad identifier costs a line in the log, and the
  // subscriptions stay.
  Check("soft", soft_);
  Check("hard", hard_);
}

void AnalyticsCurrencyUpdaterSystem::TellBalances() {
  analytics_.SetSoftCurrency(economy_.Get(soft_).CurrentAmount().ToString());
  analytics_.SetHardCurrency(economy_.Get(hard_).CurrentAmount().ToString());
}

void AnalyticsCurrencyUpdaterSystem::Check(const std::string& role, const std::string& currency) const {
  if (economy_.IsCurrencyIdentifierValid(currency)) return;
  // An empty identifier is written as EMPTY, as a gap in the message would be easy to overlook.
  logger_.E("AnalyticsCurrencyUpdater: Invalid designated " + role + " currency " +
            (currency.empty() ? "EMPTY" : currency) + ". Will not be able to use " + role +
            " currency data for analytic events. Set value at SystemInstaller");
}

}  // namespace ladle::world::inline systems
