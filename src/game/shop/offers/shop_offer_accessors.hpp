#pragma once
#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/offers/data/shop_offers_data.hpp"
#include "game/shop/offers/forward.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/manager_market.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One offer of this world: what it is, how it stands, and how long that lasts.
class ShopOfferAccessor final : public IPersistentEventRealizer {
 public:
  INJECTED(ShopOfferAccessor,
           (std::string identifier, const ShopOffersData& offers, const PersistentUniverseStateData& universeState,
            const PersistentStateData& state, IShopOfferController& controller,
            TimelineEventSystem::ITimelineEventTrackerHandler& trackers));

  // What it is
  const std::string& Identifier() const { return data_.identifier; }
  const SingleShopOfferData& Definition() const { return data_; }
  std::vector<ShopOfferContentWrapper> Contents() const;
  bool HasContent(ShopContentType type) const;
  /// Both hold something of which the player has one offer at a time.
  bool IsOfSameTypeAs(const ShopOfferAccessor& other) const;

  // How it stands
  ShopOfferState OfferState() const { return ShopOfferState(record_->state); }
  bool IsOffered() const { return OfferState() == ShopOfferState::Offered; }
  bool IsOfferedOrNonInstantActive() const;
  /// Throws unless IsOfferedOrNonInstantActive().
  std::chrono::seconds GetRemainingTime() const;
  /// Calls back at once and twice a second while it stays in the state; never if it is in another now.
  Subscription RegisterToRemainingTimeChange(ShopOfferState state, TimelineEventSystem::TimelineTick callback) const;

  // For the ShopOfferManager
  void AttemptChangeState(ShopOfferState state, const std::string& timelineEventKey);
  /// The time of the state that it is in has run out.
  Event<>& TimerOver() { return timerOver_; }
  bool RealizeEvent(const EventInfo& info) override;

 private:
  std::string TimerKey() const;

  const SingleShopOfferData& data_;
  std::shared_ptr<const PersistentShopOfferData> record_;
  IShopOfferController& controller_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  Event<> timerOver_;
};

/// The offers that are enabled in this world, in their order, and the limits that hold between them.
class ShopOfferContextAccessor final : public IOfferCatalogue,
                                       public IManagerMarket,
                                       public IInitializable,
                                       public IDisposable {
 public:
  static constexpr int SimultaneousOfferedOfferLimit = 3;
  using Offers = std::vector<ShopOfferAccessor*>;

  INJECTED(ShopOfferContextAccessor, (Factory<ShopOfferAccessor, std::string> make, const ShopOffersData& offers,
                                      IPersistentTimelineRealizationRegistry& timers,
                                      const universe::IWorldManager& world, zeph::IZephLogger& logger));

  /// After the controller has made the records.
  void Initialize() override;
  void Dispose() override;

  Offers GetAllEnabledOfferAccessors() const;
  Offers GetAllOfferedOffers() const;
  std::vector<Offer> OffersOfThisWorld() override;
  bool SellsManagers() const override;
  /// Absent for one that is not enabled here.
  ShopOfferAccessor* GetAccessor(const std::string& identifier) const;
  /// The offer in the place of that name, or else the offer of that name. Absent when it is not enabled here; throws
  /// when no world has it.
  ShopOfferAccessor* GetAccessorFromTriggerId(const std::string& triggerIdentifier) const;
  /// The name of the place in which the offer is enabled, if there is one.
  std::optional<std::string> OfferIdToTriggerId(const std::string& identifier) const;

  /// A fourth is still admitted.
  bool SimultaneousOfferLimitSurpassed() const { return GetAllOfferedOffers().size() > SimultaneousOfferedOfferLimit; }
  bool HasActiveOfferOfSameType(const ShopOfferAccessor& offer) const;
  /// The others.
  Offers GetOffersAtStateOfSameType(const ShopOfferAccessor& offer, const std::vector<ShopOfferState>& states) const;

 private:
  Offers Where(const std::function<bool(const ShopOfferAccessor&)>& holds) const;

  Factory<ShopOfferAccessor, std::string> make_;
  const ShopOffersData& offers_;
  IPersistentTimelineRealizationRegistry& timers_;
  const universe::IWorldManager& world_;
  zeph::IZephLogger& logger_;
  std::vector<Owned<ShopOfferAccessor>> accessors_;
  bool isListening_ = false;
};

}  // namespace ladle::world::inline accessors
