#include "game/visitors/restaurant_manager.hpp"

#include "game/service_sim/agents/animator_manager.hpp"
#include "game/service_sim/agents/movement.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(RestaurantManager, SingleAgent, model_)

static double Now() {
  return Loop::current().clock().time();
}

// What she is told

void RestaurantManager::SetManager(Ref<Object> spawnPoint, std::vector<Ref<Object>> roamPoints) {
  model_->setActive(false);
  spawnPoint_ = spawnPoint;
  roamPoints_ = std::move(roamPoints);
}

void RestaurantManager::StartSupervising() {
  std::exchange(stay_, CancelSource()).cancel();
  if (state_ == ManagerState::Absent) {
    GetMovement().TeleportToLocation(*spawnPoint_);
    object().setRotation(spawnPoint_->rotation());
    model_->setActive(true);
    GetAnimatorManager().ResetLastTrigger();
    state_ = ManagerState::Arriving;
  } else {
    state_ = ManagerState::Roaming;
  }
  Supervise(stay_.token()).forget();
}

void RestaurantManager::StopSupervising() {
  if (state_ != ManagerState::Absent) state_ = ManagerState::Leaving;
}

void RestaurantManager::React(ManagerState reaction) {
  if (state_ != ManagerState::Roaming || Now() < nextReactionTime_) return;
  state_ = reaction;
  pause_.cancel();
}

// Her jobs

Task<> RestaurantManager::Supervise(CancelToken stay) {
  while (!stay.isCancelled()) {
    switch (state_) {
      case ManagerState::Arriving:
        co_await GoToRestaurant(stay);
        break;
      case ManagerState::Roaming:
        co_await RoamAround(stay);
        break;
      case ManagerState::Waving:
      case ManagerState::Angry:
        co_await ShowReaction(stay);
        break;
      case ManagerState::Leaving:
        co_await Leave(stay);
        break;
      case ManagerState::Absent:
        co_return;
    }
  }
}

Task<> RestaurantManager::GoToRestaurant(CancelToken stay) {
  co_await seconds(5, stay);
  if (state_ == ManagerState::Arriving)
    co_await WalkTo(stay, NextRoamPoint(), {.rotate = true, .continueBeforeReach = true});
  if (state_ == ManagerState::Arriving) state_ = ManagerState::Roaming;
}

Task<> RestaurantManager::RoamAround(CancelToken stay) {
  co_await WalkTo(stay, NextRoamPoint(), {.rotate = true});
  if (state_ != ManagerState::Roaming) co_return;
  pause_ = CancelSource();
  CancelSource either{stay, pause_.token()};
  co_await seconds(GetRandom().between(2.f, 8.f), either.token()).quietly();
}

Task<> RestaurantManager::ShowReaction(CancelToken stay) {
  GetAnimatorManager().SetTrigger(state_ == ManagerState::Waving ? "Waving" : "Angry");
  object().setRotation(fromEuler({0, 315, 0}));  // towards the player
  nextReactionTime_ = Now() + ReactionDuration + ReactionCooldownTime;
  co_await seconds(ReactionDuration, stay);
  if (state_ != ManagerState::Leaving) state_ = ManagerState::Roaming;
}

Task<> RestaurantManager::Leave(CancelToken stay) {
  co_await WalkTo(stay, spawnPoint_, {});
  state_ = ManagerState::Absent;
  model_->setActive(false);
}

/// A walk heeds no token, but the first one of the next stay ends it.
Task<> RestaurantManager::WalkTo(CancelToken stay, Ref<Object> point, PlainMove move) {
  GetAnimatorManager().SetTrigger("Walk");
  move.idleAction = [this] { GetAnimatorManager().SetTrigger("Idle"); };
  co_await GetMovement().MoveToLocation(point, std::move(move));
  stay.throwIfCancelled();
}

Ref<Object> RestaurantManager::NextRoamPoint() {
  std::vector<Ref<Object>> others = roamPoints_;
  std::erase(others, targetPoint_);
  return targetPoint_ = others.at(GetRandom().index(others.size()));
}

}  // namespace ladle::world
