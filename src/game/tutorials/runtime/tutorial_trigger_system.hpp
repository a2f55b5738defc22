#pragma once
#include <vector>

#include "flow/graphs/graph_runner.hpp"
#include "foundation/forward.hpp"
#include "game/data/tutorial_trigger_data.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace accessors {
class TutorialContextAccessor;
}

inline namespace tutorials {

class TutorialStarter;

/// Asks for a tutorial at each signal that fits its trigger, until the tutorial is complete.
class TutorialTriggerFollower final : public Lifetime {
 public:
  using Factory = ladle::Factory<TutorialTriggerFollower, TutorialTrigger>;

  /// Throws when there is no such signal.
  INJECTED(TutorialTriggerFollower, (TutorialTrigger trigger, TutorialStarter& starter, SignalBus& signals));
  void Unsubscribe() { listening_.clear(); }

 private:
  Task<> Request();

  TutorialTrigger trigger_;
  TutorialStarter& starter_;
  Subscriptions listening_;
};

/// Catches up with the save, and then has a follower for each trigger whose tutorial is still to come.
class TutorialTriggerSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(TutorialTriggerSystem,
           (const TutorialTriggerData& data, TutorialContextAccessor& tutorials,
            TutorialTriggerFollower::Factory followers, zeph::GraphRunner::Factory runners, zeph::IZephLogger& logger))
      : data_(data),
        tutorials_(tutorials),
        makeFollower_(std::move(followers)),
        makeRunner_(std::move(runners)),
        logger_(logger) {}

  void Initialize() override;
  void Dispose() override { followers_.clear(); }

 private:
  Task<> CatchUp();

  const TutorialTriggerData& data_;
  TutorialContextAccessor& tutorials_;
  TutorialTriggerFollower::Factory makeFollower_;
  zeph::GraphRunner::Factory makeRunner_;
  zeph::IZephLogger& logger_;
  std::vector<Owned<TutorialTriggerFollower>> followers_;
};

}  // namespace tutorials

}  // namespace ladle::world
