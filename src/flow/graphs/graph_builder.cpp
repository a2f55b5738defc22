/*
 * Turns a written graph into linked nodes in two phases. Reading makes the nodes, chains the rows
 * of steps and notes every value link and jump by guid; linking resolves those notes once all
 * guids are known. Faults in the data are gathered in built_.problems instead of stopping the
 * work, so a node with a fault still takes its place in the graph. A sub-graph gets a builder of
 * its own, whose chain of outer builders shows when a graph contains itself.
 */
#include "flow/graphs/graph_builder.hpp"

#include <algorithm>

#include "engine/content/content.hpp"
#include "flow/graphs/flow_graph_asset.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline flow {
namespace {

const JsonReading strictly{JsonReading::Unknown::Report, {}};

/// All ports of a kind among a node's fields, also in its lists, maps and records.
template <class Port>
void Collect(const Description& type, void* object, std::vector<Port*>& ports) {
  if (type.kind == Description::Kind::Node) {
    // Asking for Exec also yields the Body fields, since Body derives from it; Lead() tells them
    // apart afterwards.
    if (void* port = castTo(object, *type.type, typeid(Port))) ports.push_back(static_cast<Port*>(port));
  } else if (type.kind == Description::Kind::Record) {
    // The base goes first, so inherited ports precede a class's own. toBase moves the pointer to
    // the base part, because field offsets count from the type that declares them.
    if (type.base) Collect(type.base(), type.toBase(object), ports);
    for (const Field& field : type.fields) Collect(field.type(), static_cast<std::byte*>(object) + field.offset, ports);
  } else if (type.kind == Description::Kind::List) {
    for (std::size_t i = 0; i < type.list->size(object); ++i)
      Collect(type.list->item(), type.list->at(object, i), ports);
  } else if (type.kind == Description::Kind::Map) {
    std::vector<void*> items;
    // The callback is a plain function without captures, so the list travels through the context
    // pointer. The const is cast away because the builder writes to the ports it finds.
    type.map->each(object, &items, [](void* items, const void*, const void* item) {
      static_cast<std::vector<void*>*>(items)->push_back(const_cast<void*>(item));
    });
    for (void* item : items) Collect(type.map->item(), item, ports);
  }
}

template <class Port>
std::vector<Port*> PortsOf(BaseNode& node) {
  std::vector<Port*> ports;
  // The dynamic_cast gives the address of the whole object, which the description of its actual
  // class needs; a BaseNode pointer may point elsewhere when a class has several bases.
  Collect(*classOf(node).description, dynamic_cast<void*>(&node), ports);
  return ports;
}

}  // namespace

GraphBuilder::Built GraphBuilder::Build(const FlowGraphAsset& asset, Content* content) {
  return std::move(GraphBuilder(asset, content, nullptr, "").built_);
}

GraphBuilder::GraphBuilder(const FlowGraphAsset& asset, Content* content, const GraphBuilder* outer,
                           std::string address)
    : content_(content), outer_(outer), address_(std::move(address)) {
  built_.graph = makeOwned<FlowGraph>(asset.Name());
  // No asset gives an empty graph without a problem; running it fails later for want of an entry
  // node.
  if (!asset) return;
  ReadGraph(*asset.Written());
  // Nodes that stand in fields come first, since other links may name them. They may bring more of both.
  for (std::size_t i = 0; i < inputs_.size(); ++i)
    if (inputs_[i]->link_->find("node")) LinkInput(*inputs_[i]);
  // The loop before this one counts by index, because LinkInput() can append to inputs_ through
  // ReadNode() and so invalidate iterators. Here only "from" and "input" links remain, which
  // append nothing, and finished ports have a null link_. Jumps come last, since nodes in fields
  // can add some too.
  for (InputPort* input : inputs_)
    if (input->link_) LinkInput(*input);
  for (const Jump& jump : jumps_) LinkJump(jump);
}

FlowGraph& GraphBuilder::AddSubGraph(const std::string& address) {
  // The outermost builder has no address and is not compared. If A contains B and B contains A, A
  // is read once more as a sub-graph, and its request for B then meets the builder of B. The
  // exception ends up as a problem in ReadNode(), which calls Init().
  for (const GraphBuilder* builder = this; builder->outer_; builder = builder->outer_)
    if (builder->address_ == address) throw std::invalid_argument("the graph \"" + address + "\" contains itself");
  const JsonNode* file = content_ && !content_->file(address).empty() ? content_->document(address) : nullptr;
  if (!file) throw std::invalid_argument("there is no graph \"" + address + '"');
  const FlowGraphAsset asset(file->find("flowGraph") ? (*file)["flowGraph"] : *file);
  Built inner = std::move(GraphBuilder(asset, content_, this, address).built_);
  // Problems and graph are taken over, but inner.written is dropped, so Built::written lists the
  // outer graph's own nodes alone.
  built_.problems.insert(built_.problems.end(), inner.problems.begin(), inner.problems.end());
  return *built_.graph->subGraphs_.emplace_back(std::move(inner.graph));
}

void GraphBuilder::Report(const JsonNode& where, const std::string& problem) {
  built_.problems.push_back(where.place() + ": " + problem);
}

// Nodes

void GraphBuilder::ReadGraph(const JsonNode& written) {
  for (const JsonNode& member : written.items()) {
    if (member.name() == "inputFields" || member.name() == "outputFields") {
      auto& fields = member.name() == "inputFields" ? built_.graph->inputFields : built_.graph->outputFields;
      for (std::string& problem : fromJson(fields, member, strictly)) built_.problems.push_back(std::move(problem));
      try {
        // Value() is called just for what it throws, so that a bad field is told here and not
        // during a run.
        for (const FlowGraphField& field : fields) field.Value();
      } catch (const std::exception& failure) {
        Report(member, failure.what());
      }
    } else if (member.name() == "steps" || member.name() == "nodes") {
      if (member.kind() != JsonNode::Kind::List) Report(member, "a list of nodes expected");
    } else if (member.name() != "name") {
      Report(member, "a graph has no field \"" + member.name() + '"');
    }
  }
  // Steps and nodes wait until all members are seen, so their order in the file does not matter.
  if (const JsonNode* steps = written.find("steps")) ReadSteps(*steps);
  for (const JsonNode& loose : written["nodes"].items())
    if (BaseNode* node = ReadNode(loose)) Lead(*node, {});
}

void GraphBuilder::ReadSteps(const JsonNode& written) {
  // The exit is made first because the last step must lead to it. With an empty row ReadRow()
  // answers the exit itself, and the entry leads straight there.
  auto& exit = static_cast<IFlowNode&>(Add(makeOwned<ExitNode>()));
  IFlowNode* first = ReadRow(written, {&exit});
  if (!dynamic_cast<EntryNode*>(first)) Lead(Add(makeOwned<EntryNode>()), {first});
}

IFlowNode* GraphBuilder::ReadRow(const JsonNode& row, RowEnd end) {
  std::vector<IFlowNode*> steps;
  for (const JsonNode& written : row.items()) {
    BaseNode* node = ReadNode(written);
    if (auto* step = dynamic_cast<IFlowNode*>(node))
      steps.push_back(step);
    else if (node)
      Report(written, node->node_ + " is no step: it belongs into a field, or among the graph's \"nodes\"");
  }
  // Linking waits until the whole row is read, since each step needs its successor. Steps A, B, C
  // with end X become A to B, B to C, C to X; a step that could not be made is left out and its
  // neighbours join.
  for (std::size_t i = 0; i < steps.size(); ++i) Lead(*steps[i], i + 1 < steps.size() ? RowEnd{steps[i + 1]} : end);
  return steps.empty() ? end.next : steps.front();
}

BaseNode* GraphBuilder::ReadNode(const JsonNode& written) {
  const std::string name(written["node"].text());
  auto made = makeNamed<Owned<BaseNode>>(name);
  if (!made) {
    Report(written, name.empty() ? "a node begins with \"node\" and its class" : "there is no node \"" + name + '"');
    return nullptr;
  }
  // Add() gives the node its default guid before the fields are read, so a guid in the data
  // replaces it.
  BaseNode& node = Add(std::move(made));
  built_.written.emplace_back(&node, &written);
  for (std::string& problem : fromJson(*classOf(node).description, dynamic_cast<void*>(&node), written, strictly))
    built_.problems.push_back(std::move(problem));
  // On a duplicate the first node keeps the guid, and links go on to find that one.
  if (!byGuid_.emplace(node.guid_, &node).second) Report(written, "the guid \"" + node.guid_ + "\" is given twice");
  for (InputPort* port : PortsOf<InputPort>(node))
    if (port->link_) inputs_.push_back(port);
  // Init() may use the fields, so it follows the reading. If it throws, the node stays in the
  // graph and its links are still checked.
  try {
    node.Init(*this);
  } catch (const std::exception& failure) {
    Report(written, failure.what());
  }
  return &node;
}

BaseNode& GraphBuilder::Add(Owned<BaseNode> node) {
  node->graph_ = built_.graph.get();
  // The third node added gets "#2". Putting a node in ahead of others therefore shifts their
  // default guids, and stored checkpoints that name them no longer match.
  node->guid_ = "#" + toText(built_.graph->nodes_.size());
  return *built_.graph->nodes_.emplace_back(std::move(node));
}

// Links

/// Sets the node's ways on. A row that is written into one of them goes on where the node itself would.
void GraphBuilder::Lead(BaseNode& node, RowEnd end) {
  const std::vector<Body*> bodies = PortsOf<Body>(node);
  for (Exec* port : PortsOf<Exec>(node)) {
    const bool isBody = std::ranges::find(bodies, port) != bodies.end();
    // A body's row ends in nullptr with the mark set, handing control back to the node that runs
    // it. Other ports pass on the node's own end: if S is followed by T and a branch of S holds A
    // and B, then B leads to T.
    const RowEnd after = isBody ? RowEnd{nullptr, true} : end;
    const JsonNode* written = std::exchange(port->written_, nullptr);
    if (!written || written->kind() == JsonNode::Kind::List) {
      port->next_ = written ? ReadRow(*written, after) : after.next;
      // The mark lets RequiredNode() accept a null end in the last step of a body.
      port->isEndOfBody_ = end.isOfBody && !isBody;
    } else if (written->kind() == JsonNode::Kind::Text) {
      // The named step may not have been read yet, so the jump waits until byGuid_ is complete.
      jumps_.push_back({port, written});
    } else if (!written->isNull()) {
      // An explicit null reports nothing and leaves next_ empty without the mark: Node() answers
      // nullptr, while RequiredNode() throws.
      Report(*written, "a list of steps expected, the guid of a step, or null for the end");
    }
  }
}

void GraphBuilder::LinkJump(const Jump& jump) {
  BaseNode* target = Named(jump.target->written(), *jump.target);
  if (dynamic_cast<IFlowNode*>(target))
    jump.port->next_ = target;
  else if (target)
    Report(*jump.target, '"' + target->guid_ + "\" is no step");
}

void GraphBuilder::LinkInput(InputPort& input) {
  // Clearing link_ marks the port as done for the second pass in the constructor.
  const JsonNode& link = *std::exchange(input.link_, nullptr);
  BaseNode* source = nullptr;
  std::string port;
  if (link.find("node")) {
    if ((source = ReadNode(link))) Lead(*source, {});
  } else if (link.items().size() > 1) {
    return Report(link, "a link has \"from\" or \"input\", and nothing else");
  } else if (link.find("input")) {
    port = link["input"].text();
    if (!contains(NamesOf(built_.graph->inputFields), port))
      return Report(link, "the graph's \"inputFields\" have none called \"" + port + '"');
    // All links to input fields share one InputNode, made at the first of them.
    source = inputNode_ = inputNode_ ? inputNode_ : &Add(makeOwned<InputNode>());
  } else {
    const std::string from(link["from"].text());
    // "n1.total" splits into "n1" and "total". For "n1" the missing dot is clamped to the size 2,
    // and so is the start of the port, which comes out empty instead of making substr throw.
    const std::size_t dot = std::min(from.find('.'), from.size());
    source = Named(from.substr(0, dot), link);
    port = from.substr(std::min(dot + 1, from.size()));
  }
  if (!source) return;
  const std::vector<std::string> outputs = source->Outputs();
  // A link without a port takes the first output. If the node has none, the port stays empty and
  // is reported below.
  if (port.empty() && !outputs.empty()) port = outputs.front();
  if (!contains(outputs, port))
    return Report(link, source->node_ + " has no output" + (port.empty() ? "" : " \"" + port + '"'));
  input.source_ = source;
  input.port_ = std::move(port);
}

BaseNode* GraphBuilder::Named(const std::string& guid, const JsonNode& where) {
  auto found = byGuid_.find(guid);
  if (found != byGuid_.end()) return found->second;
  Report(where, "no node has the guid \"" + guid + '"');
  return nullptr;
}

}  // namespace ladle::zeph::inline flow
