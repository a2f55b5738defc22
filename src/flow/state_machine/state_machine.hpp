#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "kernel/class.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline state_machine {

class IZephStateBase;

struct StateInfo {
  const Class* type = nullptr;  // of the state object
  std::string identifier;
};

enum class StateRequestType { Enqueue, Switch };

struct StateMachineSettings {
  /// A request for the state that is active ends that state, but does not begin it again.
  bool dontSwitchToSameState = false;
};

/// Nobody has registered a state under this identifier.
class StateMachineException : public std::invalid_argument {
 public:
  using std::invalid_argument::invalid_argument;
};

/// One listener's view of a machine, which owns it.
class StateMachineEventHandle {
 public:
  using Listener = std::function<void(const StateInfo&)>;

  Subscription OnStateMachineStarted(Listener listener) { return all_->started.add(std::move(listener)); }
  Subscription OnStateMachineExit(std::function<void()> listener) { return all_->exit.add(std::move(listener)); }
  Subscription OnBeforeStateEntry(Listener listener) { return all_->beforeEntry.add(std::move(listener)); }
  Subscription OnAfterStateEntry(Listener listener) { return all_->afterEntry.add(std::move(listener)); }
  Subscription OnBeforeStateExit(Listener listener) { return all_->beforeExit.add(std::move(listener)); }
  Subscription OnAfterStateExit(Listener listener) { return all_->afterExit.add(std::move(listener)); }
  Subscription OnCurrentStateChanged(Listener listener) { return all_->changed.add(std::move(listener)); }
  Subscription OnStateRequested(std::function<void(const StateInfo&, StateRequestType)> listener) {
    return all_->requested.add(std::move(listener));
  }
  void ClearAllListeners() { all_ = std::make_unique<Listeners>(); }

 private:
  friend class IzephStateMachine;
  struct Listeners {
    Event<const StateInfo&> started, beforeEntry, afterEntry, beforeExit, afterExit, changed;
    Event<> exit;
    Event<const StateInfo&, StateRequestType> requested;
  };
  std::unique_ptr<Listeners> all_ = std::make_unique<Listeners>();
};

/// Runs one of its states at a time. What is asked for waits until the active state has entered; then that state
/// leaves, and the oldest request has its turn.
///
///   machine->RegisterUniqueState(makeOwned<Browsing>()).RegisterUniqueState(makeOwned<Buying>());
///   machine->StartStateMachine<Browsing>(page);
///   machine->SwitchToState<Buying>();
///
/// A state registered without an identifier has its class's full name. Misuse is logged as a warning and does nothing;
/// an unknown identifier throws StateMachineException.
class IZephStateMachine : public Lifetime, public IDisposable {
 public:
  using Parameters = std::vector<Value>;

  virtual IZephStateMachine& RegisterUniqueState(Owned<IZephStateBase> state, std::string identifier = "") = 0;
  virtual void SetSettings(StateMachineSettings settings) = 0;

  virtual void StartStateMachine(const std::string& identifier, Parameters parameters = {}) = 0;
  /// Behind the requests that wait already.
  virtual void EnqueueState(const std::string& identifier, Parameters parameters = {}) = 0;
  /// In place of them.
  virtual void SwitchToState(const std::string& identifier, Parameters parameters = {}) = 0;

  template <class State, class... Given>
  void StartStateMachine(Given&&... parameters) {
    StartStateMachine(classOf<State>().fullName, State::Pack(std::forward<Given>(parameters)...));
  }
  template <class State, class... Given>
  void EnqueueState(Given&&... parameters) {
    EnqueueState(classOf<State>().fullName, State::Pack(std::forward<Given>(parameters)...));
  }
  template <class State, class... Given>
  void SwitchToState(Given&&... parameters) {
    SwitchToState(classOf<State>().fullName, State::Pack(std::forward<Given>(parameters)...));
  }

  /// What began last, with its parameters: the active state itself, and each time one further back.
  virtual void EnqueuePreviousState() = 0;
  virtual void SwitchToPreviousState() = 0;
  virtual void ClearQueue() = 0;

  /// The active state leaves, and the machine can be started again.
  virtual void RequestExit() = 0;
  /// Ends also with Dispose().
  virtual Task<> WaitUntilMachineExit() = 0;

  /// The state that began last, until the machine ends.
  virtual const StateInfo& GetCurrentState() const = 0;
  bool CheckCurrentState(std::string_view identifier) const { return GetCurrentState().identifier == identifier; }
  template <class State>
  bool CheckCurrentState() const {
    return GetCurrentState().type == &classOf<State>();
  }

  virtual StateMachineEventHandle& RequestEventHandle() = 0;
  /// Stops where it is, without the phases that would follow, and forgets all listeners.
  void Dispose() override = 0;
};

/// What ZephStateMachineInstaller offers: a new machine at each call.
using ZephStateMachineFactory = Factory<IZephStateMachine>;

}  // namespace ladle::zeph::inline state_machine
