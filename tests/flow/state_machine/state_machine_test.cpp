/*
 * Drives a state machine frame by frame and compares a transcript of what it did. The test states
 * append short marks to one shared string, run() lets frames pass and takes the marks written
 * since it was last called, and the recording logger holds warnings and errors for similar checks.
 * The fixture gets its machine from a container and registers four states, whose names turn up in
 * that order when the machine starts and exits.
 */
#include "flow/state_machine/state_machine.hpp"

#include <gmock/gmock.h>

#include "flow/state_machine/state.hpp"
#include "flow/state_machine/state_machine_installer.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/waits.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::HasSubstr;

namespace {

// States and listeners write here; the fixture's constructor clears it and run() empties it.
std::string told;

/// Writes down its phases: "A(" is set up and enters, "-" leaves and ")" cleans up.
template <class... Parameters>
struct TellingState : ZephStateBase<Parameters...> {
  explicit TellingState(std::string name, int frames = 0) : name(std::move(name)), frames(frames) {}
  // These three mark the life of the machine: "<A" when it starts, "!" for the state it starts
  // with, and "A>" when it exits.
  void OnMachineStarted() override { told += "<" + name; }
  void OnMachineStartState() override { told += "!"; }
  void OnMachineExit() override { told += name + ">"; }
  void Setup(Parameters... parameters) override {
    // The parameters follow the name, so Buying set up with 7 and "leeks" writes "B7leeks".
    told += name;
    ((told += Value(parameters).text()), ...);
  }
  Task<> Entry(CancelToken token) override {
    told += "(";
    // With no frames to wait for, the entry ends without suspending; A waits for one.
    for (int i = 0; i < frames; ++i) co_await nextFrame(token);
  }
  Task<> Exit(CancelToken) override {
    told += "-";
    co_return;
  }
  void CleanUp() override { told += ")"; }
  std::string name;
  int frames;
};
struct Browsing final : TellingState<> {
  using TellingState::TellingState;
};
struct Buying final : TellingState<int, std::string> {
  using TellingState::TellingState;
};
struct Broken final : TellingState<int> {
  using TellingState::TellingState;
  // Without a co_ keyword this is no coroutine, so the exception leaves the call itself instead of
  // being kept in a task. It also writes no "(".
  Task<> Entry(CancelToken) override { throw std::runtime_error("no plates"); }
};

struct StateMachine : testing::Test {
  StateMachine() {
    told.clear();
    container.bindInstance<IZephLogger>(log);
    container.install<ZephStateMachineInstaller>(StateMachineSettings());
    container.start();
    // Takes the factory by injection and calls it once; the machine is then moved out, so it
    // outlives this helper.
    struct Owner {
      INJECTED(Owner, (ZephStateMachineFactory machines)) : machine(machines()) {}
      Owned<IZephStateMachine> machine;
    };
    machine = std::move(container.make<Owner>()->machine);
    // A state registered without an identifier goes by the full name of its class. D is a Browsing
    // like A and therefore needs an identifier of its own.
    machine->RegisterUniqueState(makeOwned<Browsing>("A", 1))
        .RegisterUniqueState(makeOwned<Buying>("B"))
        .RegisterUniqueState(makeOwned<Broken>("C"))
        .RegisterUniqueState(makeOwned<Browsing>("D"), "second");
  }
  // With 0 no frame passes, and only what has been written so far is taken.
  std::string run(int frames = 1) {
    for (; frames > 0; --frames) loop.frame();
    return std::exchange(told, "");
  }

  Loop loop{std::make_unique<VirtualClock>()};
  RecordingLogger log;
  Container container;
  // Declared last, so it is destroyed first, while the container, the log and the loop still
  // exist.
  Owned<IZephStateMachine> machine;
};

TEST_F(StateMachine, EachStateGoesThroughAllPhases) {
  machine->StartStateMachine<Browsing>();
  EXPECT_TRUE(machine->CheckCurrentState<Browsing>());
  machine->EnqueueState<Buying>(7, "leeks");
  machine->EnqueueState("second");
  // The first state is set up and begins to enter inside StartStateMachine, before a frame has
  // passed.
  EXPECT_EQ(run(0), "<A!<B<C<DA(");
  EXPECT_EQ(run(1), "");  // A has entered now, and looks for requests in the next frame
  EXPECT_EQ(run(1), "-)B7leeks(");
  EXPECT_EQ(run(3), "-)D(");
  EXPECT_TRUE(machine->CheckCurrentState("second"));
  EXPECT_TRUE(machine->CheckCurrentState<Browsing>());  // another object of that class
  machine->EnqueueState<Buying>(1, "beans");
  // A switch discards what was queued. Three frames are enough to tell: A enters during one of
  // them and would leave for B in the third if the request for beans were still there.
  machine->SwitchToState<Browsing>();
  EXPECT_EQ(run(3), "-)A(");
  EXPECT_EQ(log.lines, "");
}

TEST_F(StateMachine, GoesOnAfterAFailure) {
  machine->StartStateMachine<Broken>(1);
  EXPECT_EQ(log.lines, "E: StateMachine: An exception occured during execution of state " + classOf<Broken>().fullName +
                           " - Entry phase. Will continue normally. std.runtime_error: no plates \n");
  log.lines.clear();
  // Parameters given by identifier are not checked by the compiler: Buying takes a number and a
  // text, and gets one text.
  machine->SwitchToState(classOf<Buying>().fullName, {"no number"});
  // Setup fails before B writes its name, but the machine goes on to the entry, hence the "(" that
  // follows C's ")" directly.
  EXPECT_EQ(run(2), "<A<B<C!<DC1-)(");
  EXPECT_THAT(log.lines, HasSubstr("- Setup phase."));
}

TEST_F(StateMachine, DropsTheActiveStateWhenItIsAskedForAgain) {
  machine->SetSettings({.dontSwitchToSameState = true});
  machine->StartStateMachine("second");
  run();
  machine->SwitchToState("second");
  EXPECT_EQ(run(3), "-)");  // it has left, and no other has come
  // The setting still holds against the state that has left, so asking for it once more enters
  // nothing.
  machine->EnqueueState("second");
  EXPECT_EQ(run(3), "");
  machine->RequestExit();
  EXPECT_EQ(run(), "A>B>C>D>");
}

TEST_F(StateMachine, GoesBack) {
  machine->StartStateMachine<Buying>(1, "leek");
  machine->EnqueueState("second");
  run(3);
  machine->SwitchToPreviousState();  // the newest is the active one itself
  EXPECT_EQ(run(3), "-)D(");
  // Two calls reach two entries back: D, then B, which is set up again with the parameters it had
  // then.
  machine->EnqueuePreviousState();
  machine->EnqueuePreviousState();
  EXPECT_EQ(run(6), "-)D(-)B1leek(");
}

TEST_F(StateMachine, LeavesThroughItsPhasesAndStartsAgain) {
  struct Waiter : Lifetime {
    Task<> wait(IZephStateMachine& machine) {
      co_await machine.WaitUntilMachineExit();
      told += "over";
    }
  };
  auto waiter = makeOwned<Waiter>();
  machine->StartStateMachine("second");
  waiter->wait(*machine).forget();
  machine->EnqueueState<Buying>(1, "leek");
  machine->RequestExit();
  run(0);
  // The queued Buying does not appear, as the exit comes first.
  EXPECT_EQ(run(3), "-)A>B>C>D>over");
  EXPECT_EQ(machine->GetCurrentState().type, nullptr);
  EXPECT_EQ(machine->GetCurrentState().identifier, "");
  machine->StartStateMachine("second");
  EXPECT_EQ(run(0), "<A<B<C<D!D(");
  // The new run has only D in its history, so the first call finds it and the second warns. An
  // entry left from the last run would keep the second call quiet.
  for (int i = 0; i < 2; ++i) machine->EnqueuePreviousState();
  EXPECT_EQ(log.lines, "W: StateMachine: No previous state found to switch to\n") << "none of the last run";

  waiter->wait(*machine).forget();
  // Disposal wakes the waiter too, but takes no state through its exit: "over" is all that is
  // written.
  machine->Dispose();
  EXPECT_EQ(run(3), "over");
}

TEST_F(StateMachine, TellsItsListenersEachStep) {
  auto& handle = machine->RequestEventHandle();
  Subscriptions listening;
  auto tell = [](const char* what) {
    return [what](const StateInfo& state) { told += std::string(what) + state.identifier + " "; };
  };
  listening += handle.OnStateMachineStarted(tell("started "));
  listening += handle.OnCurrentStateChanged(tell("changed "));
  listening += handle.OnBeforeStateEntry(tell("entering "));
  listening += handle.OnAfterStateEntry(tell("entered "));
  listening += handle.OnBeforeStateExit(tell("leaving "));
  listening += handle.OnAfterStateExit(tell("left "));
  listening += handle.OnStateMachineExit([] { told += "over"; });
  listening += handle.OnStateRequested([](const StateInfo& state, StateRequestType type) {
    told += (type == StateRequestType::Switch ? "switch " : "enqueue ") + state.identifier + " ";
  });
  machine->StartStateMachine("second");
  // The change is told before Setup writes "D", and the two entry events enclose the "(".
  EXPECT_EQ(run(2), "<A<B<C<D!started second changed second Dentering second (entered second ");
  machine->SwitchToState("second");
  machine->RequestExit();
  // "left" is told between "-" and ")", so before the state cleans up. The requested switch is
  // announced but gives way to the exit.
  EXPECT_EQ(run(), "switch second leaving second -left second )A>B>C>D>over");
  handle.ClearAllListeners();
  machine->StartStateMachine("second");
  EXPECT_EQ(run(0), "<A<B<C<D!D(");
}

TEST_F(StateMachine, WarnsOfMisuse) {
  auto warned = [this] { return std::exchange(log.lines, ""); };
  machine->EnqueueState("second");
  EXPECT_EQ(warned(), "W: StateMachine: Cannot interact with machine until the state machine starts.\n");
  machine->RequestExit();
  EXPECT_EQ(warned(), "W: StateMachine: Cannot exit machine if it is not running.\n");
  // Another Browsing without an identifier of its own takes the same class name as A; that earns a
  // warning, while a null state throws.
  machine->RegisterUniqueState(makeOwned<Browsing>("E"));
  EXPECT_THAT(warned(), HasSubstr("a state with the same identifier was added before"));
  EXPECT_THROW(machine->StartStateMachine("third"), StateMachineException);
  EXPECT_THROW(machine->RegisterUniqueState(nullptr), std::invalid_argument);

  machine->StartStateMachine("second");
  EXPECT_THROW(machine->EnqueueState("third"), StateMachineException);
  machine->StartStateMachine("second");
  EXPECT_EQ(warned(), "W: StateMachine: Cannot start machine twice.\n");
  machine->RegisterUniqueState(makeOwned<Browsing>("E"), "third");
  EXPECT_EQ(warned(), "W: StateMachine: Can't add new state while the state machine is running.\n");
  // The first call finds the active state itself in the history, so just the second one warns.
  machine->SwitchToPreviousState();
  machine->SwitchToPreviousState();
  EXPECT_EQ(warned(), "W: StateMachine: No previous state found to switch to\n");
  // No frame passes from here on, so the exit stays pending and the three calls after it get a
  // warning each.
  machine->RequestExit();
  machine->RequestExit();
  machine->EnqueueState("second");
  machine->StartStateMachine("second");
  EXPECT_EQ(warned(),
            "W: StateMachine: Exit was already requested!\n"
            "W: StateMachine: Cannot interact with machine if exit was requested\n"
            "W: StateMachine: Exit not yet complete!\n");
}

TEST_F(StateMachine, DisposedByAStateThatLeavesItEntersNoOther) {
  struct Closing final : TellingState<> {
    using TellingState::TellingState;
    Task<> Exit(CancelToken) override {
      // Here the name means the state's own accessor, which hides the fixture of the same name.
      StateMachine().Dispose();
      co_return;
    }
  };
  machine->RegisterUniqueState(makeOwned<Closing>("E"), "closing").StartStateMachine("closing");
  machine->EnqueueState("second");
  told.clear();
  // Neither the cleaning up of E, nor D, nor the exit marks of the others follow the disposal.
  EXPECT_EQ(run(3), "");
}

}  // namespace
