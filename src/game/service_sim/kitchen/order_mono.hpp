#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/assets/addressable_di_pool.hpp"
#include "foundation/audio/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/service_sim/kitchen/forward.hpp"
#include "game/service_sim/kitchen/order_models.hpp"
#include "game/service_sim/orders/service.hpp"
#include "game/world_core/forward.hpp"

namespace ladle::world {

/// The order that one sees, from the pass to the table: a tray and a plate for each food, and the dish as soon as it
/// is cooked; or the pack of a delivery. It follows the foods, sets the order's status by theirs, and tells of both.
class OrderMono final : public Component, public IServedOrder {
 public:
  INJECT(OrderMono,
         (zeph::AddressableDiPool<TrayModel> & trayPool, zeph::AddressableDiPool<DeliveryPackModel>& deliveryPool,
          Owned<zeph::ITrackableAssetProvider> assets, const IVisualAccessor& visuals, RecipeContextAccessor& recipes,
          SignalBus& signals, OrderManager& orders, OrderMonoPool& ownPool));

  /// None while it lies in its pool.
  const std::shared_ptr<world::Order>& Order() const { return order_; }
  bool IsDelivery() const { return order_->IsDelivery; }
  bool IsCompleted() const { return order_ && order_->IsCompleted(); }

  void ClosePlateShadows();
  void OpenPlateShadows();

  Object& GetObject() const override { return object(); }
  FoodList GetPreparedFoods() const override { return order_->GetPreparedFoods(); }
  void PlaceFoodsOnTable(Object& platePoint1, Object& platePoint2) override;
  void BreakPlate() override;
  /// Back to its pool.
  void Destroy() override;

 private:
  friend class OrderMonoPool;
  DESCRIBED(OrderMono);
  void created() override;
  void ResetOrder(std::shared_ptr<world::Order> order, std::function<void()> completedCallback);
  void Dispose();

  void FoodStatusUpdated();
  void Announce(std::size_t food);
  Task<> ResetTrayOrder(CancelToken token);
  Task<> ResetDeliveryOrder(CancelToken token);
  Task<Object*> PutOnTray(std::size_t food, std::string address, CancelToken token);
  Task<> LoadPlate(std::size_t food, CancelToken token);
  Task<> LoadFood(std::size_t food, CancelToken token);
  RecipeAccessor& RecipeOf(std::size_t food) const;

  std::vector<Ref<Object>> modelParents_;  // where the trays stand, by food
  Ref<DeliveryWorldUIShowerView> deliveryUI_;
  Ref<zeph::ZephAudioPlayer> deliveryClaimedAudioPlayer_;
  float lerpDuration_ = 0.4f;  // of the way onto the table

  zeph::AddressableDiPool<TrayModel>* trayPool_ = nullptr;
  zeph::AddressableDiPool<DeliveryPackModel>* deliveryPool_ = nullptr;
  std::string trayAddress_, deliveryAddress_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  RecipeContextAccessor* recipes_ = nullptr;
  SignalBus* signals_ = nullptr;
  Ref<OrderManager> orders_;
  Ref<OrderMonoPool> ownPool_;
  std::vector<glm::vec3> originalLocalPoints_;

  // Of the present order
  std::shared_ptr<world::Order> order_;
  std::function<void()> completedCallback_;
  CancelSource showing_;
  std::vector<bool> isAnnounced_;  // by food
  std::vector<Ref<TrayModel>> trayModels_;
  std::vector<Ref<Object>> foodObjects_;  // plates and dishes
  Ref<DeliveryPackModel> deliveryModel_;
};

/// Lends OrderMonos. Idle ones lie below its object, and so do idle trays and packs.
class OrderMonoPool final : public Component {
 public:
  /// The callback hears when nothing is left to cook.
  OrderMono& Spawn(std::shared_ptr<Order> order, std::function<void()> completedCallback);
  void Despawn(OrderMono& view);
  int Lent() const { return made_ - int(idle_.size()); }

 private:
  DESCRIBED(OrderMonoPool);
  void started() override;
  void Grow();

  std::string orderPrefab_;
  int initialSize_ = 4;

  Prefabs* prefabs_ = nullptr;
  std::vector<Ref<OrderMono>> idle_;
  int made_ = 0;
  WANTS(OrderMonoPool, prefabs_);
};

}  // namespace ladle::world
