/*
 * Decides which changes of state an offer may make, and announces them. Triggers, purchases,
 * claims and ended timers all lead to ChangeState, which has the accessor carry the change out and
 * then tells the listeners. The state itself lies in the offer's record, so the answers given here
 * are read from the accessors each time.
 */
#include "game/shop/offers/shop_offer_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::world::inline systems {

using enum ShopOfferState;

void ShopOfferManager::Initialize() {
  // Only Offered and IsActive have timers, so an offer that is not offered when its time runs out
  // was active.
  for (ShopOfferAccessor* offer : offers_.GetAllEnabledOfferAccessors())
    listening_ += offer->TimerOver().add([this, offer] { ChangeState(*offer, offer->IsOffered() ? TimedOut : Over); });
  if (crashes_) crashes_->log("ShopOfferManager Initialized for (" + world_.WorldIdentifier() + ")");
}

// Changes

void ShopOfferManager::TriggerOffer(const std::string& identifier, const std::string& timelineEventKey) {
  ShopOfferAccessor* offer = offers_.GetAccessorFromTriggerId(identifier);
  if (!offer || !OfferCanBeOffered(*offer)) return;
  ChangeState(*offer, Offered, timelineEventKey);
  // Told after the change, because the popup system drops a request whose offer is not Offered.
  triggered_(*offer);
}

bool ShopOfferManager::OfferCanBeOffered(const ShopOfferAccessor& offer) const {
  // One that is TimedOut or Over passes, so an offer can come round again.
  if (offer.IsOffered() || offer.OfferState() == IsPurchased || offer.OfferState() == IsActive) return false;
  if (offers_.SimultaneousOfferLimitSurpassed()) {
    logger_.I("Simultaneous Offered Offer Limit Surpassed. Not Offering Offer: " + offer.Identifier());
    return false;
  }
  if (offers_.HasActiveOfferOfSameType(offer)) {
    logger_.I("An offer that contains same offer is already active. Not Offering this ShopOffer: " +
              offer.Identifier());
    return false;
  }
  return true;
}

void ShopOfferManager::OfferPurchased(const std::string& offerId) {
  ShopOfferAccessor* offer = offers_.GetAccessor(offerId);
  // A purchase reported twice changes nothing the second time, so listeners hear of it once.
  if (offer && offer->OfferState() != IsPurchased) ChangeState(*offer, IsPurchased);
}

void ShopOfferManager::ActivateOffer(const std::string& offerId) {
  ShopOfferAccessor* offer = offers_.GetAccessor(offerId);
  if (!offer) return;
  OfferPurchased(offerId);  // an active one that is claimed once more begins anew
  ChangeState(*offer, IsActive);
  // Listeners hear an instant offer become active and end at once. Others of its type stay on
  // offer.
  if (offer->Definition().isInstant) return ChangeState(*offer, Over);
  // The list is a copy made beforehand, so changing states in the loop does not disturb it.
  for (ShopOfferAccessor* other : offers_.GetOffersAtStateOfSameType(*offer, {Offered})) ChangeState(*other, TimedOut);
}

void ShopOfferManager::ChangeState(ShopOfferAccessor& offer, ShopOfferState state,
                                   const std::string& timelineEventKey) {
  const ShopOfferState oldState = offer.OfferState();
  offer.AttemptChangeState(state, timelineEventKey);
  // Both calls come after the change: a listener told that the old state has ended already finds
  // the new one in OfferState().
  stateChanged_(offer, oldState, false);
  stateChanged_(offer, state, true);
}

// Questions

bool ShopOfferManager::IsManagerOffer(const std::string& offerId) {
  const ShopOfferAccessor* offer = offers_.GetAccessor(offerId);
  return offer && offer->Definition().isManagerOffer;
}

Subscription ShopOfferManager::RegisterToOfferStateChanged(ShopOfferState state, Listener listener) {
  // Those already in the state are told before the listener is added, so one that starts late
  // misses none.
  for (ShopOfferAccessor* offer : offers_.GetAllEnabledOfferAccessors())
    if (offer->OfferState() == state) listener(*offer, true);
  return stateChanged_.add([state, listener](ShopOfferAccessor& offer, ShopOfferState changed, bool hasStarted) {
    if (changed == state) listener(offer, hasStarted);
  });
}

Subscription ShopOfferManager::RegisterToActiveOffer(std::function<void(const std::string&, bool)> callback) {
  return RegisterToOfferStateChanged(IsActive, [callback](ShopOfferAccessor& offer, bool hasStarted) {
    if (offer.HasContent(ShopContentType::RevenueBoostOffer)) callback(offer.Identifier(), hasStarted);
  });
}

float ShopOfferManager::OfferActivationDuration(const std::string& identifier) const {
  const ShopOfferAccessor* offer = offers_.GetAccessor(identifier);
  // In hours, as the controller reads it; 0 for an offer that is not enabled here.
  return offer ? offer->Definition().offerActivationDuration : 0;
}

}  // namespace ladle::world::inline systems
