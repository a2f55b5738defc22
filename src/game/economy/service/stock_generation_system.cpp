/*
 * Keeps a timeline event for each started product, whose callback fires ProductCutSignal. The
 * constructor listens for unlocks and upgrades, which start an event or change its time;
 * Initialize adds the stock and boost listeners and starts the products that are unlocked already.
 * A change of stock pauses or resumes the event, and the cutter boost applies its coefficient to
 * all that are in the map. The handlers find their events through activeTimerEvents_.
 */
#include "game/economy/service/stock_generation_system.hpp"

#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

StockGenerationSystem::StockGenerationSystem(ProductContextAccessor& products, ProductLineContextAccessor& lines,
                                             const BoostContextAccessor& boosts,
                                             RestaurantBoostOfferManager& boostOffers, ITimeline& timeline,
                                             SignalBus& signals, zeph::IZephLogger& logger)
    : products_(products),
      lines_(lines),
      boosts_(boosts),
      boostOffers_(boostOffers),
      timeline_(timeline),
      signals_(signals),
      logger_(logger) {
  listening_ += signals.on<ProductUnlockedEvent>(
      [this](const ProductUnlockedEvent& event) { StartProcessForProduct(event.ProductIdentifier); });
  listening_ += signals.on<ProductUpgradeEvent>(
      [this](const ProductUpgradeEvent& event) { UpdateProductTimerEvent(event.ProductIdentifier); });
}

void StockGenerationSystem::Initialize() {
  products_.ForAllProductAccessors([this](ProductAccessor& product) {
    listening_ += product.RegisterToStockChange([this](const std::string& changed) { StockChangeHappened(changed); });
  });
  // Only these two states are asked for, which is why StateStarted can treat whatever is not
  // BoostDeactivating as an active boost.
  listening_ +=
      boostOffers_.RegisterToCutterBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
  lines_.ForAllProductLineAccessors([this](ProductLineAccessor& line) {
    for (auto& product : line.ProducedProducts())  // one whose timer ended in an absence has just been started
      if (products_.Get(product).IsUnlocked() && !activeTimerEvents_.contains(product)) StartProcessForProduct(product);
  });
}

void StockGenerationSystem::StartProcessForProduct(const std::string& product) {
  if (activeTimerEvents_.contains(product))
    return logger_.E("Attempted to start stock process for product but it was already started before.");
  // A production of 12 gives a time of 5, so a higher production shortens it. The callback holds
  // its own copy of product, since the caller's string may be gone when it runs.
  activeTimerEvents_[product] =
      timeline_.AddEvent(60 / products_.Get(product).GetCurrentProduction(), true,
                         [this, product] { signals_.fire(ProductCutSignal{product}); }, {TimerStopPurpose::OnPause});
}

void StockGenerationSystem::UpdateProductTimerEvent(const std::string& product) {
  auto timer = activeTimerEvents_.find(product);
  // The event is changed under the id it has, so the map needs no new entry.
  if (timer != activeTimerEvents_.end())
    return timeline_.UpdateEventTime(timer->second, 60 / products_.Get(product).GetCurrentProduction());
  logger_.W("Attempted to update stock process for product but it hasnt been started yet. Starting it...");
  StartProcessForProduct(product);
}

void StockGenerationSystem::StockChangeHappened(const std::string& product) {
  auto timer = activeTimerEvents_.find(product);
  // Stock may change for a product that has no timer, and then there is nothing to pause or
  // resume.
  if (timer == activeTimerEvents_.end()) return;
  ProductAccessor& accessor = products_.Get(product);
  // With a maximum of 20, the timer pauses at 20 and resumes at 19.
  if (accessor.OwnedAmount() < accessor.GetCurrentMaxStock())
    timeline_.ContinuousResume(timer->second);
  else
    timeline_.ContinuousPause(timer->second);
}

void StockGenerationSystem::StateStarted(BoostStateEnum state, const CutterBoostData&) {
  for (auto& [product, timer] : activeTimerEvents_) {
    if (state == BoostStateEnum::BoostDeactivating) {
      timeline_.RemoveBoostForEvent(timer);
      continue;
    }
    float coefficient = boosts_.BoostedCutterCoeff();
    // A coefficient of 0.05 is logged and passed on as 1, while 0.5 goes through as it is.
    if (coefficient <= 0.1f) {
      logger_.W("BoostsEconomicData.BoostedCutterCuttingSpeedCoeff is: " + toText(coefficient) + "| This is too low.");
      coefficient = 1;
    }
    timeline_.AddBoostForEvent(timer, coefficient);
  }
}

}  // namespace ladle::world
