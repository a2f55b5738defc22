/*
 * Keeps the saved record of an offer in step with its timer. On loading, the records are first
 * matched to the offers defined for this world, then moved on for the time that has passed.
 * Afterwards a change of state goes through ChangeOfferState, which writes the record, ends the
 * old timer, begins a new one if the state has one, and fires the signal last. Record and timer
 * are tied only by a key made from state and identifier, so whoever looks for a timer must build
 * its key here.
 */
#include "game/shop/offers/shop_offer_controller.hpp"

#include <algorithm>
#include <stdexcept>

#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/shop/offers/data/shop_offers_data.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

using enum ShopOfferState;
using Keys = ShopOfferTimerEventKeyGenerator;

std::string Keys::GenerateOfferEventKey(const std::string& identifier, ShopOfferState state) {
  // The number is the value of the enum and goes into saved timers. If the states were renumbered,
  // EndWhatHasRunOut would find no timer under the new key and would end offers that still had
  // time left.
  return "SHOP_OFFER@" + std::to_string(int(state)) + "@" + identifier;
}

std::chrono::seconds TimeLeft(TimelineEventSystem::ITimelineEventTrackerHandler& trackers, const std::string& key) {
  std::chrono::seconds timeLeft{};
  // Fractions are dropped, so 90.7 seconds left are told as 90. EndTimer makes up for that.
  auto note = [&timeLeft](Utc::duration left) { timeLeft = std::chrono::floor<std::chrono::seconds>(left); };
  Subscription asking = trackers.GetTracker(key)->BindToRemainingTime(note);  // it answers at once
  return timeLeft;
}

ShopOfferController::ShopOfferController(const ShopOffersData& offers, PersistentUniverseStateData& universeState,
                                         PersistentStateData& state, IPersistentTimelineEventManager& timers,
                                         IPersistentTimelineEventManipulator& manipulator,
                                         const IPersistentEventSaver& savedTimers,
                                         TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
                                         const Clock& clock, const universe::IWorldManager& world, SignalBus& signals)
    : offers_(offers),
      universeState_(universeState),
      state_(state),
      timers_(timers),
      manipulator_(manipulator),
      savedTimers_(savedTimers),
      trackers_(trackers),
      clock_(clock),
      world_(world),
      signals_(signals) {}

// When a world loads

void ShopOfferController::Initialize() {
  // Mending comes first, so that only records that stay are judged by their timers. New ones start
  // as NotOffered, which EndWhatHasRunOut passes over.
  MendRecords(universeState_.persistentShopOfferData, Scope::Universe);
  MendRecords(state_.persistentShopOfferData, Scope::World);
  EndWhatHasRunOut(universeState_.persistentShopOfferData);
  EndWhatHasRunOut(state_.persistentShopOfferData);
}

void ShopOfferController::MendRecords(Records<PersistentShopOfferData>& records, Scope scope) {
  const std::string& world = world_.WorldIdentifier();
  // Goes backwards, so that a removal does not make the loop skip a record.
  for (std::size_t i = records.size(); i-- > 0;) {
    const SingleShopOfferData* offer = offers_.Find(records[i].identifier);
    const bool isPaidFor = WaitsForItsClaim(records[i]) || records[i].state == int(IsActive);
    // What was paid for counts only when the offer is disabled or gone from the data: its record
    // then stays until it is claimed and no longer active. An enabled offer is judged by its world
    // alone.
    const bool stays = offer && !offer->isDisabled ? offer->BelongsTo(world) : isPaidFor;
    if (!stays) records.Remove(records[i]);
  }
  for (auto& offer : offers_.ShopOffers()) {
    // An offer gets its record in one scope only, the one that ChangeOfferState will look in.
    if (!offer->IsEnabledIn(world) || offer->isUniversal != (scope == Scope::Universe)) continue;
    // A record that exists keeps its state and its contents, even if the definition has changed
    // since.
    if (records.Find(offer->identifier)) continue;
    PersistentShopOfferData& record =
        records.Add({offer->identifier, int(NotOffered), {}, offer->offerActivationDuration});
    for (const OfferContentData& content : offer->offerContents) record.contentTypesInOffer.Add(content);
  }
}

int ShopOfferController::PurchasesOf(const std::string& offer) const {
  return int(std::ranges::count(universeState_.storePurchasesData, offer, &PersistentPendingPurchaseData::offerID));
}

/// Its contents may then stand nowhere else.
bool ShopOfferController::WaitsForItsClaim(const PersistentShopOfferData& record) const {
  const auto& unclaimed = universeState_.pendingPurchasedItemsData;
  return std::ranges::count(unclaimed, record.identifier, &PersistentPendingPurchaseData::offerID) > 0;
}

void ShopOfferController::EndWhatHasRunOut(Records<PersistentShopOfferData>& records) {
  const std::vector<EventInfo> timers = savedTimers_.GetSavedTimers();
  for (PersistentShopOfferData& record : records) {
    const auto state = ShopOfferState(record.state);
    // It was claimed while it was not on sale, so nobody led it on.
    if (state == IsPurchased && !WaitsForItsClaim(record)) record.state = int(Over);
    // The other states have no timer, so time cannot end them. A purchase that still waits for its
    // claim stays as it is.
    if (state != Offered && state != IsActive) continue;
    // If 2 purchases were counted when it was offered and there are 3 now, it was bought in the
    // meantime. A negative count skips this test.
    if (state == Offered && record.purchasesBefore >= 0 && PurchasesOf(record.identifier) > record.purchasesBefore &&
        !WaitsForItsClaim(record)) {
      record.state = int(Over);  // it was approved and claimed while he was in another restaurant
      continue;
    }
    auto timer =
        std::ranges::find(timers, Keys::GenerateOfferEventKey(record.identifier, state), &EventInfo::Identifier);
    // A missing timer counts as one that has run out, so that no offer stays offered or active
    // without an end.
    if (timer == timers.end() || timer->InvocationTime <= clock_.steadyUtc())
      record.state = int(state == Offered ? TimedOut : Over);
  }
}

// Afterwards

void ShopOfferController::ChangeOfferState(const std::string& identifier, ShopOfferState state,
                                           const std::string& timelineEventKey) {
  const SingleShopOfferData* offer = offers_.Find(identifier);
  // An unknown offer falls to the world's records here, but the check below throws for it in any
  // case.
  auto& records = offer && offer->isUniversal ? universeState_.persistentShopOfferData : state_.persistentShopOfferData;
  auto record = records.Find(identifier);
  if (!offer || !record)
    throw std::invalid_argument("Offer '" + identifier + "' does not exist in persistent shop offer data");

  // Counted anew at each offering, so that purchases from an earlier round do not pass for one of
  // this round.
  if (state == Offered) record->purchasesBefore = PurchasesOf(identifier);
  // The state comes first, so that the end of the old timer means nothing any more.
  const auto oldState = ShopOfferState(std::exchange(record->state, int(state)));
  EndTimer(Keys::GenerateOfferEventKey(identifier, oldState));
  // An instant offer gets no timer for IsActive; whoever activates it must lead it on to Over.
  if (state == Offered || (state == IsActive && !offer->isInstant)) BeginTimer(*offer, state, timelineEventKey);
  signals_.fire(ShopOfferStateChangedEvent{identifier, oldState, state});
}

void ShopOfferController::BeginTimer(const SingleShopOfferData& offer, ShopOfferState state,
                                     const std::string& timelineEventKey) {
  using namespace std::chrono;
  // Durations are given in hours and may be fractions: 1.5 becomes 5400 seconds.
  const duration<double, hours::period> given(state == Offered ? offer.offerDuration : offer.offerActivationDuration);
  // Only the offering follows the timer of the event. Once active, the offer of an event has its
  // own duration like the others.
  const seconds length =
      state == Offered && offer.isEvent ? TimeLeft(trackers_, timelineEventKey) : round<seconds>(given);
  const std::string key = Keys::GenerateOfferEventKey(offer.identifier, state);
  // One that is due at once would end the state before anybody has heard that it began.
  timers_.RegisterPersistentEvent(key, std::max(length, seconds(1)), key, "ShopOffer", {}, offer.isUniversal);
}

// Ends a timer by making it due, not by removing it. With 90.7 seconds left TimeLeft says 90, and
// taking off 91 puts the end in the past; without the extra second 0.7 would remain.
void ShopOfferController::EndTimer(const std::string& key) {
  if (manipulator_.IsPersistentEventRunning(key))
    manipulator_.ReducePersistentEventTime(key, TimeLeft(trackers_, key) + std::chrono::seconds(1));
}

}  // namespace ladle::world
