/*
 * Matches waiting tables with free waiters from either side: a new request or a new waiter tries a
 * match at once, and a waiter without a job asks for himself.
 */
#include "game/service_sim/staff/waiter_dispatcher.hpp"

#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/staff/waiter.hpp"

namespace ladle::world {

void WaiterDispatcher::RegisterNewWaiter(Waiter& waiter) {
  waiters_.emplace_back(waiter);
  TryDispatchWaiter();
}

void WaiterDispatcher::RequestWaiter(Table& table) {
  waiterRequests_.emplace_back(table);
  TryDispatchWaiter();
}

void WaiterDispatcher::TryDispatchWaiter() {
  for (auto& waiter : waiters_)
    if (waiter && AskForWaitingTable(*waiter)) return;
}

bool WaiterDispatcher::AskForWaitingTable(Waiter& waiter) {
  if (waiterRequests_.empty() || !waiter.IsAvailable()) return false;
  Ref<Table> oldest = waiterRequests_.front();
  // Taken off before he is told, so no table is handed out twice.
  waiterRequests_.pop_front();
  waiter.AssignNewTable(*oldest);
  return true;
}

}  // namespace ladle::world
