#pragma once
#include <vector>

#include "game/visitors/visitor.hpp"

namespace ladle::world {

enum class ManagerState { Arriving, Roaming, Waving, Angry, Leaving, Absent };

/// The hired manager in person. She comes in from the street, walks from place to place, and now and then shows what
/// she thinks of how a guest has left. Whatever she is told, she first ends the walk that she is on.
class RestaurantManager final : public Visitor {
 public:
  static constexpr double ReactionDuration = 2.5, ReactionCooldownTime = 10;

  /// Hides her. There are two roam points at least.
  void SetManager(Ref<Object> spawnPoint, std::vector<Ref<Object>> roamPoints);
  /// If she is still on her way out, she turns round.
  void StartSupervising();
  void StopSupervising();
  // Only heeded while she roams, and not too often
  void SetWavingState() { React(ManagerState::Waving); }
  void SetAngryState() { React(ManagerState::Angry); }
  ManagerState State() const { return state_; }

 private:
  DESCRIBED(RestaurantManager);
  void React(ManagerState reaction);
  /// All of one stay, a job at a time.
  Task<> Supervise(CancelToken stay);
  Task<> GoToRestaurant(CancelToken stay);
  Task<> RoamAround(CancelToken stay);
  Task<> ShowReaction(CancelToken stay);
  Task<> Leave(CancelToken stay);

  std::vector<Ref<Object>> roamPoints_;
  ManagerState state_ = ManagerState::Absent;
  CancelSource pause_;
  double nextReactionTime_ = 0;
};

}  // namespace ladle::world
