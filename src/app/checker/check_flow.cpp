/*
 * Builds the flow graphs found in the content and reports what cannot work in them or in the
 * triggers that start them. The order in checkAll matters: variables are read first, then the
 * files under graphs/ are checked and their names gathered, and last every document is searched,
 * because steps are tested against those variables and triggers against those names. Faults are
 * collected in the shared Rules, so one of them does not hide the rest.
 */
#include <filesystem>
#include <set>

#include "app/checker/rules.hpp"
#include "flow/graphs/graph_builder.hpp"
#include "flow/nodes/data_store_node.hpp"
#include "flow/patterns/pattern.hpp"
#include "flow/trigger_system/flow_graph_data.hpp"
#include "flow/trigger_system/flow_graph_trigger_system.hpp"
#include "flow/variables/so_variable.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/class.hpp"

/// Graphs and triggers are known by their members, so they are checked in whatever file they stand: a graph has "steps"
/// or "nodes" with a "node" in them, a trigger has an "eventType".
namespace ladle {
namespace {

using namespace zeph;

// One item with a "node" is enough. A graph whose lists are empty is not recognised, and so is not
// checked by the search.
bool isGraph(const JsonNode& part) {
  for (const char* list : {"steps", "nodes"})
    for (const JsonNode& item : part[list].items())
      if (item.find("node")) return true;
  return false;
}

/// What it throws is a fault.
template <class Attempt>
void attempt(Rules& rules, const JsonNode& where, Attempt attempt) {
  try {
    attempt();
  } catch (const std::exception& failure) {
    rules.need(false, where, failure.what());
  }
}

class FlowRules {
 public:
  explicit FlowRules(Rules& rules) : rules_(rules), content_(rules.content()), variables_(&content_) {}

  void checkAll() {
    variables_.ReadContent();
    GatherFlowGraphTriggers(content_, "graph-triggers/");
    // Graphs that lie in "parts" add no name to started_, so they do not count as targets for a
    // trigger. The search below still checks what they contain.
    for (const std::string& address : content_.list("graphs/"))
      if (!liesIn(address, "parts")) checkStartedGraph(address);
    for (const std::string& address : content_.list(""))
      if (const JsonNode* file = content_.document(address)) search(*file);
  }

 private:
  // Goes on into the items after a match, so a graph within a graph, or a trigger within one, is
  // checked too.
  void search(const JsonNode& part) {
    if (isGraph(part)) checkGraph(part);
    if (part["eventType"].kind() == JsonNode::Kind::Text) checkTrigger(part);
    for (const JsonNode& item : part.items()) search(item);
  }

  void checkStartedGraph(const std::string& address) {
    auto data = content_.get<FlowGraphData>(address);
    if (!data) return;
    const JsonNode& file = rules_.text(address);
    const std::string name = std::filesystem::path(address).stem();
    // Noted before the checks, so that a graph with faults does not also make each trigger that
    // names it a fault. The name is the file's without its ending: "graphs/intro.json" gives
    // "intro".
    started_.insert(name);
    rules_.need(data->identifier == name, file, "its identifier must be its file's name, \"" + name + '"');
    rules_.need(data->queueIdentifier.find(',') == std::string::npos, partOf(file, "queueIdentifier"),
                "a queue's identifier must not contain \",\"");
    auto built = GraphBuilder::Build(data->flowGraph, &content_);
    noteProblems(built);
    if (auto fault = built.graph->ValidateGraph()) rules_.need(false, partOf(file, "flowGraph"), *fault);
    if (!data->queueIdentifier.empty()) needGuids(built);
  }

  /// A stored run must find its step again after the file has been edited.
  void needGuids(const GraphBuilder::Built& built) {
    if (!built.problems.empty()) return;  // its sub-graphs may lead in a circle
    for (auto [node, written] : built.written) {
      // Nodes of other kinds than FlowNode may go without a "guid".
      if (dynamic_cast<FlowNode*>(node))
        rules_.need(written->find("guid"), *written, "in a graph that has a queue, each step needs a \"guid\"");
      if (const JsonNode* inner = written->find("subgraph")) {
        // The sub-graph is given by the address of its file. Its steps need guids because the
        // outer graph has a queue, whether or not its own file names one.
        const FlowGraphAsset asset(partOf(rules_.text(inner->written()), "flowGraph"));
        needGuids(GraphBuilder::Build(asset, &content_));
      }
    }
  }

  void noteProblems(const GraphBuilder::Built& built) {
    rules_.faults().insert(rules_.faults().end(), built.problems.begin(), built.problems.end());
  }

  // Works on the written JSON as well as the built nodes: the node's class tells which check
  // applies, and the JSON gives the place to report.
  void checkGraph(const JsonNode& graph) {
    const FlowGraphAsset asset(graph);
    auto built = GraphBuilder::Build(asset, &content_);
    noteProblems(built);
    for (auto [node, written] : built.written) {
      // The compiled pattern is thrown away; only whether its constructor throws matters.
      if (const JsonNode& pattern = (*written)["filterRegex"]; pattern.kind() == JsonNode::Kind::Text)
        attempt(rules_, pattern, [&] { Pattern compiled(pattern.text()); });
      if (dynamic_cast<flow_nodes::DataStoreNode*>(node)) {
        const std::string variable((*written)["variable"].text());
        rules_.need(variables_.Find(variable), partOf(*written, "variable"),
                    "there is no variable \"" + variable + '"');
      }
    }
  }

  void checkTrigger(const JsonNode& trigger) {
    for (const JsonNode& graph : trigger["targetGraphs"].items())
      rules_.need(started_.contains(graph.written()), graph, "there is no graph \"" + graph.written() + '"');
    const std::string name(trigger["eventType"].text());
    if (name.empty() && !trigger.find("targetGraphs")) return;  // a condition that is not in use
    if (parseEnum<WeeklyEventType>(name)) return;               // no trigger, but a weekly event
    const Class* signal = findClass(name);
    // The signal must be a record that can be made, since checkProperty makes one to look at its
    // fields.
    const bool isRecord = signal && signal->description->kind == Description::Kind::Record && signal->description->make;
    rules_.need(isRecord, trigger["eventType"], "there is no signal \"" + name + '"');
    if (!isRecord) return;
    for (const JsonNode& property : trigger["properties"].items()) checkProperty(*signal, property);
  }

  void checkProperty(const Class& signal, const JsonNode& property) {
    const std::string name(property["propertyName"].text());
    // A signal read from "{}" has its fields without any being given, which is enough to learn
    // whether this one exists and of what type it is.
    const std::optional<Value> field = Value::fromText(*signal.description, "{}").field(name);
    rules_.need(field.has_value(), partOf(property, "propertyName"),
                std::string(signal.name) + " has no field \"" + name + '"');
    const std::string_view target = property["targetValue"].text();
    // A "targetValue" of "5" with no "checkProperty" beside it is a fault, as it would be ignored
    // unnoticed. With "checkProperty": false written out it passes, since the choice is then plain
    // to see.
    if (!property["checkProperty"].truth())
      return rules_.need(target.empty() || property.find("checkProperty"), property,
                         "a \"targetValue\" counts only with \"checkProperty\": true");
    // A missing field has been reported above, and an empty value has no type to read the target
    // by.
    if (!field || !*field) return;
    attempt(rules_, partOf(property, "targetValue"), [&] {
      // With "useRegex" the target only has to compile as a pattern, so "5|6" may stand for a
      // number field. Without it the text must read as the field's own type.
      if (property["useRegex"].truth())
        Pattern compiled(target);
      else
        Value::fromText(*field->type(), target);
    });
  }

  Rules& rules_;
  Content& content_;
  SOVariables variables_;
  std::set<std::string> started_;
};

// A new FlowRules for each run, so the variables and the names of started graphs are gathered
// afresh.
const Rule graphsAndTriggers([](Rules& rules) { FlowRules(rules).checkAll(); });

}  // namespace
}  // namespace ladle
