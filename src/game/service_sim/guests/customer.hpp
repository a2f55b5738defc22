#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/object.hpp"
#include "foundation/assets/addressable_di_pool.hpp"
#include "foundation/audio/forward.hpp"
#include "game/agents/agent.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/service_sim/orders/order.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/completion.hpp"

namespace ladle::world {

class PartyFormation;

/// A party of guests: it walks as one, sits at one table and orders a food for each of its people. A behaviour leads it
/// through its visit, and its table tells it what it gets. Ordinary ones are pairs from the spawner's pool.
class Customer : public Agent, public IJukeboxBoostOfferListener {
 public:
  enum class DummyInit { No, Yes };
  using Points = std::vector<Ref<Object>>;

  INJECT(Customer, (CustomerQueue & queue, Named<std::vector<Object*>, "ExitPoints"> exits,
                    Named<std::vector<Object*>, "RestaurantExitPoints"> restaurantExits,
                    Named<std::vector<Object*>, "QueueIsFullExitPoints"> queueFullExits, OrderCreator& orderCreator,
                    SignalBus& bus, RestaurantBoostOfferManager& offers, zeph::AddressableDiPool<Customer>& pool,
                    CustomerAccessor& accessor, zeph::IZephLogger& logger));

  CustomerType Type() const { return type_; }
  const std::vector<CustomerModel*>& Models() const { return models_; }

  // In and out of the pool
  /// Begins a visit, as other people. A dummy goes back at once: it is only there to have been made.
  void Regenerate(const glm::vec3& initialPos, DummyInit dummyInit);
  bool IsDummy() const { return dummyInit_ == DummyInit::Yes; }
  /// Shrinks away, so that nobody sees it go out like a light.
  Task<> Vanish();
  void Destroy();
  Event<> Reborn;

  // Its ways
  CustomerQueue& Queue() const { return *queue_; }
  Ref<Object> ExitPoint() const { return exitPoint_; }
  const Points& RestaurantExits() const { return restaurantExits_; }
  const Points& QueueFullExitPoints() const { return queueFullExits_; }
  bool ShouldGoQueueDirectly() const;
  /// Called by the line, with its new place.
  Event<Ref<Object>> MoveInQueue;

  void StartWalking();
  /// Stands still, if it is waiting for a table.
  void Wait();
  void RandomizeIdleAnimation();

  // The table
  virtual void SetTable(Table& table);
  Ref<Table> GetTable() const { return table_; }
  /// From now on it is waiting for one.
  Completion<> WaitForTable();
  void SitOnTable();
  bool OnTable() const { return onTable_; }
  /// The order is there at once; none when the menu is empty.
  Task<> GiveOrder(float orderTime);
  const std::shared_ptr<world::Order>& Order() const { return order_; }
  void PrepareForFood();
  /// There is nothing to eat.
  void FoodReady(float eatingTime);
  /// An entry for each person, empty for one who gets nothing.
  virtual Task<> FoodReady(float eatingTime, FoodList foods, Ref<Table> table, CancelToken token);
  /// Reached with either of these.
  Completion<> FoodCame() const { return foodCame_; }
  /// How long it stays then.
  float StayingTime() const { return eatingTime_ > 0 ? eatingTime_ : AngryDelayTime; }
  void ShowEmoji(float successRatio);
  void LeaveRestaurant();

  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 protected:
  static constexpr int foodsOfAnOrder = 2;

  DESCRIBED(Customer);
  virtual void OnStart() {}
  /// Forgets the last visit's table and food.
  void ResetVisit();
  void SetFoodReady(float eatingTime);
  void ForEachModel(void (CustomerModel::*act)());

  CustomerType type_ = CustomerType::NORMAL;
  Ref<Object> exitPoint_;
  SignalBus* bus_ = nullptr;

 private:
  void started() final;
  void ResetCustomer();
  Task<> InitializeBehaviourAgent();

  std::string wardrobe_;  // none: its people stay as they are
  bool shouldGoQueueDirectly_ = false;
  Ref<zeph::ZephAudioSource> angryAudioSource_;
  float AngryDelayTime = 2;

  CustomerQueue* queue_ = nullptr;
  Points restaurantExits_, queueFullExits_;
  OrderCreator* orderCreator_ = nullptr;
  RestaurantBoostOfferManager* offers_ = nullptr;
  zeph::AddressableDiPool<Customer>* ownPool_ = nullptr;
  CustomerAccessor* accessor_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  std::vector<CustomerModel*> models_;
  Ref<CustomerWorldUIShower> uiShower_;
  PartyFormation* formation_ = nullptr;

  DummyInit dummyInit_ = DummyInit::No;
  bool createdBefore_ = false, stopped_ = true, waitingForTable_ = false, onTable_ = false, musicPlaying_ = false;
  Ref<Table> table_;
  std::shared_ptr<world::Order> order_;
  float eatingTime_ = 0;
  Completion<> tableCame_, foodCame_;
  Subscription jukebox_;
};

}  // namespace ladle::world
