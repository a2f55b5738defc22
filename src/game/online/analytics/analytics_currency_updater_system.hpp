/*
 * Declares a system that listens from Initialize to Dispose and passes the balances of two
 * currencies to analytics. Its subscriptions capture the object itself, so they must end no later
 * than it does.
 */
#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline systems {

/// Keeps analytics told how many coins and gems the player has, for the events that say so.
class AnalyticsCurrencyUpdaterSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(AnalyticsCurrencyUpdaterSystem,
           (SignalBus & signals, zeph::IAnalyticsManager& analytics, EconomyContextAccessor& economy,
            const CurrencyDefinitionAccessor& definitions, universe::IWorldManager& world, zeph::IZephLogger& logger));

  void Initialize() override;
  void Dispose() override { listening_.clear(); }

 private:
  void TellBalances();
  void Check(const std::string& role, const std::string& currency) const;

  SignalBus& signals_;
  zeph::IAnalyticsManager& analytics_;
  EconomyContextAccessor& economy_;
  universe::IWorldManager& world_;
  zeph::IZephLogger& logger_;
  // Fixed at construction; each signalled change is compared with them.
  const std::string soft_, hard_;
  // Holds both the bus's and the world's subscription, so one clear() ends the two.
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
