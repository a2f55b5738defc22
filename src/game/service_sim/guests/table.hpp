#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/orders/service.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Serves one party at a time: seats it, calls a waiter, hands him the order, takes the dishes, has the meal paid and
/// empties itself. A locked table is hidden and takes nobody; it opens by itself when it has been bought.
class Table : public Component, public zeph::IRegistryIdentityProvider {
 public:
  // For its manager, in this order
  void Initialize(bool unlocked);
  /// Told once that it is open: whether it was bought just now.
  Subscription RegisterToUnlock(std::function<void(bool realUnlock)> callback) {
    return unlocked_.add(std::move(callback));
  }
  virtual void SetId(int id);
  /// Shows it, and opens its spot for decorating. One that was just bought drops into the room.
  Task<> UnlockTable(bool realUnlock, CancelToken token);
  bool IsTableUnlocked() const;
  Task<std::string> GetIdentifier(CancelToken token) override;

  // For guests
  bool VIP() const { return vip_; }
  Ref<Object> Entrance() const { return customerPoint_; }
  bool IsReserved() const { return bool(currentCustomer_); }
  bool TryReserve(Customer& customer);
  /// Seats the party and yields the waiter who comes for its order; none for a stranger, or when cancelled.
  Task<IOrderTaker*> Assign(CancelToken token, Ref<Customer> customer);
  /// Turns the dishes round for one who tastes both, and back.
  Task<> SwapPlates(CancelToken token);
  void TurnTableBack();

  // For waiters
  Ref<Object> WaiterPoint() const { return waiterPoint_; }
  /// Ends after his order time, when he has been assigned the order.
  Task<> GetOrder(CancelToken token, IOrderTaker* waiter);
  void OrderOnTheMove();
  /// When the token is cancelled the meal never ends.
  void ServeOrder(IServedOrder& order, CancelToken token);

 protected:
  DESCRIBED(Table);
  virtual void UpdateStatus();
  /// The party has sat down.
  virtual void SetBriefcasePosition() {}
  virtual Task<> Eat(Ref<IServedOrder> order, CancelToken token);
  /// Has these paid for.
  virtual void Cash(const FoodList& foods);
  /// The share of the order that was eaten.
  void EmptyTable(float successRatio);
  /// With sound and confetti.
  void CelebratePayment();
  /// People walk round it from four frames on.
  Task<> UpdateGraph();

  int identifier_ = 0;
  bool isOpened_ = false;
  Ref<Customer> currentCustomer_;
  Ref<Object> platePoint_;
  Cashier* cashier_ = nullptr;
  TablesContextAccessor* tables_ = nullptr;

 private:
  void SetShown(bool isShown);
  void SitCustomersDown();
  Task<> UpdateGraphLater();
  Task<> SendAwayHungry();
  void TurnPlates(float yaw);

  Ref<Object> waiterPoint_, customerPoint_, chair1_, chair2_, platePoint1_, platePoint2_, confetti_;
  float tableSwapDuration_ = 0.5f;
  Ease tableSwapEase_ = Ease::InOutSine;
  float plateSwappedForGourmetRotation_ = 180, plateReturnedFromGourmetRotation_ = 0;
  bool vip_ = false;
  Ref<zeph::ZephAudioSource> cashOrderAudioSource_;
  Ref<Animator> unlockAnimator_;  // holds all that is seen of it, and begins by dropping that
  Ref<Object> unlockEffect_;      // switched on when it has landed
  float dropTime_ = 0.25f;

  CustomerQueue* queue_ = nullptr;
  IWaiterDispatcher* waiters_ = nullptr;
  UnlockAccessor* unlocks_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  SignalBus* bus_ = nullptr;
  Completion<IOrderTaker*> waiterCame_;
  std::function<void()> emptiedCallback_;
  Event<bool> unlocked_;
  Subscriptions listening_;
  WANTS(Table, queue_, cashier_, tables_, maybe(waiters_), unlocks_, maybe(decorationMode_), bus_);
};

}  // namespace ladle::world
