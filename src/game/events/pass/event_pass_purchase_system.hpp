#pragma once
#include <optional>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/events/world/state/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/store/store.hpp"

namespace ladle::world::inline systems {

/// Sells the passes. Every world has one, since the store's approval may only reach the player after a restart, at
/// home. If the event is gone by then, its screens are too: what he has earned is paid and shown as soon as he has
/// time.
///
/// Each that he has paid for brings something. One that comes too late to play for opens the first step. A second one,
/// from another device or the restaurant that he has left, opens and pays all steps; one more brings gems.
class EventPassPurchaseSystem final : public Lifetime, public IInitializable {
 public:
  INJECTED(EventPassPurchaseSystem,
           (QuorEventPassContextAccessor & passes, const EventWorldContextAccessor& events,
            const PersistentUniverseStateData& universe, StorePurchaseSystem& purchases, Store& store,
            const HCShopContextAccessor& shop, EconomyContextAccessor& economy,
            const CurrencyDefinitionAccessor& definitions, universe::IWorldManager& world, IUICanvasManager& canvases,
            const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, SignalBus& signals))
      : passes_(passes),
        events_(events),
        universe_(universe),
        purchases_(purchases),
        store_(store),
        shop_(shop),
        economy_(economy),
        definitions_(definitions),
        world_(world),
        canvases_(canvases),
        screens_(screens),
        tutorials_(tutorials),
        signals_(signals) {}

  void Initialize() override;

  /// None until the store has told.
  std::optional<StorePrice> PriceOf(const QuorEventPassAccessor& pass) const;
  /// Nothing for a pass that is not on sale, or being paid. One that is approved is active when the store has answered.
  void Buy(const QuorEventPassAccessor& pass);
  bool IsBeingPaid(const QuorEventPassAccessor& pass) const;
  /// Tells analytics how far the player has come towards buying it.
  void Report(const QuorEventPassAccessor& pass, ShopOfferAnalyticsProgressionState stage) const;

 private:
  Task<> SettleOnArrival();
  void HandOutWhatIsPaid();
  int CountUsed(const QuorEventPassAccessor& pass) const;
  void Use(QuorEventPassAccessor& pass);
  CurrencyValue GemsFor(const StorePrice& price) const;
  // Only when he can see it, so that a kill before that costs him neither the prizes nor the sight of them
  Task<> PayIfDue(QuorEventPassAccessor& pass);
  Task<> PayInGems(QuorEventPassAccessor& pass);
  void Show(std::vector<CurrencyValue> prizes);
  Task<> FreeMoment();

  QuorEventPassContextAccessor& passes_;
  const EventWorldContextAccessor& events_;
  const PersistentUniverseStateData& universe_;
  StorePurchaseSystem& purchases_;
  Store& store_;
  const HCShopContextAccessor& shop_;
  EconomyContextAccessor& economy_;
  const CurrencyDefinitionAccessor& definitions_;
  universe::IWorldManager& world_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  SignalBus& signals_;
  Subscription listening_;
};

}  // namespace ladle::world::inline systems
