/*
 * Keeps a set of states and leads one at a time through its phases, fed by a queue of requests.
 * States are registered first; StartStateMachine then queues the first request and sets RunStates
 * going, which nobody awaits. Later calls only change queue_, history_ or isExitRequested_, and
 * the loop notices that at its next wait. RunStates takes the oldest request and RunState carries
 * it out, raising events between the phases. An exit request leads through the phases that remain
 * to Finish, after which the machine can start again; Dispose cancels run_ and so breaks the loop
 * off.
 */
#include "flow/state_machine/state_machine.hpp"

#include <algorithm>
#include <deque>

#include "flow/state_machine/state.hpp"
#include "flow/state_machine/state_machine_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline state_machine {

CLASS_SPACE("ZephPlugins.ZephStateMachine")

/// The machine itself. Its interface is called IZephStateMachine, with a capital Z.
class IzephStateMachine final : public IZephStateMachine {
 public:
  INJECTED(IzephStateMachine, (IZephLogger & logger, const StateMachineSettings& settings))
      : logger_(logger), settings_(settings) {}
  ~IzephStateMachine() override;

  using IZephStateMachine::EnqueueState;
  using IZephStateMachine::StartStateMachine;
  using IZephStateMachine::SwitchToState;
  IZephStateMachine& RegisterUniqueState(Owned<IZephStateBase> state, std::string identifier) override;
  void SetSettings(StateMachineSettings settings) override { settings_ = settings; }
  void StartStateMachine(const std::string& identifier, Parameters parameters) override;
  void EnqueueState(const std::string& identifier, Parameters parameters) override;
  void SwitchToState(const std::string& identifier, Parameters parameters) override;
  void EnqueuePreviousState() override { RequestPrevious(StateRequestType::Enqueue); }
  void SwitchToPreviousState() override { RequestPrevious(StateRequestType::Switch); }
  void ClearQueue() override { queue_.clear(); }
  void RequestExit() override;
  Task<> WaitUntilMachineExit() override;
  // The reference is to the live field, so what it shows changes with the next state; copy it to
  // keep it.
  const StateInfo& GetCurrentState() const override { return active_; }
  StateMachineEventHandle& RequestEventHandle() override;
  void Dispose() override;

 private:
  struct QueuedState {
    StateInfo info;
    Parameters parameters;
  };
  using Listeners = StateMachineEventHandle::Listeners;
  using AsyncPhase = Task<> (IZephStateBase::*)(CancelToken);

  IZephStateBase* Find(const std::string& identifier) const;
  QueuedState RequestFor(const std::string& identifier, Parameters parameters) const;
  bool CanInteract() const;
  void Request(const std::string& identifier, Parameters parameters, StateRequestType type);
  void RequestPrevious(StateRequestType type);

  Task<> RunStates();
  Task<> RunState(QueuedState request);
  Task<> RunPhase(IZephStateBase& state, AsyncPhase phase, std::string identifier, const char* stage);
  template <class Phase>
  void Guard(Phase phase, const std::string& identifier, const char* stage);
  void LogFailure(const std::string& identifier, const char* stage);
  void Finish();
  template <class... Args, class... Given>
  void Raise(Event<Args...> Listeners::* event, const Given&... arguments);

  IZephLogger& logger_;
  StateMachineSettings settings_;
  std::vector<std::pair<std::string, Owned<IZephStateBase>>> states_;
  std::deque<QueuedState> queue_;
  // RunState adds each state once its Setup is over, so the active one is on top; RequestPrevious
  // takes entries off again, and Finish empties it.
  std::vector<QueuedState> history_;
  std::vector<std::unique_ptr<StateMachineEventHandle>> handles_;
  // Cancelled by Dispose and by the destructor, and replaced at each start.
  CancelSource run_;
  // While an exit is under way both are true; Finish clears them together.
  bool isRunning_ = false, isExitRequested_ = false;
  StateInfo active_;
};

/// What its states have begun elsewhere ends as well, but calls none of them back.
IzephStateMachine::~IzephStateMachine() {
  // The states go before the cancellation, so that whatever it wakes finds them gone. In the other
  // order it would run while they still exist.
  states_.clear();
  run_.cancel();
}

// What its owner asks

IZephStateMachine& IzephStateMachine::RegisterUniqueState(Owned<IZephStateBase> state, std::string identifier) {
  if (!state) throw std::invalid_argument("StateWrapper cannot have null state as the wrapped state");
  if (identifier.empty()) identifier = classOf(*state).fullName;
  // The refusal also keeps states_ from growing while StartStateMachine loops over it and calls
  // into the states.
  if (isRunning_) {
    logger_.W("StateMachine: Can't add new state while the state machine is running.");
  } else if (Find(identifier)) {
    logger_.W(
        "StateMachine: Attempted to add a state machine but a state with the same identifier was added before. If "
        "you're adding two instances of the same state class, make sure you input an identifier to separate them.");
  } else {
    // The state has its machine before anything else is called on it, so OnMachineStarted can
    // already use StateMachine().
    state->SetStateMachine(*this);
    states_.emplace_back(std::move(identifier), std::move(state));
  }
  return *this;
}

IZephStateBase* IzephStateMachine::Find(const std::string& identifier) const {
  auto found = std::find_if(states_.begin(), states_.end(), [&](auto& state) { return state.first == identifier; });
  return found == states_.end() ? nullptr : found->second.get();
}

IzephStateMachine::QueuedState IzephStateMachine::RequestFor(const std::string& identifier,
                                                             Parameters parameters) const {
  IZephStateBase* state = Find(identifier);
  if (!state) throw StateMachineException("Invalid state identifier: " + identifier);
  return {{&classOf(*state), identifier}, std::move(parameters)};
}

void IzephStateMachine::StartStateMachine(const std::string& identifier, Parameters parameters) {
  if (isExitRequested_) return logger_.W("StateMachine: Exit not yet complete!");
  if (isRunning_) return logger_.W("StateMachine: Cannot start machine twice.");
  // An unknown identifier throws here, before any flag or queue has changed, so a failed start
  // leaves the machine as it was.
  QueuedState request = RequestFor(identifier, std::move(parameters));
  StateInfo entry = request.info;
  isRunning_ = true;
  queue_.push_back(std::move(request));
  run_ = CancelSource();
  // Goes in the order of registration. With A, B and C registered and a start in B, the calls are
  // A started, B started, B start state, C started. The first request is queued already, so what a
  // state enqueues here comes behind it.
  for (auto& [name, state] : states_) {
    Guard([&] { state->OnMachineStarted(); }, name, "OnMachineStarted");
    if (name == identifier) Guard([&] { state->OnMachineStartState(); }, name, "OnMachineStartState");
  }
  Raise(&Listeners::started, entry);
  RunStates().forget();
}

bool IzephStateMachine::CanInteract() const {
  if (!isRunning_)
    logger_.W("StateMachine: Cannot interact with machine until the state machine starts.");
  else if (isExitRequested_)
    logger_.W("StateMachine: Cannot interact with machine if exit was requested");
  return isRunning_ && !isExitRequested_;
}

void IzephStateMachine::Request(const std::string& identifier, Parameters parameters, StateRequestType type) {
  if (!CanInteract()) return;
  // Looked up before the queue is cleared: a switch to an unknown identifier throws and leaves the
  // waiting requests in place.
  QueuedState request = RequestFor(identifier, std::move(parameters));
  StateInfo info = request.info;
  if (type == StateRequestType::Switch) queue_.clear();
  queue_.push_back(std::move(request));
  Raise(&Listeners::requested, info, type);
}

void IzephStateMachine::EnqueueState(const std::string& identifier, Parameters parameters) {
  Request(identifier, std::move(parameters), StateRequestType::Enqueue);
}
void IzephStateMachine::SwitchToState(const std::string& identifier, Parameters parameters) {
  Request(identifier, std::move(parameters), StateRequestType::Switch);
}

void IzephStateMachine::RequestPrevious(StateRequestType type) {
  // Checked here as well as in Request, because a refusal there would come after the history had
  // lost its entry.
  if (!CanInteract()) return;
  if (history_.empty()) return logger_.W("StateMachine: No previous state found to switch to");
  // With A and then B begun, and B still active, the history is A, B. The first call asks for B
  // again and leaves A; the second asks for A and leaves nothing. Whatever is begun this way is
  // added to the history anew.
  QueuedState previous = std::move(history_.back());
  history_.pop_back();
  Request(previous.info.identifier, std::move(previous.parameters), type);
}

void IzephStateMachine::RequestExit() {
  if (!isRunning_) return logger_.W("StateMachine: Cannot exit machine if it is not running.");
  if (isExitRequested_) return logger_.W("StateMachine: Exit was already requested!");
  queue_.clear();
  // Entry isn't interrupted by this. The loop sees the flag once Entry has ended, and Exit and
  // CleanUp still run. CanInteract refuses requests from now on, so the queue is still empty when
  // Finish is reached.
  isExitRequested_ = true;
}

Task<> IzephStateMachine::WaitUntilMachineExit() {
  // Dispose leaves isRunning_ as it is, so without the second condition a wait on a disposed
  // machine would not end.
  co_await when([this] { return !isRunning_ || run_.isCancelled(); });
}

StateMachineEventHandle& IzephStateMachine::RequestEventHandle() {
  // Each handle is an object of its own on the heap, so the reference stays valid when the vector
  // grows.
  return *handles_.emplace_back(std::make_unique<StateMachineEventHandle>());
}

void IzephStateMachine::Dispose() {
  run_.cancel();
  for (auto& handle : handles_) handle->ClearAllListeners();
}

template <class... Args, class... Given>
void IzephStateMachine::Raise(Event<Args...> Listeners::* event, const Given&... arguments) {
  // Goes by index because a listener may call RequestEventHandle, and the growing vector would
  // invalidate iterators.
  for (std::size_t i = 0; i < handles_.size(); ++i) (*handles_[i]->all_.*event)(arguments...);
}

// How states run

Task<> IzephStateMachine::RunStates() {
  while (!isExitRequested_) {
    co_await when([this] { return !queue_.empty() || isExitRequested_; }, run_.token());
    if (isExitRequested_) break;
    QueuedState request = std::move(queue_.front());
    queue_.pop_front();
    // The request has already made the active state leave, and is now dropped. If A is active and
    // A is asked for, A goes through Exit and CleanUp and the machine then waits with no state
    // running, while active_ still names A.
    if (settings_.dontSwitchToSameState && request.info.identifier == active_.identifier) continue;
    co_await RunState(std::move(request));
    // Catches a Dispose from CleanUp or from a listener after Exit. With an exit requested too,
    // the loop would otherwise end normally and call Finish.
    run_.token().throwIfCancelled();
  }
  Finish();
}

Task<> IzephStateMachine::RunState(QueuedState request) {
  StateInfo info = active_ = request.info;
  // Never null: RequestFor has found the state already, and states are not removed before the
  // machine is destroyed.
  IZephStateBase& state = *Find(info.identifier);
  Raise(&Listeners::changed, info);
  run_.token().throwIfCancelled();
  Guard([&] { state.SetupWith(request.parameters); }, info.identifier, "Setup");
  // Only now, since Setup reads the parameters from the request. A Setup that asks for the
  // previous state therefore gets the one before its own. Guard has caught any failure, so a state
  // whose Setup threw is in the history too.
  history_.push_back(std::move(request));

  Raise(&Listeners::beforeEntry, info);
  co_await RunPhase(state, &IZephStateBase::Entry, info.identifier, "Entry");
  Raise(&Listeners::afterEntry, info);
  co_await nextFrameWhen([this] { return !queue_.empty() || isExitRequested_; }, run_.token());

  Raise(&Listeners::beforeExit, info);
  co_await RunPhase(state, &IZephStateBase::Exit, info.identifier, "Exit");
  Raise(&Listeners::afterExit, info);
  Guard([&] { state.CleanUp(); }, info.identifier, "CleanUp");
}

Task<> IzephStateMachine::RunPhase(IZephStateBase& state, AsyncPhase phase, std::string identifier, const char* stage) {
  // A copy, so that the cancelled path below reads no member and also holds when the machine is
  // being destroyed.
  CancelToken run = run_.token();
  run.throwIfCancelled();  // the machine has been disposed, which any phase or listener may do
  try {
    co_await (state.*phase)(run).endedBy(run);
  } catch (...) {
    // After a disposal an exception is the expected end and is not logged. A cancellation that
    // comes from the phase itself, while the run goes on, is logged like any other failure.
    if (!run.isCancelled()) LogFailure(identifier, stage);
  }
  run.throwIfCancelled();
}

template <class Phase>
void IzephStateMachine::Guard(Phase phase, const std::string& identifier, const char* stage) {
  try {
    phase();
  } catch (...) {  // whatever a phase throws, the machine goes on
    LogFailure(identifier, stage);
  }
}

void IzephStateMachine::LogFailure(const std::string& identifier, const char* stage) {
  // Reads the exception that is being handled, so it must be called from within a catch block.
  logger_.E("StateMachine: An exception occured during execution of state " + identifier + " - " + stage +
            " phase. Will continue normally. " + console::trace(std::current_exception()) + " ");
}

void IzephStateMachine::Finish() {
  // Both flags fall before anyone is told, so that a listener of the exit event can start the
  // machine again at once.
  isExitRequested_ = isRunning_ = false;
  history_.clear();
  // With the identifier empty, dontSwitchToSameState does not swallow a restart in the state that
  // was active last.
  active_ = {};
  for (auto& [name, state] : states_) Guard([&] { state->OnMachineExit(); }, name, "OnMachineExit");
  Raise(&Listeners::exit);
}

void ZephStateMachineInstaller::Install(Container& container) {
  container.bindInstance<const StateMachineSettings>(settings_);
  container.bindFactory<IzephStateMachine, IZephStateMachine>();
}

}  // namespace ladle::zeph::inline state_machine
