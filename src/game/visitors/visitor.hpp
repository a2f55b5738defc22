#pragma once
#include <vector>

#include "game/agents/agent.hpp"
#include "game/agents/moves.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// Base of those who come in from the street, walk from place to place and leave again. Nothing of them is seen
/// between two stays.
class Visitor : public SingleAgent {
 public:
  /// Hides him until he enters.
  void SetSpawnPoint(Ref<Object> spawnPoint);
  Object& Model() const { return *model_; }

 protected:
  DESCRIBED(Visitor);
  /// Ends the stay before it.
  CancelToken BeginStay();
  /// At the spawn point.
  void Appear();
  Task<> WalkTo(CancelToken stay, Ref<Object> point, PlainMove move);
  Task<> WalkOut(CancelToken stay);
  /// Any but the last one. There are two at least.
  Ref<Object> NextRoamPoint(std::vector<Ref<Object>> roamPoints);
  /// Turns to the player for it.
  void Show(std::string_view trigger);

 private:
  Ref<Object> model_;

  Ref<Object> spawnPoint_, targetPoint_;
  CancelSource stay_;
};

}  // namespace ladle::world
