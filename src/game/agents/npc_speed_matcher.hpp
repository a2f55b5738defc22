#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

enum class NpcType { Customer, Waiter, Cook, VIPCustomer };
ENUM(NpcType, Customer, Waiter, Cook, VIPCustomer)

/// Tells the animator beside it, once, how fast its character walks, so that the feet keep up with the ground.
class NPCSpeedMatcher final : public Component {
 public:
  float GetAppropriateSpeed() const;

 private:
  DESCRIBED(NPCSpeedMatcher);
  void started() override;

  std::string speedParameterName_ = "Speed";
  NpcType targetType_ = NpcType::Customer;
  CustomerAccessor* customers_ = nullptr;
  WorkersContextAccessor* workers_ = nullptr;
  WANTS(NPCSpeedMatcher, customers_, workers_);
};

}  // namespace ladle::world
