#pragma once
#include <chrono>
#include <string>

#include "game/data/forward.hpp"
#include "game/data/values/records.hpp"
#include "game/shop/offers/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// An offer has a timer while it is offered, and one while it is active: "SHOP_OFFER@20@Starter".
struct ShopOfferTimerEventKeyGenerator {
  static std::string GenerateOfferEventKey(const std::string& identifier, ShopOfferState state);
};

/// Until a timer ends, in whole seconds; zero when there is none.
std::chrono::seconds TimeLeft(TimelineEventSystem::ITimelineEventTrackerHandler& trackers, const std::string& key);

inline namespace controllers {

class IShopOfferController {
 public:
  virtual ~IShopOfferController() = default;
  /// Ends the timer of the old state and begins that of the new one. The offer of an event is offered for as long as
  /// the timer `timelineEventKey` has left. Throws for an offer that has no record. It does not save.
  virtual void ChangeOfferState(const std::string& identifier, ShopOfferState state,
                                const std::string& timelineEventKey) = 0;
};

/// The only writer of the offers' records. Those of universal offers lie in the universe's save, with their timers.
class ShopOfferController final : public IShopOfferController, public IInitializable {
 public:
  INJECTED(ShopOfferController,
           (const ShopOffersData& offers, PersistentUniverseStateData& universeState, PersistentStateData& state,
            IPersistentTimelineEventManager& timers, IPersistentTimelineEventManipulator& manipulator,
            const IPersistentEventSaver& savedTimers, TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
            const Clock& clock, const universe::IWorldManager& world, SignalBus& signals));

  /// Brings the records in line with the offers there are, and their states with the time that has passed. Nobody is
  /// told of that.
  void Initialize() override;
  void ChangeOfferState(const std::string& identifier, ShopOfferState state,
                        const std::string& timelineEventKey) override;

 private:
  enum class Scope { Universe, World };
  void MendRecords(Records<PersistentShopOfferData>& records, Scope scope);
  int PurchasesOf(const std::string& offer) const;
  bool WaitsForItsClaim(const PersistentShopOfferData& record) const;
  void EndWhatHasRunOut(Records<PersistentShopOfferData>& records);
  void BeginTimer(const SingleShopOfferData& offer, ShopOfferState state, const std::string& timelineEventKey);
  void EndTimer(const std::string& key);

  const ShopOffersData& offers_;
  PersistentUniverseStateData& universeState_;
  PersistentStateData& state_;
  IPersistentTimelineEventManager& timers_;
  IPersistentTimelineEventManipulator& manipulator_;
  const IPersistentEventSaver& savedTimers_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  const Clock& clock_;
  const universe::IWorldManager& world_;
  SignalBus& signals_;
};

}  // namespace controllers

}  // namespace ladle::world
