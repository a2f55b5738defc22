#include "game/service_sim/staff/cook_behaviour.hpp"

#include <glm/geometric.hpp>

#include "game/service_sim/staff/cook.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

namespace {
constexpr float nearEnough = 0.01f;
constexpr double landing = 0.5;  // seconds that a new cook takes to drop in
}  // namespace

void CookBehaviour::OnStart() {
  Work(working_.token()).forget();
}

Task<> CookBehaviour::Work(CancelToken token) {
  if (DistanceTo(cook_.GetCounterTop().CookPoint()) > nearEnough) {
    co_await seconds(landing, token);
    co_await MoveTo(token, cook_.GetCounterTop().CookPoint());
  }
  while (!token.isCancelled()) {
    if (!cook_.AskForNewFood()) co_await WaitForFood(token);

    // Dough is tossed wherever he stands.
    if (cook_.FoodCategory() == RecipeAnimationCategory::SALADS) {
      co_await StepTo(cook_.GetCounterTop().SaladPoint());
    } else if (cook_.FoodCategory() != RecipeAnimationCategory::DOUGH) {
      cook_.StopTap();
      co_await StepTo(cook_.GetCounterTop().CookPoint());
    }
    token.throwIfCancelled();
    co_await cook_.CookFood(token);
    token.throwIfCancelled();
    if (cook_.Angry()) co_await seconds(cook_.GetAngryDelayTime(), token);
    cook_.SetEmpty();
  }
}

/// One who is angry stays so, for all to see that stock is short.
Task<> CookBehaviour::WaitForFood(CancelToken token) {
  cook_.StopTap();
  co_await StepTo(cook_.GetCounterTop().CookPoint());
  cook_.StartAnimation(cook_.Angry() ? "Angry" : "Idle");
  // Not within the call that hands it to him: the kitchen is in the midst of its round then.
  co_await nextFrameWhen([this] { return cook_.IsFoodAssigned(); }, token);
}

Task<> CookBehaviour::StepTo(Ref<Object> point) {
  float distance = DistanceTo(*point);
  if (distance <= nearEnough) co_return;
  cook_.StartAnimation("Sidestep");
  co_await BehaviourAgent().LerpToLocation(point, distance / cook_.LerpSpeed(), cook_.LerpCurve());
}

float CookBehaviour::DistanceTo(const Object& point) const {
  return glm::distance(cook_.object().position(), point.position());
}

}  // namespace ladle::world
