#include <algorithm>
#include <charconv>
#include <cmath>
#include <exception>
#include <memory>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

namespace {

using Kind = Description::Kind;

/// Names the class of a record where its field could hold several.
constexpr std::string_view typeMember = "$type";

/// Puts JSON text together. What it makes can always be read again.
class Writer {
 public:
  explicit Writer(JsonStyle style) : isPretty_(style == JsonStyle::Pretty) {}
  std::string take() { return std::move(out_); }

  void open(char bracket) {
    next();
    out_ += bracket;
    open_.push_back({out_.size()});
  }
  void close(char bracket) {
    Level level = open_.back();
    open_.pop_back();
    if (!level.isEmpty) breakLine();
    out_ += bracket;
    if (level.isFlat && bracket == ']') joinLines(level.start);
    if (!open_.empty()) open_.back().isFlat = false;
  }
  void key(std::string_view name) {
    next();
    key_ = name;
    quote(name);
    out_ += isPretty_ ? ": " : ":";
    isAfterKey_ = true;
  }
  void text(std::string_view text) {
    next();
    quote(text);
  }
  /// A number, true, false or null, as it is.
  void plain(std::string_view word) {
    next();
    out_ += word;
  }
  template <class Number>
  void number(Number value) {
    if constexpr (std::is_floating_point_v<Number>) {
      if (!std::isfinite(value)) {
        console::warn("\"" + std::string(key_) + "\" is " + toText(value) +
                      "; JSON knows no such number, so 0 is written");
        value = 0;
      }
    }
    char text[40];
    plain({text, std::to_chars(text, std::end(text), value).ptr});
  }

 private:
  struct Level {
    std::size_t start;
    bool isEmpty = true, isFlat = true;  // flat: nothing in it has brackets of its own
  };

  void next() {
    if (std::exchange(isAfterKey_, false) || open_.empty()) return;
    if (!open_.back().isEmpty) out_ += ',';
    open_.back().isEmpty = false;
    breakLine();
  }
  void breakLine() {
    if (!isPretty_) return;
    out_ += '\n';
    out_.append(2 * open_.size(), ' ');
  }
  /// Short lists of numbers or texts read better on one line.
  void joinLines(std::size_t start) {
    if (!isPretty_) return;
    std::string line;
    for (std::size_t i = start; i < out_.size(); ++i) {
      if (out_[i] != '\n') {
        line += out_[i];
        continue;
      }
      while (out_[i + 1] == ' ') ++i;
      if (!line.empty() && out_[i + 1] != ']') line += ' ';
    }
    if (line.size() > 100) return;
    out_.resize(start);
    out_ += line;
  }
  void quote(std::string_view text) {
    constexpr char digits[] = "0123456789abcdef";
    std::size_t start = out_.size();
    out_ += '"';
    for (char letter : text) {
      if (letter == '"' || letter == '\\')
        (out_ += '\\') += letter;
      else if (letter == '\n')
        out_ += "\\n";
      else if (letter >= 0 && letter < ' ')
        ((out_ += "\\u00") += digits[letter >> 4]) += digits[letter & 15];
      else
        out_ += letter;
    }
    out_ += '"';
    bool isPlain = std::all_of(text.begin(), text.end(), [](char letter) { return letter >= 0; });
    if (!isPlain) out_.replace(start, out_.npos, utf8::cleaned(std::string_view(out_).substr(start)));
  }

  std::string out_;
  std::string_view key_;
  std::vector<Level> open_;
  bool isPretty_, isAfterKey_ = false;
};

class RecordWriter {
 public:
  RecordWriter(Writer& out, JsonEnums enums) : out_(out), enums_(enums) {}

  void write(const Description& type, const void* from) {
    switch (type.kind) {
      case Kind::Bool:
        return out_.plain(*static_cast<const bool*>(from) ? "true" : "false");
      case Kind::Integer:
        return writeNumber(type, from);
      case Kind::Decimal:
        return type.size == sizeof(float) ? out_.number(*static_cast<const float*>(from))
                                          : out_.number(*static_cast<const double*>(from));
      case Kind::Text:
        return out_.text(*static_cast<const std::string*>(from));
      case Kind::Enum:
        if (auto name = enumName(type, readInteger(type, from)); enums_ == JsonEnums::Names && !name.empty())
          return out_.text(name);
        return writeNumber(type, from);
      case Kind::Record:
        return writeRecord(type, from, {});
      case Kind::List:
        return writeList(*type.list, from);
      case Kind::Set:
      case Kind::Map:
        return writeMap(type, from);
      case Kind::Pointer:
        return writePointer(*type.pointer, from);
      case Kind::Written:
        return out_.text(type.text->write(from));
      case Kind::Node: {
        JsonNode node;
        type.node->write(from, node);
        return write(node);
      }
      case Kind::Reference:
        return out_.text(classOf(type.reference->target()).name);
      case Kind::Opaque:
        return out_.text(classOf(*type.type).name);
    }
  }

  void write(const JsonNode& node) {
    switch (node.kind()) {
      case JsonNode::Kind::Null:
        return out_.plain("null");
      case JsonNode::Kind::Bool:
      case JsonNode::Kind::Number:
        return out_.plain(node.written());
      case JsonNode::Kind::Text:
        return out_.text(node.written());
      case JsonNode::Kind::List:
        out_.open('[');
        for (auto& item : node.items()) write(item);
        return out_.close(']');
      case JsonNode::Kind::Object:
        out_.open('{');
        for (auto& member : node.items()) out_.key(member.name()), write(member);
        return out_.close('}');
    }
  }

 private:
  void writeNumber(const Description& type, const void* from) {
    auto value = readInteger(type, from);
    type.isSigned ? out_.number(value) : out_.number(static_cast<std::uint64_t>(value));
  }

  void writeRecord(const Description& type, const void* from, std::string_view className) {
    if (type.beforeWrite) type.beforeWrite(from);
    out_.open('{');
    if (!className.empty()) out_.key(typeMember), out_.text(className);
    writeFields(type, from);
    out_.close('}');
  }
  void writeFields(const Description& type, const void* from) {
    if (type.base) writeFields(type.base(), type.toBase(const_cast<void*>(from)));
    for (auto& field : type.fields) {
      out_.key(field.name);
      write(field.type(), static_cast<const std::byte*>(from) + field.offset);
    }
  }

  void writeList(const Description::List& list, const void* from) {
    auto& type = list.item();
    std::size_t count;
    auto* items = static_cast<const std::byte*>(list.items(from, count));
    out_.open('[');
    for (std::size_t i = 0; i < count; ++i) write(type, items + i * type.size);
    out_.close(']');
  }

  void writePointer(const Description::Pointer& pointer, const void* from) {
    auto& declared = pointer.item();
    const void* object = pointer.get(from);
    if (!object) return declared.kind == Kind::Text ? out_.text("") : out_.plain("null");
    auto& type = pointer.lookBehind(object);
    if (&type == &declared) return write(type, object);
    writeRecord(type, object, classOf(*type.type).fullName);
  }

  struct Entries {
    RecordWriter& writer;
    const Description::Map& map;
  };
  void writeMap(const Description& type, const void* from) {
    bool isSet = type.kind == Kind::Set;
    out_.open(isSet ? '[' : '{');
    Entries entries{*this, *type.map};
    type.map->each(from, &entries, [](void* context, const void* key, const void* item) {
      auto& [writer, map] = *static_cast<Entries*>(context);
      if (!item) return writer.write(map.key(), key);
      writer.out_.key(keyText(map.key(), key));
      writer.write(map.item(), item);
    });
    out_.close(isSet ? ']' : '}');
  }
  static std::string keyText(const Description& type, const void* key) {
    if (type.kind == Kind::Text) return *static_cast<const std::string*>(key);
    auto value = readInteger(type, key);
    auto name = type.kind == Kind::Enum ? enumName(type, value) : std::string_view();
    return name.empty() ? toText(value) : std::string(name);
  }

  Writer& out_;
  JsonEnums enums_;
};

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
    if (auto large = fromText<std::uint64_t>(node.written()); large && !type.isSigned && type.size == sizeof *large) {
      *static_cast<std::uint64_t*>(to) = *large;
      return true;
    }
    auto value = node.integer();
    if (!value) return wrong("a whole number", node, step);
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
      else if (how_.unknown == JsonReading::Unknown::Report && member.name() != typeMember)
        report(member, &inner, std::string(classOf(*type.type).name) + " has no such field");
    }
    if (type.afterRead) attempt(node, step, [&] { type.afterRead(to); });
    return true;
  }

  bool readList(const Description::List& list, void* to, const JsonNode& node, const Step* step) {
    if (node.kind() != JsonNode::Kind::List) return wrong("a list", node, step);
    std::size_t count = 0, room;
    if (list.resize) list.resize(to, 0), list.resize(to, node.items().size());
    auto* items = static_cast<std::byte*>(list.items(to, room));
    auto& type = list.item();
    for (std::size_t i = 0; i < node.items().size(); ++i) {
      auto& item = node.items()[i];
      Step inner{step, nullptr, i};
      if (count == room) return report(item, &inner, "only " + toText(room) + " expected"), true;
      bool isGood = read(type, items + count * type.size, item, &inner);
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
    if (node.isNull() || (declared.kind == Kind::Text && node.written().empty())) return pointer.clear(to), true;
    const void* present = pointer.get(to);
    const Description* type = present ? &pointer.lookBehind(present) : &declared;
    if (auto* named = node.find(typeMember)) {
      auto* found = findClass(named->text());
      if (!found) return report(*named, step, "no class is called " + shown(*named));
      if (!found->is(classOf(*declared.type)))
        return report(*named, step, found->fullName + " is no " + std::string(classOf(*declared.type).name));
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

std::string toJson(const Description& type, const void* from, JsonStyle style, JsonEnums enums) {
  Writer out(style);
  RecordWriter(out, enums).write(type, from);
  return out.take();
}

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

template <>
const Description& describe<std::vector<bool>>() {
  using Flags = std::vector<bool>;  // its items have no address, so no common list
  static constexpr Description::Node access{[](const void* from, JsonNode& node) {
                                              node = JsonNode::list();
                                              for (bool flag : *static_cast<const Flags*>(from)) node.add(flag);
                                            },
                                            [](void* to, const JsonNode& node) {
                                              if (node.isNull()) return;
                                              if (node.kind() != JsonNode::Kind::List)
                                                throw JsonError("a list expected");
                                              auto& flags = *static_cast<Flags*>(to);
                                              flags.clear();
                                              for (auto& item : node.items()) flags.push_back(item.truth());
                                            }};
  static constexpr Description table = [] {
    auto type = detail::whole<Flags>(Kind::Node);
    detail::addComparison<Flags>(type);
    type.node = &access;
    return type;
  }();
  return table;
}

}  // namespace ladle
