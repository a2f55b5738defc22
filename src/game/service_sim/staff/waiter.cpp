/*
 * Holds a waiter's state and carries out the single steps of his work, while his behaviour decides
 * when each is due. Being assigned a table or an order point starts a job and tells the behaviour,
 * which calls WalkWithOrder, TakeOrder and GiveOrder, or PickOrderUp and ServeOrderToTable. Both
 * paths end in SetToEmpty, which frees him for the next job. Changes of the jukebox boost arrive
 * apart from this and alter his speed, look and behaviour.
 */
#include "game/service_sim/staff/waiter.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "foundation/logging/logger.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/production/signs/circle_progress_ui_view.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/kitchen/order_mono.hpp"
#include "game/service_sim/staff/waiter_behaviour.hpp"
#include "game/service_sim/staff/waiter_dispatcher.hpp"
#include "game/service_sim/staff/waiter_table.hpp"

namespace ladle::world {

FIELDS_OF(Waiter, SingleAgent, sign_, platePoint_, orderObject_, pen_, notepad_, speedParameter_, speedChangeLerpTime_)

void Waiter::Inject(WaiterTable& waiterTable, WaiterDispatcher& dispatcher, OrderTable& orderTable,
                    OrderManager& orders, WorkersContextAccessor& workers, BoostContextAccessor& boosts,
                    SignalBus& signals, RestaurantBoostOfferManager& offers, zeph::IZephLogger& logger) {
  waiterTable_ = waiterTable;
  dispatcher_ = &dispatcher;
  orderTable_ = orderTable;
  orders_ = orders;
  workers_ = &workers;
  boosts_ = &boosts;
  signals_ = &signals;
  offers_ = &offers;
  logger_ = &logger;
}

void Waiter::SetWaiter(int id, Jukebox jukebox) {
  id_ = id;
  jukebox_ = jukebox;
  const Object& spawnPoint = waiterTable_->SpawnPoint(id);
  object().setPosition(spawnPoint.position());
  object().setRotation(spawnPoint.rotation());
}

void Waiter::started() {
  SetSpeed(workers_->GetWaiterWalkSpeed(), 1);
  orderTable_->RegisterWaiter(*this);
  // The dispatcher may hand him a table at once, before behaviour_ exists. AssignNewTable then
  // only stores it, and the behaviour finds it on its first run.
  dispatcher_->RegisterNewWaiter(*this);
  behaviour_ = makeBehaviour<WaiterBehaviour>(*this, *waiterTable_);
  need<BehaviourAgent>(object()).AddNewBehaviour(behaviour_, InterruptionType::ForceInterrupt);
  // SetJukebox calls into behaviour_, so this and the subscription below must come after it is
  // made.
  if (jukebox_ == Jukebox::Playing) SetJukebox(jukebox_);
  listening_ = offers_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
}

void Waiter::destroyed() {
  // Boost news ends first, so that none can start a new run on a behaviour that is being stopped.
  // behaviour_ is still null if he goes before started has run.
  listening_.end();
  if (behaviour_) behaviour_->StopBehaviour();
}

// Jobs

bool Waiter::IsAvailable() const {
  return !currentTable_ && !currentOrderPoint_;
}

Table* Waiter::CurrentTable() const {
  return currentTable_.get();
}

void Waiter::AssignNewTable(Table& table) {
  if (!IsAvailable()) return logger_->E("Tried to assign table while waiter is not available!");
  currentTable_ = table;
  if (behaviour_) behaviour_->NewJob();
}

void Waiter::AssignNewOrderDelivery(OrderPoint& orderPoint) {
  if (!IsAvailable()) return logger_->E("Tried to assign order delivery while waiter is not available!");
  currentOrderPoint_ = orderPoint;
  if (behaviour_) behaviour_->NewJob();
}

void Waiter::AskForNewJob() {
  if (!orderTable_->AskForWaitingService(*this)) dispatcher_->AskForWaitingTable(*this);
}

// Emptying the table and the order point is what makes IsAvailable true, so it comes last in a
// job, after their last use.
void Waiter::SetToEmpty() {
  currentTable_ = nullptr;
  currentOrderPoint_ = nullptr;
  orderToKitchen_ = nullptr;
  orderMono_ = nullptr;
}

// Taking an order

float Waiter::OrderTime() const {
  return workers_->GetWaiterTakeOrderTime();
}

void Waiter::WalkWithOrder() {
  GetAnimatorManager().SetTrigger("WalkWithOrder");
  orderObject_->setActive(true);
}

void Waiter::TakeOrder() {
  GetAnimatorManager().SetTrigger("TakeOrder");
  orderObject_->setActive(false);
  notepad_->setActive(true);
  pen_->setActive(true);
  sign_->StartProgressUI(OrderTime());
}

void Waiter::GiveOrder() {
  GetAnimatorManager().SetTrigger("Idle");
  notepad_->setActive(false);
  pen_->setActive(false);
  // He still counts as busy here, so nothing that the new order sets off can give him another job
  // before SetToEmpty. Without an order nothing is sent, but he is freed all the same.
  if (orderToKitchen_) orders_->AddNewOrder(orderToKitchen_);
  SetToEmpty();
}

// Carrying one

Object* Waiter::PickOrderUp() {
  orderMono_ = currentOrderPoint_->PickUpOrder();
  if (!orderMono_) {
    SetToEmpty();
    return nullptr;
  }
  orderMono_->ClosePlateShadows();
  GetAnimatorManager().SetTrigger("WalkWithFood");
  // Stays locked until ServeOrderToTable, which unlocks before it sets its own trigger.
  GetAnimatorManager().LockAnimation(true);

  constexpr double lifting = 0.2;
  Object& tray = orderMono_->object();
  // Once the plate point is the parent, local zero is the plate point itself. The tweens are not
  // awaited, so he can set off while the tray is still rising.
  tray.setParent(platePoint_.get());
  moveLocalTo(tray, {0, 0, 0}, lifting);
  turnLocalTo(tray, {0, 0, 0}, lifting);

  // The destination comes from the order on the tray: currentTable_ is empty during a delivery.
  Table& table = *orderMono_->Order()->Table;
  table.OrderOnTheMove();
  return table.WaiterPoint().get();
}

void Waiter::ServeOrderToTable() {
  GetAnimatorManager().LockAnimation(false);
  GetAnimatorManager().SetTrigger("Idle");
  auto order = orderMono_->Order();
  // The status is set before the event goes out, so listeners already see Delivered.
  order->Status = OrderStatus::Delivered;
  order->FireOrderUpdateEvent(*signals_);

  // Level, however he leaned at this moment.
  Object& tray = orderMono_->object();
  tray.setRotation(object().rotation());
  order->Table->ServeOrder(*orderMono_, token());
  SetToEmpty();
}

// The jukebox

void Waiter::Dance() {
  GetAnimatorManager().SetTrigger("Dance");
}

// Only two states are subscribed to, so whatever is not BoostActive is BoostDeactivating.
void Waiter::StateStarted(BoostStateEnum state, const JukeboxBoostData&) {
  SetJukebox(state == BoostStateEnum::BoostActive ? Jukebox::Playing : Jukebox::Silent);
}

void Waiter::SetJukebox(Jukebox jukebox) {
  bool isPlaying = jukebox == Jukebox::Playing;
  float pace = isPlaying ? boosts_->WaiterSpeedCoeff() : 1;
  isPlaying ? StartBoostLook() : EndBoostLook();
  GetAnimatorManager().SetParameter(speedParameter_, pace);
  // The pace multiplies the walk speed as read anew, so repeated calls do not add up. A walk speed
  // of 2 and a coefficient of 1.5 give 3, and silence brings back 2.
  SetSpeed(workers_->GetWaiterWalkSpeed() * pace, speedChangeLerpTime_);
  isPlaying ? behaviour_->JukeboxPlaying() : behaviour_->JukeboxStopped();
}

}  // namespace ladle::world
