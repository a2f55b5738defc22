#pragma once
#include <deque>
#include <vector>

#include "game/service_sim/orders/service.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

/// Tables that wait to order get the first free waiter, in the order in which they asked.
class WaiterDispatcher final : public IWaiterDispatcher {
 public:
  void RegisterNewWaiter(Waiter& waiter);
  void RequestWaiter(Table& table) override;
  /// Whether he was sent to one.
  bool AskForWaitingTable(Waiter& waiter);

 private:
  void TryDispatchWaiter();

  std::deque<Ref<Table>> waiterRequests_;
  std::vector<Ref<Waiter>> waiters_;
};

}  // namespace ladle::world
