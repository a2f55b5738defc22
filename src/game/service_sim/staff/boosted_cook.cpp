/*
 * Takes one figure through a boost: seated in a car, standing at the waiting point, pacing along
 * the row of counter tops, and back into the car. Activation makes the behaviour run Pace under
 * the current token; deactivation runs Leave, which cancels that token, walks him back and calls
 * BoostGone. AddCounterTop widens the row and lengthens the leg, and Pace reads both anew on each
 * leg.
 */
#include "game/service_sim/staff/boosted_cook.hpp"

#include "engine/scene/need.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/agents/movement.hpp"
#include "game/boosts/shows/boosted_car.hpp"
#include "game/boosts/shows/passenger.hpp"
#include "game/presentation/audio/music_player.hpp"
#include "game/presentation/effects/movement_blur.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(BoostedCook, SingleAgent, LerpDurationBetweenPoints, upperBodyLayer_, upperBodyWeight_, music_)

namespace {

void leaveTrail(const Object& runner, bool isRunning) {
  if (auto* blur = runner.get<MovementBlur>()) blur->setEnabled(isRunning);
}

class BoostedCookBehaviour final : public BaseBehaviour {
 public:
  explicit BoostedCookBehaviour(BoostedCook& cook) : cook_(cook) {
    listening_ += cook.BoostCookActivated.add([this] { Pace(working_.token()).forget(); });
    listening_ += cook.BoostCookDeactivated.add([this] { Leave().forget(); });
  }
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::BoostedCook; }

 private:
  Task<> Pace(CancelToken working) {
    // Without a counter top there are no ends to pace between, so he stays where he is.
    if (!cook_->FirstEnd()) co_return;
    leaveTrail(cook_->object(), true);
    AnimatedMove runningOn{.idleAnimation = false};
    co_await MoveTo(working, cook_->FirstEnd(), runningOn);
    // He may be gone with his world after the walk, so the reference is tested before it is used
    // again.
    if (!cook_ || working.isCancelled()) co_return;
    cook_->StartYellingCooks();
    for (bool isAtFirst = true; cook_ && !working.isCancelled(); isAtFirst = !isAtFirst) {
      Ref<Object> from = isAtFirst ? cook_->FirstEnd() : cook_->LastEnd();
      Ref<Object> to = isAtFirst ? cook_->LastEnd() : cook_->FirstEnd();
      Movement& movement = cook_->GetMovement();
      // Not awaited, so that he turns while the leg is already under way.
      movement.LookAtTarget(working, from).forget();
      co_await movement.LerpToLocation(working, to->position(), cook_->LegTime(), Ease::InOutSine);
    }
  }

  Task<> Leave() {
    // The fresh source goes in first, so the next activation gets a token that is not yet
    // cancelled.
    std::exchange(working_, {}).cancel();
    cook_->StopYellingCooks();
    // This walk does not use the pacing token, which has just been cancelled.
    co_await MoveTo(CancellationToken(), cook_->GetSpawnPoint());
    if (!cook_) co_return;  // gone with his world
    leaveTrail(cook_->object(), false);
    cook_->BoostGone();
  }

  Ref<BoostedCook> cook_;
  CancelSource working_;
  Subscriptions listening_;
};

}  // namespace

void BoostedCook::Inject(IBoostedCarManager& cars, Named<Object&, "BoostedCookPoint"> waitingPoint) {
  cars_ = &cars;
  waitingPoint_ = waitingPoint.value;
}

void BoostedCook::OnAwake() {
  need<BehaviourAgent>(object()).AddNewBehaviour(makeBehaviour<BoostedCookBehaviour>(*this),
                                                 InterruptionType::ForceInterrupt);
}

Task<> BoostedCook::PrepareBoost() {
  Object* seat = cars_->GetSitPoint(BoostId::CookBoost);
  TakeSeat(object(), seat);
  if (!seat) co_return;
  co_await endOfFrame();  // when the car is shown, and his animator has begun
  GetAnimatorManager().ResetLastTrigger();
  GetAnimatorManager().SetTrigger("Sit");
}

void BoostedCook::BoostAvailable() {
  GetOut(object(), *waitingPoint_);
  GetAnimatorManager().SetTrigger("Idle");
}

// Serves a rejected offer as well as the end of Leave.
void BoostedCook::BoostGone() {
  PrepareBoost().forget();
  cars_->LeaveRestaurant(BoostId::CookBoost);
}

// Stations are bought from the middle outwards, so the ends are those that lie farthest out.
void BoostedCook::AddCounterTop(const CounterTop& counterTop) {
  Ref<Object> last = counterTop.YellingPoints().at(0), first = counterTop.YellingPoints().at(1);
  // Each point is measured along the line from this table's last point to its first. With that
  // line (2, 0, 0), a first point at x = 7 gives 14 and replaces one at x = 5, which gives 10; a
  // last point replaces the old one when it gives less.
  auto outwards = [along = first->position() - last->position()](const Ref<Object>& point) {
    return glm::dot(point->position(), along);
  };
  if (!firstEnd_ || outwards(first) > outwards(firstEnd_)) firstEnd_ = first;
  if (!lastEnd_ || outwards(last) < outwards(lastEnd_)) lastEnd_ = last;
  ++counterTops_;
}

void BoostedCook::StartYellingCooks() {
  if (music_) music_->StartPlaying();
  GetAnimatorManager().SetLayerWeight(upperBodyLayer_, upperBodyWeight_);
}

void BoostedCook::StopYellingCooks() {
  if (music_) music_->StopPlaying();
  GetAnimatorManager().SetLayerWeight(upperBodyLayer_, 0);
}

}  // namespace ladle::world
