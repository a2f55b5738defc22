#pragma once
#include <functional>
#include <string>

#include "foundation/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace accessors {
class RevenueBoostAccessor;
}  // namespace accessors

inline namespace systems {

class RestaurantManagerSystem;

enum class ProductKind { SingleCurrency, MultiContent };

enum class Realization {
  NothingGranted,  // and nothing changed, so it may be tried again
  Granted,         // but not on the disk yet; the next save brings it there
  GrantedAndSaved,
};

/// The one place where the contents of a product enter the game.
class IPurchaseRealizer {
 public:
  virtual ~IPurchaseRealizer() = default;
  /// Grants all or nothing, inside the call, and then saves. `onGranted` runs between the two: what it changes is in
  /// the same save as the goods. Never throws.
  virtual Task<Realization> RealizePurchase(std::string productId, ProductKind kind,
                                            std::function<void()> onGranted) = 0;
};

class PurchaseRealizerSystem final : public Lifetime, public IPurchaseRealizer {
 public:
  INJECTED(PurchaseRealizerSystem,
           (ICurrencyController & currencies, const EconomyContextAccessor& economy, const ShopMappingAccessor& mapping,
            RestaurantManagerSystem& manager, RevenueBoostAccessor& revenueBoost, universe::IWorldManager& world,
            zeph::IZephLogger& logger));

  Task<Realization> RealizePurchase(std::string productId, ProductKind kind, std::function<void()> onGranted) override;

 private:
  bool CanBeGranted(const ShopOfferContentWrapper& content) const;
  /// Answers what it was, for the log.
  std::string Grant(const ShopOfferContentWrapper& content);
  void Attempt(const std::function<void()>& step);

  ICurrencyController& currencies_;
  const EconomyContextAccessor& economy_;
  const ShopMappingAccessor& mapping_;
  RestaurantManagerSystem& manager_;
  RevenueBoostAccessor& revenueBoost_;
  universe::IWorldManager& world_;
  zeph::IZephLogger& logger_;
};

}  // namespace systems

}  // namespace ladle::world
