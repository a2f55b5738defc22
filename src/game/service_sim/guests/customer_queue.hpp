#pragma once
#include <deque>
#include <functional>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/service_sim/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// The line before the door. Whenever a party joins or a table is free, the first in line gets the first free table,
/// and the others move up. Nobody leaves it otherwise.
class CustomerQueue final : public Component {
 public:
  INJECT(CustomerQueue,
         (Named<std::vector<Object*>, "CustomerQueuePoints"> points, Named<Object&, "EntrancePoint"> entrance));

  int Size() const { return int(queuePoints_.size()); }
  bool IsFull() const { return customers_.size() >= queuePoints_.size(); }
  /// Where parties go to join it.
  Ref<Object> Entrance() const { return entrance_; }
  /// Point 0 is its head.
  Ref<Object> GetQueuePoint(int index) const { return queuePoints_.at(std::size_t(index)); }
  bool IsQueuePoint(const glm::vec3& position) const;
  /// That of the last in line; none when nobody waits.
  Ref<Object> CustomerPoint() const;

  /// False when it is full. He may have his table when this returns.
  bool RegisterCustomer(Customer& customer);
  /// Answers what the table calls whenever it has been emptied.
  std::function<void()> RegisterTable(Table& table);

 private:
  DESCRIBED(CustomerQueue);
  void ProcessQueue();

  std::vector<Ref<Object>> queuePoints_;
  Ref<Object> entrance_;
  std::deque<Ref<Customer>> customers_;
  std::vector<Ref<Table>> tables_;
};

}  // namespace ladle::world
