/*
 * Plays small graphs straight through the tutorial manager, without triggers or a queue. SetUp
 * opens the game and makes the canvas, and Begin then wraps a test's steps into a graph for the
 * tutorial T. Two nodes defined here serve as probes: one tells what lies ahead, throws or waits,
 * and the other does nothing but count as a user of the background. Results are read from the log,
 * the recorded analytics, the blocked screen and the saved marks of T.
 */
#include "classroom.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_manager.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/runtime/tutorial_analytics_adapter.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "support/finish.hpp"

namespace ladle::world {
namespace {

using namespace testing;

class TestDimmingNode final : public TutorialActionNode, public ITutorialBackgroundUserNode {
  void Act() override {}
  DESCRIBED(TestDimmingNode);
};
FIELDS_OF(TestDimmingNode, TutorialFlowNode)

/// Tells what it sees ahead, and fails or takes its time if it is to.
class TestStepNode final : public TutorialFlowNode {
  // The order matters: a step that is to look and to fail still tells what it saw before it
  // throws. With zero seconds it ends without waiting at all.
  Task<> ExecuteTutorialNode(CancelToken token) override {
    if (looks_) console::info(BackgroundUserIsNext() ? "ahead: dimming" : "ahead: other");
    if (fails_) throw std::runtime_error("burnt");
    if (seconds_ > 0) co_await seconds(seconds_, token);
  }
  bool looks_ = false, fails_ = false;
  double seconds_ = 0;
  DESCRIBED(TestStepNode);
};
// The JSON keys are these names without the underscore, so "seconds" fills seconds_.
FIELDS_OF(TestStepNode, TutorialFlowNode, looks_, fails_, seconds_)

struct Steps : Classroom {
  // The steps come without brackets, and an empty string gives a graph with no steps, which is not
  // the same as having no graph.
  Task<bool> Begin(const std::string& steps, CancelToken token = {}) {
    auto data = std::make_shared<TutorialData>();
    data->identifier = "T";
    data->graph = zeph::FlowGraphAsset(JsonNode::parse(R"({"steps": [)" + steps + "]}"));
    return Get<ITutorialManager>().StartTutorial(token, data);
  }
  void SetUp() override {
    // Begin brings its own graph, but the marks of T are looked up in the saved state, so the
    // world has to know the name.
    Write("T", "");
    Open();
    loop.run(0.5);
    Get<TutorialDataLoadingSystem>().CreateAndGetCanvas();
    // Drops what the opening itself reported, so that the tests count only their own events.
    analytics.names.clear(), analytics.parameters.clear();
  }
};

TEST_F(Steps, AreReportedAndNumbered) {
  // Number 0 reports before and after, although it throws in between. The second step is no
  // analytics node and uses up no number, so the CompleteNode is 1, and being instant it reports
  // once despite its afterExecution.
  finish(Begin(R"(
    {"node": "TestStepNode", "isAnalyticsNode": true, "beforeExecution": true, "afterExecution": true,
     "analyticsValue": "hello", "fails": true},
    {"node": "TestStepNode"},
    {"node": "CompleteNode", "isAnalyticsNode": true, "instantExecution": true, "afterExecution": true})"));
  EXPECT_THAT(analytics.names, AllOf(SizeIs(3), Each("Progression_Tutorial_T")));
  std::vector<std::string> reports;
  for (auto& one : analytics.parameters) reports.push_back(toJson(one["id"]) + std::string(one["state"].text()));
  EXPECT_THAT(reports, ElementsAre(MatchesRegex("0\n?before"), MatchesRegex("0\n?after"), MatchesRegex("1\n?instant")));
  EXPECT_EQ(Count("T -- <color=#00FF00><b>id : </b>0</color> -- <color=#FF0000><b>content : </b>hello</color> -- "
                  "<color=#00FFFF><b>state : </b>before</color> -- <color=#FF00FF><b>type : </b>TestStepNode</color>"),
            1);
  EXPECT_EQ(Count("An exception was thrown at"), 1);
  EXPECT_TRUE(IsComplete("T"));
}

TEST_F(Steps, OnlyTheEndOfTheIntroIsAttributed) {
  attribution.tokens.introTutorial = "intro";
  auto& adapter = Get<ITutorialAnalyticsAdapter>();
  const std::string intro(NullTutorialAnalyticsAdapter::IntroTutorial);
  for (auto [key, content] : {std::pair{intro, "start"}, {"T", "finish"}, {intro, "finish"}}) {
    // Parameters belong to the next event sent, so the content has to be added first.
    adapter.AddParameter("content", content);
    adapter.SendAnalyticsEvent(key);
  }
  EXPECT_THAT(attribution.sent, ElementsAre("intro"));
}

TEST_F(Steps, BlockTheScreenAndLetGoWhenCancelled) {
  CancelSource stop;
  // The CompleteNode comes before the long step, so T counts as complete while it still holds the
  // screen.
  Task<bool> first = Begin(R"({"node": "CompleteNode"}, {"node": "TestStepNode", "seconds": 60})", stop.token());
  loop.run(1);
  EXPECT_TRUE(IsBlocked({540, 960}) && IsComplete("T"));
  EXPECT_FALSE(finish(Begin(""))) << "one at a time";

  stop.cancel();
  EXPECT_TRUE(finish(std::move(first)));
  loop.run(0.1);
  EXPECT_FALSE(IsBlocked({540, 960}) || Get<ITutorialManager>().ActiveTutorialExists());
}

TEST_F(Steps, WithoutAGraphNothingIsMarkedAndTheNextMayRun) {
  auto data = std::make_shared<TutorialData>();
  data->identifier = "T";
  // Both a missing graph and missing data throw before T is marked as attempted, and the run after
  // them shows that the manager is not left busy.
  EXPECT_THROW(finish(Get<ITutorialManager>().StartTutorial({}, data)), ZephTutorialException);
  EXPECT_THROW(finish(Get<ITutorialManager>().StartTutorial({}, nullptr)), ZephTutorialException);
  EXPECT_FALSE(state.persistentTutorialData.Find("T")->attempted);
  EXPECT_TRUE(finish(Begin(R"(
    {"node": "PrintNode", "message": {"node": "TutorialIdentifierNode"}},
    {"node": "PrintNode", "message": {"node": "IsTutorialComplete"}}, {"node": "CompleteNode"},
    {"node": "PrintNode", "message": {"node": "IsOtherTutorialComplete", "tutorialIdentifier": "T"}})")));
  EXPECT_THAT(logged, IsSupersetOf({"T", "False", "True"}));
}

TEST_F(Steps, LookPastInstantOnesAndNeverInCircles) {
  const std::string look = R"({"node": "TestStepNode", "looks": true, "isInstant": true})";
  const std::string instant = R"({"node": "TestStepNode", "isInstant": true})", dim = R"({"node": "TestDimmingNode"})";
  // The list has one element, so the body runs once and tells once, yet looking ahead from its end
  // still leads round to its beginning.
  auto once = [](const std::string& body) {
    return R"({"node": "ForEachNode", "list": ["a"], "forEachAction": [)" + body + "]}";
  };
  // The second case looks past a step, a filler and an IfNode without a branch. In the third a
  // step that takes its time ends the view. The fourth finds the dimming by going round the loop;
  // in the fifth the circle holds instant steps alone, so the search must notice that it has come
  // round and give up. In the last the dimming stands in a branch that is not taken.
  const std::pair<std::string, const char*> cases[] = {
      {look, "other"},
      {look + "," + instant + R"(, {"node": "FillerNode"}, {"node": "IfNode", "condition": true},)" + dim, "dimming"},
      {look + R"(, {"node": "TestStepNode"},)" + dim, "other"},
      {once(dim + "," + look), "dimming"},
      {once(instant + "," + look), "other"},
      {once(R"({"node": "IfNode", "condition": false, "True": [)" + dim + "]}," + look), "other"},
  };
  for (auto& [steps, ahead] : cases) {
    logged.clear();
    finish(Begin(steps));
    EXPECT_EQ(Count(std::string("ahead: ") + ahead), 1) << steps;
  }
}

}  // namespace
}  // namespace ladle::world
