/*
 * Drives the hired manager as a state machine. Supervise runs one job at a time and looks at
 * state_ again after each, while StartSupervising, StopSupervising and React change state_ from
 * outside. SetManager has to come first, as it brings the spawn point and the roam points.
 */
#include "game/visitors/restaurant_manager.hpp"

#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(RestaurantManager, Visitor)

static double Now() {
  return Loop::current().clock().time();
}

// What she is told

void RestaurantManager::SetManager(Ref<Object> spawnPoint, std::vector<Ref<Object>> roamPoints) {
  SetSpawnPoint(spawnPoint);
  roamPoints_ = std::move(roamPoints);
}

void RestaurantManager::StartSupervising() {
  CancelToken stay = BeginStay();
  // Only an absent manager has to appear and arrive. In any other state she is still about, so the
  // new stay begins with roaming.
  if (state_ == ManagerState::Absent) {
    Appear();
    state_ = ManagerState::Arriving;
  } else {
    state_ = ManagerState::Roaming;
  }
  Supervise(stay).forget();
}

void RestaurantManager::StopSupervising() {
  if (state_ != ManagerState::Absent) state_ = ManagerState::Leaving;
}

void RestaurantManager::React(ManagerState reaction) {
  // A reaction shown at time 100 blocks the next one until 100 + 2.5 + 10, or 112.5.
  if (state_ != ManagerState::Roaming || Now() < nextReactionTime_) return;
  state_ = reaction;
  // Cuts her rest short, which could otherwise hold the reaction back for up to 8 seconds.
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
    co_await WalkTo(stay, NextRoamPoint(roamPoints_), {.rotate = true, .continueBeforeReach = true});
  // StopSupervising may have set Leaving during the walk, and that must not be overwritten.
  if (state_ == ManagerState::Arriving) state_ = ManagerState::Roaming;
}

Task<> RestaurantManager::RoamAround(CancelToken stay) {
  co_await WalkTo(stay, NextRoamPoint(roamPoints_), {.rotate = true});
  if (state_ != ManagerState::Roaming) co_return;
  // Each rest needs a fresh source, since a cancelled one would end the next rest at once.
  pause_ = CancelSource();
  CancelSource either{stay, pause_.token()};
  co_await seconds(GetRandom().between(2.f, 8.f), either.token()).quietly();
}

Task<> RestaurantManager::ShowReaction(CancelToken stay) {
  Show(state_ == ManagerState::Waving ? "Waving" : "Angry");
  nextReactionTime_ = Now() + ReactionDuration + ReactionCooldownTime;
  co_await seconds(ReactionDuration, stay);
  // An order to leave that came during the reaction stands.
  if (state_ != ManagerState::Leaving) state_ = ManagerState::Roaming;
}

Task<> RestaurantManager::Leave(CancelToken stay) {
  co_await WalkOut(stay);
  state_ = ManagerState::Absent;
}

}  // namespace ladle::world
