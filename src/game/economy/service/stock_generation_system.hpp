#pragma once
#include <map>
#include <string>

#include "foundation/forward.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}  // namespace accessors

inline namespace systems {

/// Tells the product lines when to cut the next unit of each product: as often as its level allows, and only while
/// there is room in the stock.
class StockGenerationSystem final : public IInitializable, public ICutterBoostOfferListener {
 public:
  INJECTED(StockGenerationSystem, (ProductContextAccessor & products, ProductLineContextAccessor& lines,
                                   const BoostContextAccessor& boosts, RestaurantBoostOfferManager& boostOffers,
                                   ITimeline& timeline, SignalBus& signals, zeph::IZephLogger& logger));

  void Initialize() override;
  void StateStarted(BoostStateEnum state, const CutterBoostData& boostData) override;

 private:
  void StartProcessForProduct(const std::string& product);
  void UpdateProductTimerEvent(const std::string& product);
  void StockChangeHappened(const std::string& product);

  ProductContextAccessor& products_;
  ProductLineContextAccessor& lines_;
  const BoostContextAccessor& boosts_;
  RestaurantBoostOfferManager& boostOffers_;
  ITimeline& timeline_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  std::map<std::string, int> activeTimerEvents_;  // by product
  Subscriptions listening_;
};

}  // namespace systems

}  // namespace ladle::world
