#include <algorithm>
#include <exception>
#include <limits>

#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"

namespace ladle {

namespace {

using Kind = Description::Kind;

/// Where the reader is, for messages: a chain through its own calls, so that it costs nothing while all is well.
struct Step {
  const Step* above;
  const JsonNode* member;  // absent for the items of a list
  std::size_t index = 0;

  std::string path() const {
    std::string before = above ? above->path() : "";
    if (!member) return before + "[" + toText(index) + "]";
    return before.empty() ? member->name() : before + "." + member->name();
  }
};

std::string shown(const JsonNode& node) {
  switch (node.kind()) {
    case JsonNode::Kind::Null:
      return "nothing";
    case JsonNode::Kind::List:
      return "a list";
    case JsonNode::Kind::Object:
      return "an object";
    case JsonNode::Kind::Text:
      return "\"" + node.written().substr(0, 60) + "\"";
    default:
      return node.written();
  }
}

class RecordReader {
 public:
  RecordReader(const JsonReading& how, JsonProblems& problems) : how_(how), problems_(problems) {}

  /// False when the node is nothing for this type. Then the value is as it was.
  bool read(const Description& type, void* to, const JsonNode& node, const Step* step) {
    if (node.isNull() && type.kind != Kind::Pointer && type.kind != Kind::Node) return true;
    switch (type.kind) {
      case Kind::Bool:
        if (node.kind() != JsonNode::Kind::Bool) return wrong("true or false", node, step);
        *static_cast<bool*>(to) = node.truth();
        return true;
      case Kind::Integer:
        return readWhole(type, to, node, step);
      case Kind::Decimal:
        if (node.kind() != JsonNode::Kind::Number) return wrong("a number", node, step);
        return readDecimal(type, to, node.written());
      case Kind::Text:
        if (node.kind() != JsonNode::Kind::Text) return wrong("a text", node, step);
        *static_cast<std::string*>(to) = node.written();
        return true;
      case Kind::Enum:
        return readEnum(type, to, node, step);
      case Kind::Record:
        return readRecord(type, to, node, step);
      case Kind::List:
        return readList(*type.list, to, node, step);
      case Kind::Set:
        return readSet(*type.map, to, node, step);
      case Kind::Map:
        return readMap(*type.map, to, node, step);
      case Kind::Pointer:
        return readPointer(*type.pointer, to, node, step);
      case Kind::Written:
        if (node.written().empty() && node.kind() != JsonNode::Kind::Text) return wrong("a text", node, step);
        return attempt(node, step, [&] { type.text->read(to, node.written()); });
      case Kind::Node:
        return attempt(node, step, [&] { type.node->read(to, node); });
      case Kind::Reference:
        return !how_.reference || attempt(node, step, [&] { how_.reference(type, to, node); });
      case Kind::Opaque:
        return true;
    }
    return false;
  }

 private:
  bool report(const JsonNode& node, const Step* step, const std::string& message) {
    std::string path = step ? step->path() + ": " : "";
    problems_.push_back(node.place() + ": " + path + message);
    return false;
  }
  bool wrong(std::string_view expected, const JsonNode& node, const Step* step) {
    return report(node, step, std::string(expected) + " expected, not " + shown(node));
  }
  template <class Action>
  bool attempt(const JsonNode& node, const Step* step, Action action) {
    try {
      action();
      return true;
    } catch (const std::exception& failure) {
      return report(node, step, failure.what());
    }
  }

  bool readWhole(const Description& type, void* to, const JsonNode& node, const Step* step) {
    auto value = node.integer();
    if (!value) return wrong("a whole number", node, step);
    if (!type.isSigned && type.size == sizeof(std::uint64_t)) {
      if (auto large = fromText<std::uint64_t>(node.written())) return *static_cast<std::uint64_t*>(to) = *large, true;
    }
    writeInteger(type, to, *value);
    return true;
  }

  static bool readDecimal(const Description& type, void* to, const std::string& digits) {
    // from_chars leaves the value alone when it is out of range; the nearest number is the better answer.
    double value = 0;
    if (auto exact = fromText<double>(digits)) value = *exact;
    if (type.size == sizeof(double)) return *static_cast<double*>(to) = value, true;
    constexpr double largest = std::numeric_limits<float>::max();
    auto close = fromText<float>(digits);
    *static_cast<float*>(to) = close ? *close : static_cast<float>(std::clamp(value, -largest, largest));
    return true;
  }

  bool readEnum(const Description& type, void* to, const JsonNode& node, const Step* step) {
    std::optional<std::int64_t> value = node.integer();
    if (node.kind() == JsonNode::Kind::Text) value = parseEnum(type, node.written());
    if (!value && node.kind() != JsonNode::Kind::Text) return wrong("a name", node, step);
    bool isKnown = value && (how_.unknown == JsonReading::Unknown::Skip || !enumName(type, *value).empty());
    if (!isKnown) return report(node, step, shown(node) + " is none of " + std::string(type.enumNames));
    writeInteger(type, to, *value);
    return true;
  }

  bool readRecord(const Description& type, void* to, const JsonNode& node, const Step* step) {
    if (node.kind() != JsonNode::Kind::Object) return wrong("an object", node, step);
    for (auto& member : node.items()) {
      Step inner{step, &member};
      void* part = to;
      if (auto* field = type.find(member.name(), part))
        read(field->type(), static_cast<std::byte*>(part) + field->offset, member, &inner);
      else if (how_.unknown == JsonReading::Unknown::Report && member.name() != jsonType)
        report(member, &inner, std::string(classOf(*type.type).name) + " has no such field");
    }
    if (type.afterRead) attempt(node, step, [&] { type.afterRead(to); });
    return true;
  }

  bool readList(const Description::List& list, void* to, const JsonNode& node, const Step* step) {
    if (node.kind() != JsonNode::Kind::List) return wrong("a list", node, step);
    std::size_t count = 0;
    if (list.resize) list.resize(to, 0), list.resize(to, node.items().size());
    for (std::size_t i = 0; i < node.items().size(); ++i) {
      auto& item = node.items()[i];
      Step inner{step, nullptr, i};
      if (count == list.size(to)) return report(item, &inner, "only " + toText(count) + " expected"), true;
      bool isGood = read(list.item(), list.at(to, count), item, &inner);
      if (isGood || !list.resize) ++count;
    }
    if (list.resize) list.resize(to, count);
    return true;
  }

  /// Calls with a key that the text or number stands for.
  template <class Use>
  bool withKey(const Description& type, const JsonNode& node, const std::string& written, const Step* step, Use use) {
    if (type.kind == Kind::Text) return use(&written);
    auto value = type.kind == Kind::Enum ? parseEnum(type, written) : fromText<std::int64_t>(written);
    if (!value) return report(node, step, "\"" + written + "\" is no key here");
    alignas(std::int64_t) std::byte key[sizeof(std::int64_t)];
    writeInteger(type, key, *value);
    return use(key);
  }

  bool readSet(const Description::Map& set, void* to, const JsonNode& node, const Step* step) {
    if (node.kind() != JsonNode::Kind::List) return wrong("a list", node, step);
    set.clear(to);
    for (auto& item : node.items()) {
      Step inner{step, nullptr, static_cast<std::size_t>(&item - node.items().data())};
      if (set.key().kind == Kind::Text && item.kind() != JsonNode::Kind::Text)
        wrong("a text", item, &inner);
      else
        withKey(set.key(), item, item.written(), &inner, [&](const void* key) { return set.add(to, key), true; });
    }
    return true;
  }

  bool readMap(const Description::Map& map, void* to, const JsonNode& node, const Step* step) {
    if (node.kind() != JsonNode::Kind::Object) return wrong("an object", node, step);
    map.clear(to);
    for (auto& member : node.items()) {
      Step inner{step, &member};
      withKey(map.key(), member, member.name(), &inner, [&](const void* key) {
        bool isGood = read(map.item(), map.add(to, key), member, &inner);
        if (!isGood) map.remove(to, key);
        return isGood;
      });
    }
    return true;
  }

  bool readPointer(const Description::Pointer& pointer, void* to, const JsonNode& node, const Step* step) {
    auto& declared = pointer.item();
    bool isEmptyText = node.kind() == JsonNode::Kind::Text && node.written().empty();
    if (node.isNull() || (declared.kind == Kind::Text && isEmptyText)) return pointer.clear(to), true;
    const void* present = pointer.get(to);
    const Description* type = present ? &pointer.lookBehind(present) : &declared;
    if (auto* named = node.find(jsonType)) {
      auto* found = findClass(named->text());
      if (!found) return report(*named, step, "no class is called " + shown(*named));
      bool isRoom = pointer.dynamic ? found->is(classOf(*declared.type)) : found->description == &declared;
      if (!isRoom) return report(*named, step, classOf(*declared.type).fullName + " expected, not " + found->fullName);
      if (found->description != type) type = found->description, present = nullptr;
    }
    if (present) return read(*type, const_cast<void*>(present), node, step);

    if (!pointer.change && !type->make)
      return report(node, step, classOf(*type->type).fullName + " is not made by data");

    if (type->kind == Kind::Record && node.kind() != JsonNode::Kind::Object) return wrong("an object", node, step);
    void* made = pointer.renew(to, *type);
    bool isGood = read(*type, made, node, step);
    if (!isGood) pointer.clear(to);
    return isGood;
  }

  const JsonReading& how_;
  JsonProblems& problems_;
};

}  // namespace

JsonProblems fromJson(const Description& type, void* to, const JsonNode& node, const JsonReading& how) {
  JsonProblems problems;
  RecordReader(how, problems).read(type, to, node, nullptr);
  return problems;
}

JsonProblems fromJson(const Description& type, void* to, std::string_view text, std::string_view file,
                      const JsonReading& how) {
  try {
    return fromJson(type, to, JsonNode::parse(text, file), how);
  } catch (const JsonError& error) {
    return {error.what()};
  }
}

namespace {

/// Their items have no address, so they are no common list.
struct Flags {
  static void write(const void* from, JsonNode& node) {
    node = JsonNode::list();
    for (bool flag : *static_cast<const std::vector<bool>*>(from)) node.add(flag);
  }
  static void read(void* to, const JsonNode& node) {
    if (node.isNull()) return;
    if (node.kind() != JsonNode::Kind::List) throw JsonError("a list expected, not " + shown(node));
    std::vector<bool> flags;
    for (auto& item : node.items()) {
      if (item.kind() != JsonNode::Kind::Bool) throw JsonError("true or false expected, not " + shown(item));
      flags.push_back(item.truth());
    }
    static_cast<std::vector<bool>*>(to)->swap(flags);
  }
  static constexpr Description::Node access{&write, &read};
};

}  // namespace

template <>
const Description& describe<std::vector<bool>>() {
  static constexpr Description table = [] {
    auto type = detail::whole<std::vector<bool>>(Kind::Node);
    type.node = &Flags::access;
    return type;
  }();
  return table;
}

}  // namespace ladle
