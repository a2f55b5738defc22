#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/agents/forward.hpp"
#include "game/service_sim/forward.hpp"
#include "game/service_sim/guests/wardrobe.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// One person of a party: what he is seen to do, and what he has in his hands for it.
class CustomerModel final : public Component {
 public:
  Gender GetGender() const { return gender_; }
  AnimatorManager& Animations();

  void Walk();
  void Stop();
  void Dance();
  /// Sits quietly; one who did something else goes on with that.
  void StopDancing();
  /// On a chair, or where he is. In a PartyFormation he walks there first.
  void SitDown(Object* chair);
  void SitIdle();
  /// Reads the menu for a while.
  Task<> GiveOrder();
  void PrepareForFood();
  void Eat();
  void CantEat();
  /// He gets up, back to his place in the party.
  void ResetPosition();

  /// Of two, one asks the waiter first.
  void ChangeModelSide();
  /// Puts his briefcase down there until he gets up.
  void ReleaseBriefcase(const Object& briefcaseParent);
  void StartAnimations();
  void StopAnimations();

  /// While he is on his way, this state is shown instead of what he was told to do; empty when he is there.
  void SetWayState(std::string_view state);

 private:
  DESCRIBED(CustomerModel);
  void created() override;
  void Act(std::string_view trigger);
  void ShowAct();
  void SetSitting(bool isSitting);
  void MoveTo(const Object& place);

  Gender gender_ = Gender::MALE;
  Ref<Object> rightFinger_, knife_, fork_, rightMenu_, leftMenu_, briefcase_;
  Ref<Object> frown_;  // worn by one who got nothing, until he is gone
  std::string orderFirstParameterName_ = "OrderSide";
  float closeMenuDelayTime_ = 1.5f;
  bool firstOrder_ = true;

  Ref<AnimatorManager> animations_;
  std::string_view act_, wayState_;
  std::optional<Pose> standing_, briefcaseInHand_;
};

}  // namespace ladle::world
