#pragma once
#include <deque>
#include <memory>
#include <string_view>
#include <utility>

#include "engine/motion/ease.hpp"
#include "engine/scene/object.hpp"
#include "foundation/errors/component_exception.hpp"
#include "game/agents/moves.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

/// A character lives its life as a behaviour, which its BehaviourSystem runs:
///
///   agent.AddNewBehaviour(makeBehaviour<CookBehaviour>(*this), InterruptionType::ForceInterrupt);
namespace ladle::world {

enum class BehaviourType {
  Customer,
  Cook,
  Waiter,
  Cutter,
  JukeboxSinger,
  BoostedCook,
  BoostedCutter,
  Dance,
  VIPCustomer,
  GourmetCustomer,
  RestaurantMouse,
  RestaurantInspector
};
ENUM(BehaviourType, Customer, Cook, Waiter, Cutter, JukeboxSinger, BoostedCook, BoostedCutter, Dance, VIPCustomer,
     GourmetCustomer, RestaurantMouse, RestaurantInspector)

/// How a new behaviour is queued, and how the running one answers.
enum class InterruptionType { DontInterrupt, TryInterrupt, ForceInterrupt };
enum class InterruptibleType { NotInterruptible, PauseOnInterrupt, CancelOnInterrupt };

class BehaviourSystem;
class IBehaviourAgent;

class IBehaviour {
 public:
  virtual ~IBehaviour() = default;
  virtual void StartBehaviour(IBehaviourAgent& behaviourAgent, BehaviourSystem& behaviourSystem) = 0;
  virtual void StopBehaviour() = 0;
  virtual void PauseBehaviour() = 0;
  virtual void ResumeBehaviour() = 0;
  virtual InterruptibleType GetInterruptibleType() const = 0;
  virtual BehaviourType GetBehaviourType() const = 0;
};

/// Its tasks end when the last who holds it lets go.
template <class T, class... Args>
std::shared_ptr<T> makeBehaviour(Args&&... args) {
  return makeOwned<T>(std::forward<Args>(args)...);
}

/// A character as its behaviours see it.
class IBehaviourAgent {
 public:
  virtual ~IBehaviourAgent() = default;
  /// Cancelled when the character is destroyed.
  virtual CancelToken GetCancellationToken() const = 0;
  virtual Object& GetObject() const = 0;
  /// False when the character does not do such things.
  virtual bool AddNewBehaviour(std::shared_ptr<IBehaviour> behaviour, InterruptionType interruptionType) = 0;
  virtual bool CanWalk() const = 0;
  virtual Task<> LerpToLocation(Ref<Object> target, float duration, Easing curve) = 0;
  virtual Task<> MoveTo(CancelToken token, Ref<Object> target, AnimatedMove move) = 0;
  virtual Task<> MoveTo(Ref<Object> target, PlainMove move) = 0;
  virtual void ChangeMobility(bool canMove) = 0;
};

/// Runs one behaviour of a character at a time. When that ends, urgent ones come first, the latest before the others;
/// then those that were paused; then the rest.
class BehaviourSystem {
 public:
  explicit BehaviourSystem(IBehaviourAgent& behaviourAgent) : agent_(behaviourAgent) {}

  void AddBehaviour(std::shared_ptr<IBehaviour> behaviour, InterruptionType interruptionType);

  // What the running behaviour reports
  void ReadyToInterrupt(IBehaviour& behaviour, bool isPaused);
  void BehaviourCompleted(IBehaviour& behaviour);

 private:
  void RunNext();

  IBehaviourAgent& agent_;
  std::deque<std::shared_ptr<IBehaviour>> urgent_, paused_, next_;
  std::shared_ptr<IBehaviour> current_;
};

/// Pausing and stopping only call its hooks: it ends its own tasks there. It must be held by a shared pointer.
class BaseBehaviour : public Lifetime, public IBehaviour, public std::enable_shared_from_this<BaseBehaviour> {
 public:
  struct BehaviourException : zeph::ComponentException {
    BehaviourException(std::string_view message, int errorCode)
        : ComponentException("AssetProivder", message, errorCode) {}
  };

  void StartBehaviour(IBehaviourAgent& behaviourAgent, world::BehaviourSystem& behaviourSystem) override;
  void StopBehaviour() override;
  void PauseBehaviour() override;
  void ResumeBehaviour() override { OnResume(); }

  /// While it is not, a pause or a stop waits.
  bool IsInterruptibleAtTheMoment() const { return isInterruptibleAtTheMoment_; }
  void SetInterruptibleAtTheMoment(bool isInterruptible);

 protected:
  virtual void OnStart() {}
  virtual void OnResume() {}
  virtual void OnPause() {}
  virtual void OnCanceled() {}

  // From its start on
  IBehaviourAgent& BehaviourAgent() const { return *agent_; }
  world::BehaviourSystem& BehaviourSystem() const { return *system_; }
  const CancelToken& CancellationToken() const { return lifetime_; }
  /// Who cannot walk is there at once. The first throws when the token is cancelled already.
  Task<> MoveTo(CancelToken token, Ref<Object> target, AnimatedMove move = {});
  Task<> MoveTo(Ref<Object> target, PlainMove move);

 private:
  enum class ShouldInterrupt { None, ShouldPause, ShouldCancel };
  void Interrupt();
  bool MayWalk() const;

  IBehaviourAgent* agent_ = nullptr;
  world::BehaviourSystem* system_ = nullptr;
  CancelToken lifetime_;
  bool isInterruptibleAtTheMoment_ = true;
  ShouldInterrupt shouldInterrupt_ = ShouldInterrupt::None;
};

}  // namespace ladle::world
