#include "game/agents/npc_speed_matcher.hpp"

#include <stdexcept>

#include "engine/motion/animator.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/service/customer_accessor.hpp"

namespace ladle::world {

FIELDS(NPCSpeedMatcher, speedParameterName_, targetType_)

float NPCSpeedMatcher::GetAppropriateSpeed() const {
  if (targetType_ == NpcType::Waiter) return workers_->GetWaiterWalkSpeed();
  if (targetType_ == NpcType::Cook) return workers_->GetCookWalkSpeed();
  return customers_->MovementSpeed();
}

void NPCSpeedMatcher::started() {
  auto* animator = object().get<Animator>();
  if (!animator) throw std::runtime_error("CustomerSpeedMatcher: Animator is missing.");
  animator->setFloat(speedParameterName_, GetAppropriateSpeed());
  destroy();
}

}  // namespace ladle::world
