/*
 * Reads the walk speed for the character's kind from the economy and writes it into a parameter of
 * the Animator on the same object when the component starts, then removes itself. Nothing here
 * refreshes the value, so a later change of speed does not reach the animator this way.
 */
#include <stdexcept>
#include <string>

#include "engine/motion/animator.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"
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

FIELDS(NPCSpeedMatcher, speedParameterName_, targetType_)

float NPCSpeedMatcher::GetAppropriateSpeed() const {
  if (targetType_ == NpcType::Waiter) return workers_->GetWaiterWalkSpeed();
  if (targetType_ == NpcType::Cook) return workers_->GetCookWalkSpeed();
  // Customer and VIPCustomer both end here, and so would any kind added to the enum without a line
  // of its own.
  return customers_->MovementSpeed();
}

void NPCSpeedMatcher::started() {
  auto* animator = object().get<Animator>();
  if (!animator) throw std::runtime_error("CustomerSpeedMatcher: Animator is missing.");
  animator->setFloat(speedParameterName_, GetAppropriateSpeed());
  destroy();
}

}  // namespace ladle::world
