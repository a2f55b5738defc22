/*
 * Runs the mouse's round of waiting, coming out, scurrying and vanishing as coroutines that take
 * their tokens from one source, phase_. NextPhase cancels the old phase and opens the next, so a
 * catch stops the outing and a spawn stops the wait. Outing starts Scurry beside itself and ends
 * it when the mouse's time is up. A catch and an escape both lead to Vanish, which starts the next
 * wait.
 */
#include "game/visitors/restaurant_mouse_path_manager.hpp"

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/view/particle_view.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/agents/movement.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/visitors/restaurant_mouse.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(RestaurantMousePathManager, mouse_, reward_, ratAnimator_, particle_, waypoint_, exitLocation_, puff_, squeak_,
       caughtSound_, pathGraphs_, loopsCurrentGraph_, usePathfinding_, mouseSpeed_, spawnAnimDuration_, spawnAnimScale_,
       killAnimDuration_, spawnAnimEase_, killAnimEase_)

void RestaurantMousePathManager::Inject(RestaurantMouseDataAccessor& accessor, SignalBus& signals, Random& random) {
  accessor_ = &accessor;
  signals_ = &signals;
  random_ = &random;
  // An open gate says so before the first frame.
  listening_ += signals.on<EnableMouseEvent>([this](const EnableMouseEvent&) { enabled_.set(); });
}

void RestaurantMousePathManager::started() {
  listening_ += mouse_->SubscribeToOnClickEvent([this] { KillMouse(); });
  // If EnableMouseEvent has come before this point, the full wait applies. Otherwise FirstSpawn
  // waits for the event and then just for the initial delay.
  const bool isKnown = enabled_.isDone();
  (isKnown ? WaitThenSpawn(NextPhase()) : FirstSpawn(NextPhase())).forget();
}

Movement& RestaurantMousePathManager::GetMovement() const {
  return need<Movement>(mouse_->object());
}

// The wait

CancelToken RestaurantMousePathManager::NextPhase() {
  // phase_ gets its new source before the old one is cancelled, so whatever runs on the
  // cancellation already finds the new phase.
  std::exchange(phase_, CancelSource()).cancel();
  return phase_.token();
}

Task<> RestaurantMousePathManager::FirstSpawn(CancelToken phase) {
  co_await enabled_.endedBy(phase);
  co_await seconds(accessor_->InitialSpawnDelay(), phase);
  SpawnMouse();
}

Task<> RestaurantMousePathManager::WaitThenSpawn(CancelToken phase) {
  // The frequency is in minutes: 5 makes a wait of 300 seconds. As long as IsInProportion says no,
  // another whole wait follows.
  do co_await seconds(accessor_->SpawnFrequency() * 60, phase);
  while (!accessor_->IsInProportion());
  // Vanish starts this wait before the mouse has shrunk away. If it were still on, SpawnMouse
  // would return at once and no further outing would follow.
  co_await when([this] { return !mouse_->object().isOn(); }, phase);
  SpawnMouse();
}

// Out

void RestaurantMousePathManager::SpawnMouse() {
  if (mouse_->object().isOn()) return;
  if (!paths_) paths_.emplace(pathGraphs_, loopsCurrentGraph_, *random_);
  Outing(NextPhase()).forget();
}

Task<> RestaurantMousePathManager::Outing(CancelToken phase) {
  Object& model = ratAnimator_->object();
  // Scaled to nothing before it is switched on, so that it does not show at full size before it
  // grows.
  model.setLocalScale(glm::vec3(0));
  mouse_->object().setActive(true);
  Report(Step::Spawned);
  waypoint_->setLocalPosition(paths_->Next());
  GetMovement().TeleportToLocation(*waypoint_);
  mouse_->object().setRotation(waypoint_->rotation());
  co_await nextFrame(phase);

  particle_->setActive(true);
  puff_->play();
  squeak_->Play();
  co_await scaleTo(model, glm::vec3(spawnAnimScale_), spawnAnimDuration_).ease(spawnAnimEase_).ended();
  mouse_->SetLoose(true);
  GetMovement().ChangeMobility(true);
  // Linked to the phase, so a catch ends the scurrying too. Cancelling scurrying_ alone leaves the
  // phase alive for the run to the hole.
  scurrying_ = CancelSource{phase};
  Scurry(scurrying_.token()).forget();
  co_await seconds(accessor_->AliveDurationSeconds(), phase);

  scurrying_.cancel();
  ratAnimator_->setTrigger("Run");
  co_await GetMovement().MoveToLocation(phase, exitLocation_, {.walkAnimation = false, .idleAnimation = false});
  // A catch on the way to the hole has called Vanish already; a second call would report an escape
  // as well.
  if (!phase.isCancelled()) Vanish(Step::Escaped).forget();
}

Task<> RestaurantMousePathManager::Scurry(CancelToken scurrying) {
  while (!scurrying.isCancelled()) {
    waypoint_->setLocalPosition(paths_->Next());
    ratAnimator_->setTrigger("Run");
    co_await RunToWaypoint(scurrying);
    // Without this, a run cut short would go on to set Idle while Outing has the mouse run to its
    // hole.
    scurrying.throwIfCancelled();
    ratAnimator_->setTrigger("Idle");
    co_await seconds(accessor_->RestingTimeAtCheckpoint(), scurrying);
    squeak_->Play();
  }
}

Task<> RestaurantMousePathManager::RunToWaypoint(CancelToken scurrying) {
  Movement& movement = GetMovement();
  if (usePathfinding_)
    return movement.MoveToLocation(scurrying, waypoint_, {.walkAnimation = false, .idleAnimation = false});
  glm::vec3 way = waypoint_->position() - mouse_->object().position();
  turnLocalTo(mouse_->object(), {0, yawOf(way), 0}, movement.RotateDuration()).ease(Ease::InOutQuad);
  // The time follows from the distance: 10 units at a speed of 5 take 2 seconds.
  return movement.LerpToLocation(scurrying, waypoint_->position(), glm::length(way) / mouseSpeed_, Ease::InOutQuad);
}

// Gone

void RestaurantMousePathManager::KillMouse() {
  if (mouse_->IsTouchable()) OfferReward().forget();
}

Task<> RestaurantMousePathManager::OfferReward() {
  caughtSound_->Play();
  // Noted before the mouse shrinks, so a game that ends during the animation still finds the catch
  // at its next start.
  reward_->NoteCatch();
  co_await Vanish(Step::Caught);
  co_await reward_->Open();
}

Task<> RestaurantMousePathManager::Vanish(Step why) {
  // Comes first, so that a second tap during the shrinking finds IsTouchable false and offers no
  // second reward.
  mouse_->SetLoose(false);
  CancelToken phase = NextPhase();
  GetMovement().ChangeMobility(false);
  particle_->setActive(false);
  puff_->play();
  Report(why);
  WaitThenSpawn(phase).forget();
  co_await scaleTo(ratAnimator_->object(), glm::vec3(0), killAnimDuration_).ease(killAnimEase_).ended();
  mouse_->object().setActive(false);
  paths_->ChangePath();
}

void RestaurantMousePathManager::Report(Step step) {
  signals_->fire(RatCatchEvent{accessor_->SCAdMultiplier(), int(step), AnalyticsText(accessor_->GetEarning())});
}

}  // namespace ladle::world
