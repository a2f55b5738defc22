#pragma once
#include <functional>
#include <string>

#include "foundation/forward.hpp"
#include "game/boosts/offers/revenue_offers.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/offers/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline systems {

/// Leads each offer of a world through its states, and tells who wants to know:
///
///   NotOffered -> Offered -> IsPurchased -> IsActive -> Over
///                    '-> TimedOut
///
/// The shop also sells what is not offered, so IsPurchased may follow any state. It grants nothing, and does not save.
class ShopOfferManager final : public IBoughtOffers, public IRevenueOffers, public IInitializable, public IDisposable {
 public:
  /// `hasStarted`: the offer has entered the state; otherwise it has left it.
  using Listener = std::function<void(ShopOfferAccessor& offer, bool hasStarted)>;

  INJECTED(ShopOfferManager, (ShopOfferContextAccessor & offers, const universe::IWorldManager& world,
                              CrashReporter* crashes, zeph::IZephLogger& logger))
      : offers_(offers), world_(world), crashes_(crashes), logger_(logger) {}

  void Initialize() override;
  void Dispose() override { listening_ = {}; }

  /// Offers it, unless it is under way, of another world, or one too many; its popup follows when the screen is free.
  /// The offer of an event lasts as long as the timer `timelineEventKey`, which must run already. Throws for a name
  /// that is neither a trigger's nor an offer's.
  void TriggerOffer(const std::string& identifier, const std::string& timelineEventKey = "");
  Event<ShopOfferAccessor&>& Triggered() { return triggered_; }

  // These pass over an offer that is not enabled here.
  void OfferPurchased(const std::string& offerId) override;
  void ActivateOffer(const std::string& offerId) override;
  bool IsManagerOffer(const std::string& offerId) override;

  /// Of all offers. Calls back at once for each that is in the state.
  Subscription RegisterToOfferStateChanged(ShopOfferState state, Listener listener);
  Subscription RegisterToActiveOffer(std::function<void(const std::string& identifier, bool isActive)>) override;
  float OfferActivationDuration(const std::string& identifier) const override;

 private:
  bool OfferCanBeOffered(const ShopOfferAccessor& offer) const;
  void ChangeState(ShopOfferAccessor& offer, ShopOfferState state, const std::string& timelineEventKey = "");

  ShopOfferContextAccessor& offers_;
  const universe::IWorldManager& world_;
  CrashReporter* crashes_;
  zeph::IZephLogger& logger_;
  Event<ShopOfferAccessor&, ShopOfferState, bool> stateChanged_;
  Event<ShopOfferAccessor&> triggered_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
