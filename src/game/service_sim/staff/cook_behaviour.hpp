#pragma once
#include "game/agents/behaviour.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

/// A cook's day: he walks to his counter top, and there cooks one food after the other, or waits for one.
class CookBehaviour final : public BaseBehaviour {
 public:
  explicit CookBehaviour(Cook& cook) : cook_(cook) {}
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::Cook; }

 private:
  void OnStart() override;
  void OnCanceled() override { working_.cancel(); }
  Task<> Work(CancelToken token);
  Task<> WaitForFood(CancelToken token);
  Task<> StepTo(Ref<Object> point);
  float DistanceTo(const Object& point) const;

  Cook& cook_;
  CancelSource working_;
};

}  // namespace ladle::world
