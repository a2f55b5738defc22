/*
 * Matches waiting parties with tables, first come first served. Joining, adding a table and
 * emptying one all lead to ProcessQueue, which serves at most the party at the head. IsFull keeps
 * the line no longer than its points, so a party's index is also a valid index of its point.
 */
#include "game/service_sim/guests/customer_queue.hpp"

#include <algorithm>

#include <glm/geometric.hpp>

#include "game/service_sim/guests/customer.hpp"
#include "game/service_sim/guests/table.hpp"

namespace ladle::world {

FIELDS(CustomerQueue)

void CustomerQueue::Inject(Named<std::vector<Object*>, "CustomerQueuePoints"> points,
                           Named<Object&, "EntrancePoint"> entrance) {
  queuePoints_.assign(points.value.begin(), points.value.end());
  entrance_ = entrance.value;
}

bool CustomerQueue::IsQueuePoint(const glm::vec3& position) const {
  return std::ranges::any_of(queuePoints_,
                             [&](auto& point) { return glm::distance(point->position(), position) < 0.01f; });
}

Ref<Object> CustomerQueue::CustomerPoint() const {
  // With three in line the last stands at point 2.
  return customers_.empty() ? nullptr : queuePoints_[customers_.size() - 1];
}

bool CustomerQueue::RegisterCustomer(Customer& customer) {
  if (IsFull()) return false;
  customers_.emplace_back(customer);
  ProcessQueue();
  return true;
}

std::function<void()> CustomerQueue::RegisterTable(Table& table) {
  tables_.emplace_back(table);
  ProcessQueue();
  return [queue = Ref(*this)] {
    // The table may call this after the queue is gone.
    if (queue) queue->ProcessQueue();
  };
}

void CustomerQueue::ProcessQueue() {
  if (customers_.empty()) return;
  Ref<Customer> head = customers_.front();
  for (Ref<Table> table : tables_) {
    if (!table || !table->TryReserve(*head)) continue;
    customers_.pop_front();
    head->SetTable(*table);
    // The head is already out, so the party that was at index 1 now goes to point 0.
    for (std::size_t i = 0; i < customers_.size(); ++i) customers_[i]->MoveInQueue(queuePoints_[i]);
    return;
  }
}

}  // namespace ladle::world
