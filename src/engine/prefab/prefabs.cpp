/*
 * Turns prefab text into live objects. resolved() flattens a prefab with what it extends into one
 * JSON tree and keeps it by address, until the content's version changes. make() takes that tree
 * into the scene's assembly in two passes: build() creates the objects and components, and fill()
 * then reads the components' fields, so that a reference can point to any part of the tree. The
 * two are joined by the Pending list. Faults in the data are passed to content_.complain(), and
 * the making goes on with what is left.
 */
#include "engine/prefab/prefabs.hpp"

#include <array>
#include <set>
#include <stdexcept>

#include "engine/content/content.hpp"
#include "kernel/class.hpp"

namespace ladle {
namespace {

// The names that build() accepts. "childrenFrom" is not among them, since resolve() has replaced
// it by children before.
constexpr std::array members{"extends",  "tag",   "layer",      "active",  "position",
                             "rotation", "scale", "components", "children"};

/// "Table 2" is another component of the class Table.
std::string_view className(std::string_view member) {
  // Without a space find() gives npos, and the whole name is the class.
  return member.substr(0, member.find(' '));
}

/// "20-Footer.json" is the child Footer.
std::string_view childName(std::string_view file) {
  // Only digits followed by a dash are an order number: "20-Footer.json" loses three characters,
  // then its ending, but "2x.json" becomes "2x".
  std::size_t digits = file.find_first_not_of("0123456789");
  if (digits > 0 && file[digits] == '-') file.remove_prefix(digits + 1);
  return file.substr(0, file.rfind('.'));
}

// The pointer answered is already one to the wanted type, ready for type-erased use. The cast
// starts from the most derived object, because that is the type that typeid names here. The first
// fitting component wins.
void* findOn(const Object& object, const std::type_info& wanted) {
  if (wanted == typeid(Object)) return const_cast<Object*>(&object);
  for (auto& owned : object.components()) {
    Component& component = *owned;
    if (void* found = castTo(dynamic_cast<void*>(&component), typeid(component), wanted)) return found;
  }
  return nullptr;
}

}  // namespace

// A component that stands but has not read its data. `fields` points into the tree kept in
// resolved_, which must therefore stay until fill() is through.
struct Prefabs::Pending {
  Component* component;
  const JsonNode* fields;
};

Prefabs::Prefabs(Content& content) : content_(content) {}

const JsonNode* Prefabs::resolved(std::string_view address) {
  // The whole cache goes, not one entry: each has the text of the prefabs that it extends merged
  // into it.
  if (version_ != content_.version()) resolved_.clear();
  version_ = content_.version();
  auto known = resolved_.find(address);
  // A null entry means that there is no such prefab, or that it is being resolved further up the
  // stack.
  if (known != resolved_.end()) return known->second.isNull() ? nullptr : &known->second;
  const JsonNode* document = content_.document(address);
  // The entry must be there before resolve() runs, which may come back here for other addresses. A
  // map's references stay valid while it grows, so `kept` can be filled afterwards.
  JsonNode& kept = resolved_.emplace(address, JsonNode()).first->second;  // what extends itself finds nothing
  if (document) kept = resolve(*document, 0);
  return kept.isNull() ? nullptr : &kept;
}

JsonNode Prefabs::resolve(JsonNode node, int depth) {
  // Depth counts nested children from 0 at the prefab's root; whatever is extended starts at 0
  // again. A child 51 levels down becomes an empty object, which ends the recursion.
  if (node.kind() != JsonNode::Kind::Object || depth > 50) {
    content_.complain(node.place() + ": an object is described by {...}");
    return JsonNode::object();
  }
  // This comes before the merge, so that children from the folder are laid over those of the base
  // just like written ones.
  if (node.find("childrenFrom")) addChildrenOfFolder(node);
  if (const JsonNode* extends = node.find("extends")) {
    const JsonNode* base = resolved(extends->text());
    if (!base) content_.complain(extends->place() + ": cannot extend \"" + std::string(extends->text()) + "\"");
    // A copy, since the base stays in the cache for others. If it is missing, the node's own
    // members still count.
    JsonNode whole = base ? *base : JsonNode::object();
    node.remove("extends");
    mergeJson(whole, node);
    node = std::move(whole);
  }
  JsonNode* children = node.find("children");
  if (children && !children->isNull() && children->kind() != JsonNode::Kind::Object) {
    content_.complain(children->place() + R"(: children are described by {"Name": {...}})");
    node.remove("children");
  } else if (children) {
    for (JsonNode& child : children->items()) {
      // Null children stay null here, and build() leaves them out.
      if (child.isNull()) continue;
      std::string name = child.name();
      children->set(name, resolve(child, depth + 1));
    }
  }
  return node;
}

void Prefabs::addChildrenOfFolder(JsonNode& node) {
  const JsonNode from = node["childrenFrom"];
  node.remove("childrenFrom");
  // The folder's text is cut off each file's name below. Without its slash, "/20-Vase.json" would
  // be left and pass for a file in a deeper folder.
  if (!from.text().ends_with('/'))
    return content_.complain(from.place() + ": childrenFrom names a folder, with \"/\" at its end");
  JsonNode children = node["children"].kind() == JsonNode::Kind::Object ? node["children"] : JsonNode();
  std::set<std::string> taken;
  for (const std::string& file : content_.list(from.text())) {
    std::string_view inFolder = std::string_view(file).substr(from.text().size());
    if (inFolder.find('/') != inFolder.npos) continue;
    std::string name(childName(inFolder));
    // With "10-Vase.json" and "20-Vase.json" the second is reported and changes nothing, for the
    // child Vase already extends the first.
    if (!taken.insert(name).second) content_.complain(file + ": its folder has another child \"" + name + '"');
    JsonNode* child = children.find(name);
    if (!child) child = children.set(name, JsonNode::object()).find(name);
    // A child written by hand goes before its file: null keeps it out, its own "extends" stays,
    // and otherwise its members are laid over the file's.
    if (!child->isNull() && !child->find("extends")) child->set("extends", file);
  }
  if (!children.isNull()) node.set("children", std::move(children));
}

Object& Prefabs::make(std::string_view address, Scene& scene, Object* parent,
                      const std::function<void(Object&)>& prepare) {
  const JsonNode* node = resolved(address);
  if (!node) {
    content_.complain("\"" + std::string(address) + "\" cannot be made; something else stands in for it");
    // If the placeholder cannot be had either, the object is made empty, and the caller still gets
    // one.
    node = placeholder_.empty() ? nullptr : resolved(placeholder_);
  }
  // "prefabs/plate.json" gives "plate". Without a slash, npos + 1 wraps to 0 and the whole address
  // is taken.
  std::string name(address.substr(address.rfind('/') + 1));
  return scene.assemble(parent, name.substr(0, name.find('.')), [&](Object& root) {
    // The order matters: fill() needs the whole tree for its references, and `prepare` comes last
    // so that it has the final word over the data.
    std::vector<Pending> pending;
    if (node) build(root, *node, pending);
    fill(root, pending);
    if (prepare) prepare(root);
  });
}

void Prefabs::build(Object& object, const JsonNode& node, std::vector<Pending>& pending) {
  for (const JsonNode& member : node.items()) {
    if (std::find(members.begin(), members.end(), member.name()) == members.end())
      content_.complain(member.place() + ": objects have no \"" + member.name() + "\"");
  }
  object.setTag(std::string(node["tag"].text()));
  object.setLayer(std::string(node["layer"].text("Default")));
  object.setActive(node["active"].truth(true));

  // One number counts for all three axes: "scale": 2 is (2, 2, 2). With a wrong count the whole
  // default is used; within a list, each entry has the default of its own axis to fall back on.
  auto vector = [&](const char* member, glm::vec3 otherwise) {
    const JsonNode* given = node.find(member);
    if (!given) return otherwise;
    if (given->kind() == JsonNode::Kind::Number) return glm::vec3(float(given->number()));
    if (given->items().size() != 3) {
      content_.complain(given->place() + ": " + member + " has three numbers");
      return otherwise;
    }
    for (int i = 0; i < 3; ++i) otherwise[i] = float(given->items()[i].number(otherwise[i]));
    return otherwise;
  };
  object.setLocalPose(
      {vector("position", {0, 0, 0}), fromEuler(vector("rotation", {0, 0, 0})), vector("scale", {1, 1, 1})});

  for (const JsonNode& fields : node["components"].items()) {
    if (fields.isNull()) continue;
    auto component = makeNamed<Owned<Component>>(className(fields.name()));
    if (!component) {
      content_.complain(fields.place() + ": there is no component \"" + fields.name() + "\"");
      continue;
    }
    // The component keeps its class's defaults until fill() reads the fields.
    pending.push_back({&object.adopt(std::move(component)), &fields});
  }
  for (const JsonNode& child : node["children"].items())
    if (!child.isNull()) build(object.addChild(child.name()), child, pending);
}

/// Fields are read when the whole tree stands, since they refer to other parts of it.
void Prefabs::fill(Object& root, const std::vector<Pending>& pending) {
  for (auto [component, fields] : pending) {
    const Class& found = classOf(*component);
    Object& own = component->object();
    JsonReading how;
    how.unknown = JsonReading::Unknown::Report;
    how.reference = [&](const Description& type, void* reference, const JsonNode& node) {
      std::string_view path = node.text();
      // An empty path clears the reference on purpose and is no fault.
      if (path.empty()) return type.reference->set(reference, nullptr);
      // "/" alone leaves an empty path, which find() answers with the root itself; "." does the
      // same for the component's own object.
      Object* object = path.starts_with('/') ? root.find(path.substr(1)) : own.find(path == "." ? "" : path);
      void* target = object ? findOn(*object, type.reference->target()) : nullptr;
      if (!target) {
        throw std::invalid_argument("there is no " + classOf(type.reference->target()).fullName + " at \"" +
                                    std::string(path) + "\"");
      }
      type.reference->set(reference, target);
    };
    // The description belongs to the component's actual class, so reading starts at the address of
    // the whole object, not at its Component part.
    void* whole = dynamic_cast<void*>(component);
    JsonNode rest;
    // "enabled" belongs to every component and is no field of the class, so it would be reported
    // as unknown. It is removed from a copy, as the original is in the cache; `rest` lives outside
    // the block because `fields` points to it afterwards.
    if (const JsonNode* enabled = fields->find("enabled")) {
      component->setEnabled(enabled->truth(true));
      rest = *fields;
      rest.remove("enabled");
      fields = &rest;
    }
    for (auto& problem : fromJson(*found.description, whole, *fields, how)) content_.complain(problem);
  }
}

}  // namespace ladle
