#pragma once
#include <optional>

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
/// home. If the event is gone by then, its screens are too: what he has earned, or at least the first step, is paid and
/// shown as soon as he has time.
class EventPassPurchaseSystem final : public Lifetime, public IInitializable {
 public:
  INJECTED(EventPassPurchaseSystem,
           (QuorEventPassContextAccessor & passes, const EventWorldContextAccessor& events,
            StorePurchaseSystem& purchases, Store& store, universe::IWorldManager& world, IUICanvasManager& canvases,
            const CanvasUIsAccessor& screens, const ITutorialManager* tutorials, SignalBus& signals))
      : passes_(passes),
        events_(events),
        purchases_(purchases),
        store_(store),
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
  void ActivateWhatIsPaid();
  /// All that are left if he has a pass already; the first if he has reached none and there is no time left to.
  void GrantStepsIfUseless(QuorEventPassAccessor& pass);
  /// Only when he can see it, so that a kill before that costs him neither the prizes nor the sight of them.
  Task<> PayIfGone(QuorEventPassAccessor& pass);

  QuorEventPassContextAccessor& passes_;
  const EventWorldContextAccessor& events_;
  StorePurchaseSystem& purchases_;
  Store& store_;
  universe::IWorldManager& world_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  SignalBus& signals_;
  Subscription listening_;
};

}  // namespace ladle::world::inline systems
