/*
 * Runs graphs written as JSON and compares what they print, how they end and what they leave
 * behind. Small helpers build the text of steps and variables, the fixture turns it into a graph
 * and runs it in a world, and nodes that only answer with a value are put inside a PrintNode to
 * make the value visible. The later tests hold several runners at once, resume runs in the middle,
 * replace the world or destroy the object a graph belongs to.
 */
#include "engine/scene/object.hpp"
#include "flow/graphs/flow_graph.hpp"
#include "flow/variables/data_store.hpp"
#include "flow/variables/so_variable.hpp"
#include "flow_test.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::MatchesRegex;

namespace {

using Graphs = FlowTest;

// The value is put in as raw JSON, so it can be a whole node, and a text needs its own quotes.
std::string Print(const std::string& value) {
  return "{'node': 'PrintNode', 'message': " + value + "},";
}
std::string Steps(const std::string& steps) {
  return "{'steps': [" + steps + "]}";
}
// There is no comma after the brace, so the result can stand as a value inside another node.
std::string Variable(const std::string& name, const std::string& scope, const std::string& more = "") {
  return "{'node': 'DataStoreNode', 'variable': '" + name + "', 'scope': '" + scope + "', " + more + "}";
}
std::string Shift(const std::string& name, const std::string& scope, const std::string& by,
                  const std::string& more = "") {
  // Adds to the variable instead of reading it, and ends with a comma because it is used as a
  // step.
  return Variable(name, scope, "'action': 'Write', 'writeAction': 'Shift', 'Input': " + by + ", " + more) + ",";
}
// Only count has a default, 5; share and sold count from 0.
const std::string variables = R"({
  'count': {'$type': 'IntSOVariable', 'defaultValue': 5},
  'share': {'$type': 'FloatSOVariable'},
  'sold': {'$type': 'StringIntDictionarySOVariable'}})";

TEST_F(Graphs, RowsBranchAndJoinAndLoop) {
  Write("variables/test.json", variables);
  // With count starting at 5 and growing by 1 in each round, this holds for 5 and 6 and fails at
  // 7, so the loop below prints "a" twice.
  const std::string belowSeven =
      "{'node': 'CompareNode', 'value1': " + Variable("count", "Blackboard") + ", 'Comparison': 'Lower', 'value2': 7}";
  // Steps and what they print. A branch rejoins the row after its last step, whereas a branch set
  // to null ends the run. An exit names the guid to go on at: the filler jumps over "a" to "b",
  // and the ExitNode stops before "c". In the nested loops 'x' gives the outer item and 'y.item'
  // the inner one.
  const std::pair<std::string, std::string> cases[] = {
      {"", ""},
      {"{'node': 'IfNode', 'condition': true, 'True': [" + Say("a") + "], 'False': [" + Say("b") + "]}," + Say("c"),
       "ac"},
      {"{'node': 'IfNode', 'True': [" + Say("a") + "]}," + Say("c"), "c"},
      {"{'node': 'IfNode', 'False': null}," + Say("c"), ""},
      {"{'node': 'FillerNode', 'exit': 'b'}," + Say("a") + Say("b") + "{'node': 'ExitNode'}," + Say("c"), "b"},
      {"{'node': 'WhileNode', 'condition': " + belowSeven + ", 'whileAction': [" + Say("a") +
           Shift("count", "Blackboard", "1") + "]}," + Say("c"),
       "aac"},
      {"{'node': 'ForEachNode', 'guid': 'x', 'list': ['1', '2'], 'forEachAction': [{'node': 'ForEachNode', 'guid': "
       "'y', "
       "'list': ['a', 'b'], 'forEachAction': [" +
           Print("{'from': 'x'}") + Print("{'from': 'y.item'}") + "]}]}," +
           Print("{'node': 'BlackboardReadNode', 'key': 'inWhileLoop'}"),
       "1a1b2a2bFalse"},
      {"{'node': 'BlackboardWriteNode', 'key': 'k', 'Input': 4}," + Print("{'node': 'BlackboardReadNode', 'key': 'k'}"),
       "4"},
  };
  for (auto& [steps, said] : cases) {
    FlowNodeResult result = Run(Steps(steps));
    EXPECT_TRUE(result.IsSuccess) << steps << console::describe(result.ThrownException);
    EXPECT_EQ(Printed(), said) << steps;
  }
}

TEST_F(Graphs, NodesAnswerWithValues) {
  const std::string dictionary = "{'keys': ['bun', 'ham', 'big bun'], 'values': [1, 2, 3]}";
  // The expression is searched for anywhere in a key, so "bun" and "big bun" stay and "ham" goes:
  // two entries with the sum 1 + 3 = 4.
  const std::string buns = "{'node': 'FilterDictionaryByKeysNode', 'filterRegex': 'bun', 'input': " + dictionary + "}";
  // The key is not written by anyone, so there is no value to read.
  const std::string nothing = "{'node': 'BlackboardReadNode', 'key': 'none'}";
  // Nodes and their answers as text. Without inputs "and" is true and "or" is false. The sum is a
  // 32-bit one and wraps round: 2147483647 + 1 gives -2147483648. A missing list or a broken
  // expression gives an empty answer and does not fail the run.
  const std::pair<std::string, std::string> cases[] = {
      {"'AndNode'", "True"},
      {"'OrNode'", "False"},
      {"'AndNode', 'inputs': [true, {'node': 'NotNode', 'input': {'node': 'BoolNode', 'value': true}}]", "False"},
      {"'OrNode', 'inputs': [false, {'node': 'NotNode'}]", "True"},
      {"'CompareNode', 'value1': 5, 'Comparison': 'LowerEqual', 'value2': {'node': 'IntNode', 'value': 5}", "True"},
      {"'CompareNode', 'value1': 5, 'Comparison': 'Higher', 'value2': 5", "False"},
      {"'ConvertToStringNode', 'input': {'node': 'FloatNode', 'value': 1.5}", "1.5"},
      {"'SumListNode', 'input': [2147483647, 1]", "-2147483648"},
      {"'SumListNode', 'input': " + nothing, ""},
      {"'SumListNode', 'input': {'node': 'ToIntListNode', 'input': {'node': 'ToStringListNode', 'input': [3, 4]}}",
       "7"},
      {"'SumListNode', 'input': {'node': 'GetValuesFromDictionaryNode', 'dictionary': " + buns + "}", "4"},
      {"'GetDictionaryItemCountNode', 'dictionary': " + buns, "2"},
      {"'GetListItemCountNode', 'list': {'node': 'FilterListNode', 'filterRegex': '^b', 'input': "
       "{'node': 'GetKeysFromDictionaryNode', 'dictionary': " +
           dictionary + "}}",
       "2"},
      {"'FilterDictionaryByKeysNode', 'filterRegex': '(', 'input': " + dictionary, ""},
  };
  for (auto& [node, answer] : cases) {
    FlowNodeResult result = Run(Steps(Print("{'node': " + node + "}")));
    EXPECT_TRUE(result.IsSuccess) << node << console::describe(result.ThrownException);
    EXPECT_EQ(Printed(), answer) << node;
  }
}

TEST_F(Graphs, ABrokenGraphEndsItsOwnRunAndSaysWhy) {
  // The file names itself as its subgraph, which has to be noticed instead of descending for ever.
  Write("graphs/self.json", Steps("{'node': 'SubGraphNode', 'subgraph': 'graphs/self.json'}"));
  // The conversion fails when the PrintNode asks for its message, so the error arises in a value
  // and not in a step.
  const std::string failing = Print("{'node': 'ToIntListNode', 'input': ['x']}");
  const std::pair<std::string, std::string> cases[] = {
      {"{}", "No entry nodes found"},
      {"{'steps': [], 'nodes': [{'node': 'EntryNode'}]}", "Multiple start nodes found. Not allowed"},
      {"{'nodes': [{'node': 'EntryNode'}]}", "Failed to get the next node after 'EntryNode'"},
      {Steps("\n{'node': 'Shoe'}"), "g.json:2: there is no node \"Shoe\""},
      {Steps("{'node': 'SubGraphNode', 'subgraph': 'graphs/self.json'}"), "contains itself"},
      {Steps(Print("{'node': 'NotNode', 'guid': 'n', 'input': {'from': 'n'}}")), "depends on itself"},
      {Steps("{'node': 'WhileNode'}"), "no body"},
      {Steps("{'node': 'WhileNode', 'condition': true, 'whileAction': [" + failing + "]}"), "\"x\" is no Int32"},
      {Steps(Print(Variable("none", "App Session"))), "no variable \"none\""},
      {Steps(Variable("none", "App Session")), "Cannot use flow when action is not set to Write"},
  };
  for (auto& [graph, reason] : cases) {
    FlowNodeResult result = Run(graph);
    // A failure has to be told apart from a cancelled run, so both flags must be off.
    EXPECT_FALSE(result.IsSuccess || result.IsCancelled) << graph;
    EXPECT_THAT(console::describe(result.ThrownException), HasSubstr(reason));
  }
  EXPECT_THAT(log.lines, HasSubstr("E: Error while executing graph :g\n"));
  // The two shared scopes are all that is left, so the failed runs have taken their blackboards
  // with them.
  EXPECT_THAT(world->container.get<DataStoreAccessor>().RegisteredScopes(),
              ElementsAre("App Session", "Persistent Data"));
}

TEST_F(Graphs, EndlessLoopsLetFramesPassAndEndWithTheirToken) {
  // Two ways to go on for ever: a loop whose condition stays true, and a step that jumps back to
  // an earlier guid.
  for (const std::string& steps : {"{'node': 'WhileNode', 'condition': true, 'whileAction': [" + Say("a") + "]}",
                                   Say("a") + "{'node': 'FillerNode', 'exit': 'a'}"}) {
    CancelSource cancel;
    auto runner = Runner(Graph(Steps(steps)));
    auto run = runner->Execute(cancel.token());
    // Throws away what was printed before the first pause, so that the next count covers one
    // frame.
    Printed();
    loop.frame();
    // Each round prints one letter, so the length is the number of rounds: many fit in a frame,
    // but the run still gives way.
    EXPECT_THAT(Printed().size(), testing::AllOf(testing::Gt(100u), testing::Lt(1100u)));
    cancel.cancel();
    EXPECT_TRUE(finish(std::move(run)).WasInterrupted());
  }
}

TEST_F(Graphs, RunsAtOneTimeHaveTheirOwnNodesAndBlackboards) {
  Write("variables/test.json", variables);
  // The blackboard is written under the name of the graph and read as plain "Blackboard"; both
  // have to reach the same store, where 5 + 1 gives 6.
  const std::string steps =
      Steps(Shift("count", "Blackboard - g", "1") + waitASecond + Print(Variable("count", "Blackboard")) +
            Print("{'node': 'BlackboardReadNode', 'key': 'topGraph'}"));
  const FlowGraphAsset graph = Graph(steps);
  auto first = Runner(graph), copy = Runner(graph), namesake = Runner(Graph(steps)), dropped = Runner(graph);
  for (auto* runner : {&first, &copy, &namesake, &dropped}) (*runner)->Execute({}).forget();
  // Two shared scopes and one blackboard for each of the four runs.
  EXPECT_EQ(world->container.get<DataStoreAccessor>().RegisteredScopes().size(), 6u);
  // Ends a run during its wait, so that three are left to print.
  dropped = nullptr;
  // Each run prints 6, so none has counted on another's blackboard. The second run of the same
  // asset gets a guid of 36 characters after its name, while the namesake from another asset is
  // plain "g".
  EXPECT_THAT(Printed(2), MatchesRegex("6g6g: [-0-9a-f]{36}6g"));
  // With the others finished, a new run of the asset gets the plain name again.
  EXPECT_TRUE(finish(Runner(graph)->Execute({})).IsSuccess);
  EXPECT_EQ(Printed(), "6g");
  EXPECT_EQ(world->container.get<DataStoreAccessor>().RegisteredScopes().size(), 2u);
}

TEST_F(Graphs, ARunForgetsTheInputsOfTheOneBefore) {
  const FlowGraphAsset graph =
      Graph("{'inputFields': [{'name': 'n', 'selectedType': 'System.Int32', 'value': '12'}], 'steps': [" +
            Print("{'input': 'n'}") + "]}");
  auto runner = Runner(graph);
  runner->SetInputValues({{"n", 3}});
  finish(runner->Execute({}));
  // A new runner on the same asset prints the default 12, so the 3 given to the first one was not
  // stored in the asset.
  finish(Runner(graph)->Execute({}));
  EXPECT_EQ(Printed(), "312");
}

TEST_F(Graphs, ARunResumesInsideASubGraphOnce) {
  Write("graphs/inner.json", "{'inputFields': [{'name': 'in'}], 'outputFields': [{'name': 'out'}], 'steps': [" +
                                 Say("a") + Say("b") +
                                 "{'node': 'OutputNode', 'guid': 'o', 'inputs': {'out': {'input': 'in'}}}]}");
  // The last step jumps back to the subgraph. The key "again" is unset on the first pass, so the
  // IfNode lets the run go on; on the second it is true and the null branch ends the run.
  const FlowGraphAsset graph =
      Graph(Steps(Say("never") +
                  "{'node': 'SubGraphNode', 'guid': 'sub', 'subgraph': 'graphs/inner.json', 'inputs': {'in': '!'}}," +
                  "{'node': 'IfNode', 'condition': {'node': 'BlackboardReadNode', 'key': 'again'}, 'True': null}," +
                  "{'node': 'BlackboardWriteNode', 'guid': 'w', 'key': 'again', 'Input': true}," +
                  "{'node': 'PrintNode', 'guid': 'p', 'message': {'from': 'sub.out'}, 'exit': 'sub'}"));
  std::string own, all;
  auto noteIn = [](std::string& seen) {
    // Notes a node before it runs, as the guids that lead to it: "sub/b" is b inside sub. The cast
    // leaves out nodes that are no FlowNode.
    return [&seen](IFlowNode& node, NodeProcessorState state) {
      if (state == NodeProcessorState::Before && dynamic_cast<FlowNode*>(&node))
        seen += join(node.Blackboard().GuidStack, "/") + " ";
    };
  };
  auto runner = Runner(graph);
  runner->AssignExtraProcessor(noteIn(own));
  runner->AssignStaticExtraProcessor(noteIn(all));
  // An observer that throws must not harm the run, which is expected to succeed below.
  runner->AssignStaticExtraProcessor([](IFlowNode&, NodeProcessorState) { throw std::runtime_error("is logged"); });
  EXPECT_TRUE(finish(runner->Execute({}, {"sub", "b"})).IsSuccess);
  // The run starts at b inside sub, so "never" and the first "a" are skipped. After b comes the
  // output "!", and then the jump back runs the subgraph from its start: "ab". The checkpoint is
  // used once.
  EXPECT_EQ(Printed(), "b!ab");
  // A runner's own processor sees the steps of its own graph; the static one also sees those
  // inside the subgraph.
  EXPECT_EQ(own, "sub w p sub ");
  EXPECT_EQ(all, "sub sub/b sub/o w p sub sub/a sub/b sub/o ");

  finish(Runner(graph)->Execute({}, {"gone"}));
  // An unknown checkpoint is logged and the run begins at the first step.
  EXPECT_EQ(Printed(), "neverab!ab");
  EXPECT_THAT(log.lines, HasSubstr("E: Cannot find checkpoint with guid 'gone' in graph 'g'\n"));
}

TEST_F(Graphs, EachNodeWritesToItsOwnStore) {
  Write("variables/test.json", variables);
  // Bound in the project and not in a world, so that the values of the app session outlive the
  // change of world below.
  project.bind<SOVariables>();
  const std::string steps =
      Steps(Shift("count", "Persistent Data", "3", "'persistentScope': 'Universe'") +
            Shift("count", "Persistent Data", "2.5") + Shift("share", "App Session", "0.25") +
            Shift("sold", "Persistent Data", "2", "'key': 'bun'") + Print(Variable("share", "App Session")) +
            Print(Variable("sold", "Persistent Data", "'key': 'bun'")) +
            Print(Variable("sold", "Blackboard", "'key': 'bun'")));
  Run(steps);
  // Reads 0.25 for share, 2 for the buns just added, and 0 from the blackboard, where nothing was
  // added.
  EXPECT_EQ(Printed(), "0.2520");
  Open();
  Run(steps);
  // After the second run the session holds 0.25 + 0.25 and the persistent buns are 2 + 2, while
  // the blackboard is empty again.
  EXPECT_EQ(Printed(), "0.540");
  // In Universe 5 + 3 + 3 gives 11. The World scope, used when none is named, gets 2.5 twice, but
  // count is whole, so it goes from 5 to 7 to 9.
  EXPECT_EQ(kept.GetValue(PersistentScope::Universe, "count"), Value(11));
  EXPECT_EQ(kept.GetValue(PersistentScope::World, "count"), Value(9));
}

TEST_F(Graphs, AComponentRunsItsGraphForAsLongAsItLives) {
  Write("sign.json", "{'components': {'GraphExecuter': {'graph': " + Steps(Say("a") + waitASecond + Say("b")) + "}}}");
  Open();
  Scene& scene = stage.open("Street");
  // The components need the injector to get their runner's services, so it is set before the
  // prefabs are made.
  scene.setInjector([this](Component& component) { world->container.inject(component); });
  prefabs.make("sign.json", scene);
  Object& second = prefabs.make("sign.json", scene);
  // Both signs have printed their first step and are halfway through the wait.
  EXPECT_EQ(Printed(0.5), "aa");
  // Ends the graph of this sign during its wait, so a single "b" follows.
  second.destroy();
  EXPECT_EQ(Printed(1), "b");
  EXPECT_THAT(log.lines,
              HasSubstr("I: An error occured while executing graph 'sign'\nI: Graph 'sign' ran successfully\n"));
}

}  // namespace
