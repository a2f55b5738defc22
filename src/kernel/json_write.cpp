/*
 * Turns an object in memory into JSON text by walking the Description of its type. RecordWriter
 * chooses what to write for each kind and recurses into fields, items and pointers, while Writer
 * owns the growing text and places commas, line breaks and escapes. Writer derives these from its
 * own state, so each open needs its close, and a key must be followed at once by its value. In
 * pretty style a list is first laid out over several lines and joined afterwards if it proves flat
 * and short.
 */
#include <algorithm>
#include <charconv>
#include <cmath>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

namespace {

using Kind = Description::Kind;

/// Puts JSON text together. What it makes can always be read again.
class Writer {
 public:
  explicit Writer(JsonStyle style) : isPretty_(style == JsonStyle::Pretty) {}
  std::string take() { return std::move(out_); }

  // The bracket counts as an item of the level around it, so next() runs before the push. The new
  // level starts just behind the bracket, where joinLines later begins.
  void open(char bracket) {
    next();
    out_ += bracket;
    open_.push_back({out_.size()});
  }
  // The level is popped before breakLine, so that the closing bracket is indented one step less
  // than the items. An empty level gets no break and stays [] or {}. Closing also marks the level
  // around it as not flat.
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
    keyStart_ = out_.size();
    quote(name);
    keyEnd_ = out_.size();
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
        console::warn(out_.substr(keyStart_, keyEnd_ - keyStart_) + " is " + toText(value) +
                      "; JSON knows no such number, so 0 is written");
        value = 0;
      }
    }
    // Forty characters are enough: a 64-bit integer takes at most 20, the shortest exact form of a
    // double at most 24.
    char text[40];
    plain({text, std::to_chars(text, std::end(text), value).ptr});
  }

 private:
  struct Level {
    std::size_t start;
    bool isEmpty = true, isFlat = true;  // flat: nothing in it has brackets of its own
  };

  // Goes before each key and value. A value behind its key needs neither comma nor new line, and
  // the exchange clears that state for whatever follows; the outermost value needs none either.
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
    // Each break with its indentation becomes one space, or nothing next to a bracket: 1 and 2 on
    // lines of their own end up as [1, 2].
    if (!isPretty_) return;
    std::string line;
    for (std::size_t i = start; i < out_.size(); ++i) {
      // A raw line break can only come from breakLine here, since quote() escapes those inside
      // texts.
      if (out_[i] != '\n') {
        line += out_[i];
        continue;
      }
      while (out_[i + 1] == ' ') ++i;
      if (!line.empty() && out_[i + 1] != ']') line += ' ';
    }
    // Counts the closing bracket but not the opening one, nor the key and indentation before it. A
    // longer list keeps one item per line.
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
  std::size_t keyStart_ = 0, keyEnd_ = 0;  // of the last key
  std::vector<Level> open_;
  bool isPretty_, isAfterKey_ = false;
};

class RecordWriter {
 public:
  RecordWriter(Writer& out, JsonEnums enums) : out_(out), enums_(enums) {}

  // The casts are unchecked, so `from` must point to an object of exactly the type described.
  void write(const Description& type, const void* from) {
    switch (type.kind) {
      case Kind::Bool:
        return out_.plain(*static_cast<const bool*>(from) ? "true" : "false");
      case Kind::Integer:
        return writeNumber(type, from);
      case Kind::Decimal:
        // A float must not be widened first: 0.1f is written as 0.1, but as a double it would be
        // 0.10000000149011612.
        return type.size == sizeof(float) ? out_.number(*static_cast<const float*>(from))
                                          : out_.number(*static_cast<const double*>(from));
      case Kind::Text:
        return out_.text(*static_cast<const std::string*>(from));
      case Kind::Enum:
        // A value without a name falls through to its number, even when names are wanted.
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
  // An unsigned value with its top bit set would look negative, so it is converted before writing:
  // -1 becomes 18446744073709551615.
  void writeNumber(const Description& type, const void* from) {
    auto value = readInteger(type, from);
    type.isSigned ? out_.number(value) : out_.number(static_cast<std::uint64_t>(value));
  }

  // beforeWrite runs before any field is read, so the object can still bring its fields up to
  // date. The class name, if given, is the first member.
  void writeRecord(const Description& type, const void* from, std::string_view className) {
    if (type.beforeWrite) type.beforeWrite(from);
    out_.open('{');
    if (!className.empty()) out_.key(jsonType), out_.text(className);
    writeFields(type, from);
    out_.close('}');
  }
  // Fields of the base come first and land in the same JSON object. toBase is needed because field
  // offsets count from the start of the type that declares them, and a base may lie elsewhere in
  // the object.
  void writeFields(const Description& type, const void* from) {
    if (type.base) writeFields(type.base(), type.toBase(const_cast<void*>(from)));
    for (auto& field : type.fields) {
      out_.key(field.name);
      write(field.type(), static_cast<const std::byte*>(from) + field.offset);
    }
  }

  void writeList(const Description::List& list, const void* from) {
    out_.open('[');
    for (std::size_t i = 0, size = list.size(from); i < size; ++i) write(list.item(), list.at(from, i));
    out_.close(']');
  }

  // A null pointer to a text is written as an empty text, any other as null. Descriptions are
  // compared by address; if the object behind the pointer has another type than declared, its full
  // class name goes along to tell which it is.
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
    // The callback captures nothing, so the writer and the map's description travel through the
    // context pointer. A missing item means that the entry is a set's, whose key is written as a
    // list item.
    type.map->each(from, &entries, [](void* context, const void* key, const void* item) {
      auto& [writer, map] = *static_cast<Entries*>(context);
      if (!item) return writer.write(map.key(), key);
      writer.out_.key(keyText(map.key(), key));
      writer.write(map.item(), item);
    });
    out_.close(isSet ? ']' : '}');
  }
  // JSON keys have to be texts, so numbers are turned into text. Enum keys use their names
  // whatever enums_ says, and the number only where there is no name.
  static std::string keyText(const Description& type, const void* key) {
    if (type.kind == Kind::Text) return *static_cast<const std::string*>(key);
    auto value = readInteger(type, key);
    auto name = type.kind == Kind::Enum ? enumName(type, value) : std::string_view();
    return name.empty() ? toText(value) : std::string(name);
  }

  Writer& out_;
  JsonEnums enums_;
};

}  // namespace

std::string toJson(const Description& type, const void* from, JsonStyle style, JsonEnums enums) {
  Writer out(style);
  RecordWriter(out, enums).write(type, from);
  return out.take();
}

}  // namespace ladle
