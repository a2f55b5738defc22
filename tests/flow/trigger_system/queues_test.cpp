/*
 * Tests how graphs started by a signal take turns in a queue, survive in the preferences and
 * resume. A test registers graphs and triggers with OnBell, builds a world with Open, fires
 * BellRang through Ring, and compares what Printed returns and what Stored still holds. Printed
 * moves the loop on and hands back only the text that is new since its last call, so the order of
 * those calls matters. Opening again plays a restart: unfinished runs come back from their stored
 * records, not from memory.
 */
#include "flow/graphs/flow_graph.hpp"
#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_queue_context.hpp"
#include "flow_test.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::HasSubstr;
using testing::Not;

namespace ladle::zeph {
FIELDS(BellRang, _guestName, times)
}

namespace {

// Fires the bell from inside a running graph, so a graph triggered by that bell starts itself
// again. The guest is empty, and times_ comes from the step's JSON.
class RingAgainNode final : public ActionNode {
  void Act() override { bus_->fire(BellRang{"", times_()}); }
  In<int> times_;
  SignalBus* bus_ = nullptr;
  DESCRIBED(RingAgainNode);
  WANTS(RingAgainNode, bus_);
};
FIELDS_OF(RingAgainNode, FlowNode, times_)

/// Prints the checkpoint's context, and makes it longer.
class MarkNode final : public ActionNode {
  void Act() override {
    // The brackets make an empty context visible: the first mark of a run prints "[]" and leaves
    // "m", the next prints "[m]".
    console::info("[" + FlowGraph().CheckpointContext() + "]");
    FlowGraph().SetCheckpointContext(FlowGraph().CheckpointContext() + "m");
  }
  DESCRIBED(MarkNode);
};
FIELDS_OF(MarkNode, FlowNode)

struct Place final : IFlowGraphTriggerFilter {
  bool ApplyFilter(const FlowGraphTrigger& trigger) const override {
    // A trigger without a world passes everywhere; one with a world passes only while that world
    // is the open one.
    return trigger.worldId.empty() || trigger.worldId == open;
  }
  std::string open;
};

struct Queues : FlowTest {
  /// A graph that begins when the bell rings so many times.
  void OnBell(int times, const std::string& name, const std::string& queue, const std::string& steps) {
    Write("graphs/" + name + ".json", "{'queueIdentifier': '" + queue +
                                          "', 'flowGraph': {'inputFields': [{'name': 'Guest Name'}], 'steps': [" +
                                          steps + "]}}");
    // Only times is compared with a target; _guestName is listed without a check, so the guest is
    // free. After OnBell(1, ...), Ring(1, "c") starts the graph and Ring(2, "nobody") does not.
    const std::string trigger = "{'eventType': 'BellRang', 'targetGraphs': ['" + name +
                                "'], 'properties': [{'propertyName': '_guestName'}, {'propertyName': 'times', "
                                "'checkProperty': true, 'targetValue': '" +
                                toText(times) + "'}]}";
    EXPECT_EQ(fromJson(triggers.graphTriggers.emplace_back(), Quoted(trigger)), JsonProblems());
  }
  void Ring(int times, const std::string& guest = "") { project.signals().fire(BellRang{guest, times}); }
  // The queue's name is the end of the key, so this sees the queue "Main" and no other. It is
  // empty once the queue has nothing left to resume.
  std::string Stored() const { return preferences.text("FlowGraphQueueKey_Main"); }

  Place place;
  const std::string sayGuest = "{'node': 'PrintNode', 'message': {'input': 'Guest Name'}},";
};

TEST_F(Queues, RunsTakeTurnsAndResumeWhereTheyWere) {
  Write("graphs/inner.json", "{'steps': [{'node': 'MarkNode'}," + waitASecond + "{'node': 'MarkNode'}]}");
  OnBell(1, "Greet", "Main",
         Say("(") + "{'node': 'SubGraphNode', 'guid': 'sub', 'subgraph': 'graphs/inner.json'}," + sayGuest + Say(")"));
  Open();
  Ring(1, "a@b");
  Ring(2, "nobody");
  Ring(1, "c");
  // The first run has reached the wait inside the inner graph. The ring with 2 matched no trigger,
  // and the run for "c" is still waiting its turn, so its "(" is missing.
  EXPECT_EQ(Printed(1.5), "([]");
  EXPECT_EQ(preferences.text("FlowGraphQueueContextKey"), "Main");
  const std::string stored = Stored();
  EXPECT_THAT(
      stored,
      testing::StartsWith(
          R"({"identifier":"Greet","type":"zeph.BellRang","data":"{\"_guestName\":\"a\u0040b\",\"times\":1}",)"
          R"("eventFields":["_guestName","times"],"checkpointGuidList":["sub","wait"],"checkpointContext":"m"}@{)"));

  Open();
  // The resumed run must leave the store untouched until it passes its checkpoint, since stopping
  // in one of these frames has to lead back to the same place.
  for (int frame = 0; frame < 100; ++frame) {
    loop.frame();
    ASSERT_EQ(Stored(), stored) << "a kill in frame " << frame << " would lose something";
  }
  // Stops in the very frame that prints the last step, so the check below shows that the record
  // goes in that frame and not later. The limit of 200 frames ends the loop if the text never
  // comes.
  for (int frame = 0; frame < 200 && !printed.ends_with("c)"); ++frame) loop.frame();
  // The resumed run repeats neither "(" nor the first mark: it goes on behind the wait with its
  // context "m". The second run starts afresh, so its first mark prints "[]" again.
  EXPECT_EQ(Printed(), "[m]a@b)([][m]c)");
  EXPECT_EQ(Stored(), "") << "in the frame of the last step";
  EXPECT_EQ(errors, "");
}

// The unknown node ends the first run and removes its record, and the second still gets its turn.
// The last Open prints nothing because both records are gone by then.
TEST_F(Queues, AFailedRunTakesOnlyItsOwnRecordAlong) {
  OnBell(1, "Broken", "Main", "{'node': 'Shoe'}");
  OnBell(2, "Sound", "Main", Say("a") + waitASecond + Say("b"));
  Open();
  Ring(1);
  Ring(2);
  EXPECT_EQ(Printed(1.5), "a");
  EXPECT_THAT(errors, HasSubstr("there is no node \"Shoe\""));
  EXPECT_THAT(Stored(), testing::AllOf(HasSubstr("Sound"), Not(HasSubstr("Broken"))));
  EXPECT_EQ(Printed(1), "b");
  Open();
  EXPECT_EQ(Printed(5), "");
}

TEST_F(Queues, AnUnreadableRecordIsDroppedAlone) {
  OnBell(1, "Greet", "Main", sayGuest);
  auto record = [](const std::string& graph, const std::string& type, const std::string& data) {
    return Quoted("{'identifier':'" + graph + "','type':'" + type + "','data':'" + data +
                  "','eventFields':['_guestName']}");
  };
  const std::string ann = "{\\'_guestName\\':\\'Ann\\'}";
  // The names of the queues are separated by commas. The empty name and the repeated one must do
  // no harm: reading "Main" twice would print "Ann" twice.
  preferences.set("FlowGraphQueueContextKey", ",Main,Main");
  // Of the six pieces only the last can run. Before it come a cut-off record, an empty one, an
  // unknown event type, data that does not parse and a graph that does not exist.
  preferences.set("FlowGraphQueueKey_Main",
                  join({"{\"iden", "", record("Greet", "Gone", ann), record("Greet", "BellRang", "["),
                        record("Gone", "BellRang", ann), record("Greet", "BellRang", ann)},
                       "@"));
  Open();
  EXPECT_EQ(Printed(2), "Ann");
  EXPECT_EQ(Stored(), "");
  EXPECT_THAT(log.lines, HasSubstr("W: Error deserializing QueuedFlowGraphData JSON\n"));
  EXPECT_THAT(log.lines, HasSubstr("W: Unable to resolve event data while deserializing QueuedFlowGraphData JSON\n"));
}

TEST_F(Queues, RunsWhoseGraphsDoNotComeStayStored) {
  OnBell(1, "Old", "Main", waitASecond + Say("old"));
  OnBell(2, "New", "Main", Say("new"));
  Open();
  Ring(1);
  loop.run(1.5);
  const std::string stored = Stored();
  Open();
  loop.run(0.9);
  // One frame now takes 11 seconds, more than the 10 the load is given, so the stored run's graph
  // times out. The step has to go back to a sixtieth before the next ring, or that load would time
  // out too.
  static_cast<VirtualClock&>(loop.clock()).setStep(11);  // each frame of the load lasts too long
  loop.run(40);
  static_cast<VirtualClock&>(loop.clock()).setStep(1.0 / 60);
  EXPECT_THAT(log.lines, HasSubstr("E: Timed out after 10 seconds"));
  Ring(2);
  EXPECT_EQ(Printed(2), "new");
  // The new run came and went without changing the older record, which the next Open then picks
  // up.
  EXPECT_EQ(Stored(), stored);
  Open();
  EXPECT_EQ(Printed(3), "old");
}

TEST_F(Queues, ASecondWorldLeavesTheRunsOfTheFirstAlone) {
  OnBell(1, "Greet", "Main", Say("a") + "{'node': 'WaitNode', 'seconds': 5}," + Say("b"));
  Open();
  Ring(1);
  EXPECT_EQ(Printed(1.5), "a");
  auto second = std::make_unique<World>(*this);
  // The second world shares the preferences while the first still waits. Had it taken up the
  // stored run as well, more than a single "b" would appear here.
  EXPECT_EQ(Printed(10), "b");
  world = std::move(second);
  Ring(1);
  EXPECT_EQ(Printed(10), "ab");
}

TEST_F(Queues, ARunThatIsMeantForOneWorldWaitsForIt) {
  project.bindInstance<IFlowGraphTriggerFilter>(place);
  OnBell(1, "Local", "Main", waitASecond + Say("local"));
  // Has to stand before the next OnBell, because back() means the trigger added last.
  triggers.graphTriggers.back().worldId = place.open = "Diner";
  OnBell(2, "Anywhere", "Main", Say("anywhere"));
  Open();
  Ring(1);
  Ring(2);
  EXPECT_EQ(Printed(1.5), "");
  place.open = "Trattoria";
  Open();
  // The filter holds back the stored run for the Diner, and that run must not block the one behind
  // it, whose trigger names no world.
  EXPECT_EQ(Printed(5), "anywhere");
  place.open = "Diner";
  Open();
  EXPECT_EQ(Printed(5), "local");
  EXPECT_EQ(Stored(), "");
}

TEST_F(Queues, WithoutAQueueAGraphRunsAtOnceAndEndsWithItsWorld) {
  triggers.graphTriggers.emplace_back().eventType = "Shoe";
  OnBell(1, "Greet", "", sayGuest + waitASecond + Say("late"));
  Open();
  EXPECT_THAT(log.lines, HasSubstr("E: The trigger on Shoe cannot be followed"));
  Ring(1, "a");
  Ring(1, "b");
  // With no queue the second run does not wait for the first: both guests appear within half a
  // second, while both graphs are still in their wait.
  EXPECT_EQ(Printed(0.5), "ab");
  // Ends both waiting runs, so "late" is never printed, and the ring after it starts nothing.
  world->container.dispose();
  Ring(1, "c");
  EXPECT_EQ(Printed(2), "");
  EXPECT_EQ(errors, "");
  EXPECT_FALSE(preferences.has("FlowGraphQueueContextKey"));
}

TEST_F(Queues, AGraphThatFiresItsOwnSignalGoesOnFrameByFrame) {
  OnBell(1, "Echo", "", Say("a") + "{'node': 'RingAgainNode', 'times': 1}");
  Open();
  Ring(1);
  // The graph starts itself without end, so this call returns only if a new run waits for a later
  // frame. It also clears the text, and the single frame after it must add exactly one "a".
  Printed(0.5);
  loop.frame();
  EXPECT_EQ(Printed(), "a");
}

TEST_F(Queues, ThoseWhoWaitForALoadShareItsEnd) {
  OnBell(1, "Greet", "", "");
  Open();
  auto& loader = world->container.get<FlowGraphLoader>();
  CancelSource cancel;
  // Both calls join one load, which runs under the first caller's token. Cancelling it gives null
  // to the second caller too, though that one passed no token.
  auto givenUp = loader.GetFlowGraph("Greet", cancel.token()), waiting = loader.GetFlowGraph("Greet", {});
  cancel.cancel();
  EXPECT_EQ(finish(std::move(givenUp)), nullptr);
  EXPECT_EQ(finish(std::move(waiting)), nullptr);

  // The cancelled load is not remembered: asking again loads anew, and both callers get the same
  // object.
  auto first = loader.GetFlowGraph("Greet", {}), second = loader.GetFlowGraph("Greet", {});
  auto data = finish(std::move(first));
  ASSERT_NE(data, nullptr);
  EXPECT_EQ(data->identifier, "Greet");
  EXPECT_EQ(finish(std::move(second)), data);
}

}  // namespace
