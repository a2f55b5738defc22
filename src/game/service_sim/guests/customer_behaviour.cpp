/*
 * Leads a party through its visit as one chain of coroutines: to the line, through it, to the
 * table, out again and back into the pool. Reborn starts the chain. While it waits for the table,
 * the queue calls in through MoveInQueue and sets off walks that the chain does not await. A full
 * line cuts the visit short, but both ways out end in Leave.
 */
#include "game/service_sim/guests/customer_behaviour.hpp"

#include "foundation/logging/logger.hpp"
#include "game/service_sim/guests/customer.hpp"
#include "game/service_sim/guests/customer_queue.hpp"
#include "game/service_sim/guests/table.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

CustomerBehaviour::CustomerBehaviour(Customer& customer, zeph::IZephLogger& logger)
    : customer_(customer), logger_(logger) {
  listening_ += customer.MoveInQueue.add([this](Ref<Object> point) { GoToNextQueuePosition(point); });
  listening_ += customer.Reborn.add([this] { OnStart(); });
}

Task<> CustomerBehaviour::InitializeAsync() {
  // OnStart forgets this task, so a failure has to be caught and logged here.
  try {
    co_await Visit();
  } catch (const std::exception& failure) {
    if (!customer_) co_return;  // gone with its world
    BehaviourException report("BehaviourException at CustomerBehaviour.InitializeAsync: ", 137);
    logger_.E("Exception at CustomerBehaviour.InitializeAsync: {0}", {std::string(failure.what())},
              std::make_exception_ptr(report));
  }
}

Task<> CustomerBehaviour::Visit() {
  if (customer_->IsDummy()) co_return customer_->Destroy();

  co_await ApproachLine();
  if (!customer_->Queue().RegisterCustomer(*customer_)) {
    for (Ref<Object> point : customer_->QueueFullExitPoints()) co_await MoveTo(point, PlainMove());
    co_return co_await Leave();
  }
  co_await StandInLine();

  Ref<Table> table = customer_->GetTable();
  customer_->StartWalking();
  co_await MoveTo(table->Entrance(), PlainMove());
  customer_->SitOnTable();
  // Without a waiter there is no meal, and the party goes straight out again.
  if (IOrderTaker* waiter = co_await table->Assign(CancellationToken(), customer_)) co_await Dine(waiter->OrderTime());

  customer_->LeaveRestaurant();
  customer_->StartWalking();
  // An exit point at local x 3 leads past exit 1, one at 0 or -2 past exit 0.
  co_await Pass(customer_->RestaurantExits().at(customer_->ExitPoint()->localPosition().x > 0 ? 1 : 0));
  co_await Leave();
}

Task<> CustomerBehaviour::ApproachLine() {
  customer_->StartWalking();
  if (customer_->Queue().IsQueuePoint(customer_->object().position())) co_return;  // the first of the day
  if (customer_->ShouldGoQueueDirectly()) co_return co_await Pass(customer_->Queue().Entrance());
  co_await Pass(customer_->RestaurantExits().at(1));
  co_await Pass(customer_->RestaurantExits().at(2));
}

Task<> CustomerBehaviour::StandInLine() {
  Completion<> turn = customer_->WaitForTable();
  GoToNextQueuePosition(customer_->Queue().CustomerPoint());
  co_await turn;
}

void CustomerBehaviour::GoToNextQueuePosition(Ref<Object> point) {
  // Registering can bring the table at once. CustomerPoint is then null or another party's place,
  // so nobody may walk there.
  if (customer_->GetTable()) return;
  customer_->StartWalking();
  auto stop = [customer = customer_] {
    customer->RandomizeIdleAnimation();
    customer->Wait();
  };
  // Not awaited, since the table may come before the place is reached.
  MoveTo(point, {.idleAction = stop, .rotate = true}).forget();
}

Task<> CustomerBehaviour::Dine(float orderTime) {
  customer_->GiveOrder(orderTime).forget();
  co_await customer_->FoodCame();
  // Asked only now, because the length of the stay depends on the eating time.
  co_await seconds(customer_->StayingTime());
}

Task<> CustomerBehaviour::Leave() {
  co_await Pass(customer_->ExitPoint());
  co_await customer_->Vanish();
  customer_->Destroy();
}

}  // namespace ladle::world
