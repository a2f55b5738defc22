/*
 * Plays tutorials inside a whole opened game and checks when they start, wait their turn or are
 * skipped. A test first writes its tutorials, triggers, gates and preferences, and only then calls
 * Open. After that it fires signals or asks the starter directly, lets the loop run, and reads the
 * active tutorial, the completion marks and the queue saved in the preferences. That saved queue
 * is also how a test pretends that an earlier session was killed.
 */
#include "classroom.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/runtime/tutorial_canvas.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "support/finish.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using Outcome = TutorialStarter::Outcome;

// Steps without their enclosing brackets. The wait of 2 seconds sets the run lengths below: after
// 1.5 seconds a lesson is still active, after 2.5 it is over.
const std::string lesson = R"({"node": "WaitNode", "seconds": 2}, {"node": "CompleteNode"})";

struct Starting : Classroom {
  /// The tutorial starts when one called `cause` is about to.
  void Trigger(const std::string& target, const std::string& cause, const char* signal = "TutorialAboutToStartEvent") {
    // The reference points into the vector, so the trigger must be filled before another one is
    // added.
    TutorialTrigger& trigger = triggers.eventTriggers.emplace_back();
    trigger.targetTutorial = target;
    trigger.eventType = signal;
    auto& property = trigger.properties.emplace_back();
    property.propertyName = "TutorialIdentifier";
    // With the check on, a signal for another identifier does not count, which is why "other"
    // starts nothing below.
    property.checkProperty = true;
    property.targetValue = cause;
  }
  void Fire(const std::string& cause) { container.signals().fire(TutorialAboutToStartEvent{cause}); }
  void GateBoostsBy(const std::string& id) {
    triggers.enableBoostGenerationWhenTutorialComplete = true;
    triggers.boostEnablerTutorialId = id;
  }
  bool BoostsCome() const { return state.persistentBoostData.boostGenerationIsEnabled; }
  // Identifiers joined by colons with the active one in front: "A:B" while A plays and B waits.
  std::string Saved() const { return preferences.text("TutorialQueueKey_USWorld"); }
  std::string Active() { return Starter().ActiveTutorial() ? Starter().ActiveTutorial()->identifier : ""; }
};

TEST_F(Starting, TwoTriggersAtOnceTakeTurnsOnOneCanvas) {
  Write("A", lesson);
  Write("B", lesson);
  // A is asked for twice but queued once, so the saved queue becomes "A:B" and not "A:B:A".
  for (auto* target : {"A", "B", "A"}) Trigger(target, "bell");
  Open();
  Fire("other");
  loop.run(1.5);
  EXPECT_EQ(Active(), "");

  Fire("bell");
  // Held to show that B plays on the very same canvas, and that the canvas is gone once the queue
  // is empty.
  Ref<TutorialCanvas> canvas = scene.get<TutorialCanvas>();
  EXPECT_EQ(Active(), "A");
  EXPECT_EQ(Saved(), "A:B");
  EXPECT_TRUE(ads->areInterstitialsStopped && Get<ITutorialManager>().ActiveTutorialExists());
  loop.run(2.5);
  EXPECT_EQ(Active(), "B");
  EXPECT_EQ(Saved(), "B");
  EXPECT_THAT(scene.getAll<TutorialCanvas>(), ElementsAre(canvas.get()));

  loop.run(2.5);
  EXPECT_TRUE(IsComplete("A") && IsComplete("B"));
  EXPECT_EQ(Saved(), "");
  EXPECT_FALSE(canvas || ads->areInterstitialsStopped || Get<TutorialDataLoadingSystem>().CanvasLoaded());
  Fire("bell");
  EXPECT_EQ(Count("Attempted to start"), 0) << "nobody listens any more";
  EXPECT_EQ(finish(Starter().TutorialSequence("A")), Outcome());
  EXPECT_EQ(finish(Starter().TutorialSequence("Nowhere")), Outcome());
}

TEST_F(Starting, OneThatEndsIncompleteComesAgainAndKnowsIt) {
  // The first run finds no earlier attempt, passes over the CompleteNode and ends incomplete. The
  // second finds that attempt and completes.
  Write("A", R"({"node": "IfNode", "condition": {"node": "IsTutorialAttempted"},
                      "True": [{"node": "CompleteNode"}]})");
  Open();
  EXPECT_EQ(finish(Starter().TutorialSequence("A")), (Outcome{true, false}));
  EXPECT_EQ(finish(Starter().TutorialSequence("A")), (Outcome{true, true}));
}

TEST_F(Starting, WhatAKillInterruptedIsCompletedUnlessItMayComeAgain) {
  Write("A", lesson);
  Write("Again", lesson, R"("continueAfterRelaunch": true, )");
  Write("Next", lesson);
  Trigger("Next", "A", "TutorialCompleteEvent");
  GateBoostsBy("A");
  // An unknown name, an empty one, A, and one that may continue after a relaunch. A is completed
  // without being played, which sets off Next, while Again is neither completed nor kept in the
  // queue.
  preferences.set("TutorialQueueKey_USWorld", "Gone::A:Again");
  Open();
  loop.run(1.5);
  EXPECT_TRUE(IsComplete("A") && BoostsCome());
  EXPECT_FALSE(IsComplete("Again"));
  EXPECT_EQ(Active(), "Next") << "names that the world lacks hold nothing up";
  EXPECT_EQ(Saved(), "Next");
}

TEST_F(Starting, GoesOnWhenTheDataComesTooLateForTheRestore) {
  Write("A", lesson);
  preferences.set("TutorialQueueKey_USWorld", "A");
  loop.clock().setScale(1200);  // the few frames of loading last a minute
  Open();
  loop.frame(), loop.frame();
  loop.clock().setScale(1);
  EXPECT_EQ(Count("Timed out after 10 seconds while waiting for tutorial datas"), 1);
  EXPECT_EQ(finish(Starter().TutorialSequence("A")), (Outcome{true, true}));
}

TEST_F(Starting, ABrokenGraphHoldsNothingUp) {
  // The loop has a true condition and no action, so it could never end by itself. It stands before
  // B in the queue, so B completing shows that the queue moved on.
  Write("Broken", R"({"node": "WhileNode", "condition": true, "whileAction": null}, {"node": "CompleteNode"})");
  Write("B", lesson);
  Trigger("Broken", "bell");
  Trigger("B", "bell");
  GateBoostsBy("Broken");
  Open();
  Fire("bell");
  loop.run(4);
  EXPECT_EQ(Count("has failed, and is left out"), 1);
  EXPECT_TRUE(IsComplete("B") && BoostsCome());
  EXPECT_FALSE(Starter().TutorialInProgress() || ads->areInterstitialsStopped);
  EXPECT_EQ(Saved(), "");
}

TEST_F(Starting, OneThatDoesNotLoadOpensItsGatesAndLetsTheOthersRun) {
  List("Missing");
  Write("B", lesson);
  // B hangs on the completion of a tutorial that cannot be played, and must come all the same.
  Trigger("B", "Missing", "TutorialCompleteEvent");
  GateBoostsBy("Missing");
  Open();
  loop.run(1.5);
  EXPECT_EQ(Count("or its canvas did not load"), 1);
  EXPECT_TRUE(BoostsCome());
  EXPECT_EQ(Active(), "B");
}

TEST_F(Starting, WithoutTheCanvasAllOpens) {
  Write("A", lesson);
  GateBoostsBy("A");
  economy.tutorials.canvasAddress = "Missing";
  Open();
  loop.run(1.5);
  EXPECT_TRUE(BoostsCome());
}

TEST_F(Starting, ADeveloperSkipsOneWithoutItsSignal) {
  Write("A", lesson);
  Trigger("A", "bell");
  // The bell is never fired here; the preference alone completes A, and no canvas is made for it.
  preferences.set("AUTOCOMPLETE_A", 1);
  Open();
  loop.run(1.5);
  EXPECT_TRUE(IsComplete("A"));
  EXPECT_FALSE(scene.get<TutorialCanvas>());
}

TEST_F(Starting, NoTriggerCountsWhereTutorialsAreOff) {
  Write("A", lesson);
  Trigger("A", "bell");
  room->session.DisableTutorials = true;
  Open();
  Fire("bell");
  loop.run(1.5);
  EXPECT_EQ(Active(), "");
  // With tutorials off a direct request still reports completion, so whoever waits for the
  // sequence can go on.
  EXPECT_TRUE(finish(Starter().TutorialSequence("A")).completed);
}

}  // namespace
}  // namespace ladle::world
