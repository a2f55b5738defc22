#pragma once
#include <map>
#include <string>

#include "game/boosts/restaurant_boost_offer_manager.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
namespace zeph::inline logging {
class IZephLogger;
}
}  // namespace ladle

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
class ProductAccessor;
class ProductContextAccessor;
class ProductLineContextAccessor;
}  // namespace accessors

inline namespace systems {

class ITimeline;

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
