/*
 * Declares the component through which behaviours reach their character. It owns the
 * BehaviourSystem and gives it itself as the agent, so that queueing and moving meet in one
 * object.
 */
#pragma once
#include <vector>

#include "game/agents/behaviour.hpp"
#include "game/agents/forward.hpp"

namespace ladle::world {

/// Runs the behaviours of its character, and hands their moves to the Movement beside it.
class BehaviourAgent final : public Component, public IBehaviourAgent {
 public:
  bool HasBehaviour(BehaviourType behaviourType) const;

  CancelToken GetCancellationToken() const override { return token(); }
  Object& GetObject() const override { return object(); }
  bool AddNewBehaviour(std::shared_ptr<IBehaviour> behaviour, InterruptionType interruptionType) override;
  bool CanWalk() const override;
  Task<> LerpToLocation(Ref<Object> target, float duration, Easing curve) override;
  Task<> MoveTo(CancelToken token, Ref<Object> target, AnimatedMove move) override;
  Task<> MoveTo(Ref<Object> target, PlainMove move) override;
  void ChangeMobility(bool canMove) override;

 private:
  DESCRIBED(BehaviourAgent);
  Movement& GetMovement() const;

  // AddNewBehaviour refuses types that are not listed, so with an empty list the character takes
  // on nothing.
  std::vector<BehaviourType> availableBehaviours_;
  // Keeps a reference to this agent, and as a member does not outlive it.
  BehaviourSystem system_{*this};
};

}  // namespace ladle::world
