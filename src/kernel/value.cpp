/*
 * Implements a value whose type is known only at run time, held as a Description plus the data it
 * describes. Values come from copies, text or JSON nodes, and writeTo converts them to the type of
 * their destination. Numbers meet in a common Number, other conversions mostly pass through text,
 * and pointers are shared where their description allows it and copied otherwise. Whatever does
 * not fit throws std::invalid_argument. getField and setField apply the same copying and
 * converting to a single field of a record.
 */
#include "kernel/value.hpp"

#include <cstring>

#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"

namespace ladle {

namespace {

using Kind = Description::Kind;

std::string nameOf(const Description& type) {
  return std::string(classOf(*type.type).name);
}

/// A number of any type, exact as far as it is whole.
struct Number {
  // When false, just `decimal` counts; when true, both are filled and `whole` is the exact one.
  bool isWhole;
  std::int64_t whole = 0;
  double decimal = 0;
};

std::optional<Number> numberIn(const Description& type, const void* from) {
  if (type.kind == Kind::Decimal) {
    if (type.size == sizeof(float)) return Number{false, 0, *static_cast<const float*>(from)};
    return Number{false, 0, *static_cast<const double*>(from)};
  }
  if (type.kind != Kind::Integer) return {};
  auto whole = readInteger(type, from);
  // An unsigned 64-bit number from 2^63 up comes out of readInteger as negative. It is turned back
  // and kept as a double, which may round it.
  if (whole < 0 && !type.isSigned) return Number{false, 0, static_cast<double>(static_cast<std::uint64_t>(whole))};
  return Number{true, whole, static_cast<double>(whole)};
}

void writeNumber(const Description& type, void* to, const Number& number) {
  // A fraction is cut off towards zero, so 2.9 becomes 2; numbers too large for 64 bits stop at
  // the limit and NaN becomes 0.
  if (type.kind == Kind::Integer)
    writeInteger(type, to, number.isWhole ? number.whole : saturate<std::int64_t>(number.decimal));
  else if (type.size == sizeof(float))
    *static_cast<float*>(to) = static_cast<float>(number.decimal);
  else
    *static_cast<double*>(to) = number.decimal;
}

template <class T>
bool readInto(void* to, std::string_view text) {
  auto value = fromText<T>(text);
  if (value) *static_cast<T*>(to) = *value;
  return value.has_value();
}

bool readWhole(const Description& type, void* to, std::string_view text) {
  // The upper half of this range does not fit into std::int64_t, so it cannot take the way below.
  if (type.size == sizeof(std::uint64_t) && !type.isSigned) return readInto<std::uint64_t>(to, text);
  auto value = fromText<std::int64_t>(text);
  std::int64_t stored = 0;
  // A trial write into a scratch integer: an unsigned byte cannot give back 300, so that text is
  // refused before `to` is touched.
  if (value) writeInteger(type, &stored, *value);
  if (!value || readInteger(type, &stored) != *value) return false;
  writeInteger(type, to, *value);
  return true;
}

bool readPlain(const Description& type, void* to, std::string_view text) {
  switch (type.kind) {
    case Kind::Bool:
      return readInto<bool>(to, text);
    case Kind::Integer:
      return readWhole(type, to, text);
    case Kind::Decimal:
      return type.size == sizeof(float) ? readInto<float>(to, text) : readInto<double>(to, text);
    case Kind::Text:
      // The comma operator stores the text and then returns true, since any text will do.
      return *static_cast<std::string*>(to) = text, true;
    case Kind::Enum: {
      auto value = parseEnum(type, text);
      if (value) writeInteger(type, to, *value);
      return value.has_value();
    }
    default:
      return false;
  }
}

void readText(const Description& type, void* to, std::string_view text) {
  if (type.text) return type.text->read(to, text);
  // Depends on the order of Kind: whatever comes after Enum is read as JSON, the rest by
  // readPlain.
  if (type.kind > Kind::Enum) {
    auto problems = fromJson(type, to, text, nameOf(type), {});
    if (!problems.empty()) throw std::invalid_argument(problems.front());
  } else if (!readPlain(type, to, text)) {
    throw std::invalid_argument("\"" + std::string(text) + "\" is no " + nameOf(type));
  }
}

const Description& typeNamed(std::string_view name) {
  auto* found = findClass(name);
  if (!found) throw std::invalid_argument("No type is called \"" + std::string(name) + "\"");
  return *found->description;
}

}  // namespace

// For these kinds emptyOf makes no separate object and leaves `content_` empty, which
// writeToPointer relies on.
bool Value::isSmall(const Description& type) {
  return type.kind == Kind::Bool || type.kind == Kind::Integer || type.kind == Kind::Decimal || type.kind == Kind::Enum;
}

std::shared_ptr<void> Value::own(void* object, void (*destroy)(void*)) {
  return {object, destroy};
}

Value Value::emptyOf(const Description& type) {
  Value value;
  value.type_ = &type;
  if (isSmall(type)) return value;
  // A type without `make` cannot be created here, so copying or reading one throws as well.
  if (!type.make) throw std::invalid_argument("A " + nameOf(type) + " is not made by data");
  value.content_ = own(type.make(), type.destroy);
  return value;
}

Value Value::copyOf(const Description& type, const void* from) {
  // Copies the inner value itself, so that a Value does not end up wrapped in another.
  if (*type.type == typeid(Value)) return *static_cast<const Value*>(from);
  if (type.kind == Kind::Pointer) {
    // The result describes the object behind the pointer, not the pointer; a null pointer gives an
    // empty Value.
    const void* object = type.pointer->get(from);
    if (!object) return {};
    auto& behind = type.pointer->lookBehind(object);
    // Without `share` there is no ownership to join, so the object is copied.
    if (!type.pointer->share) return copyOf(behind, object);
    Value value;
    value.type_ = &behind;
    // Shares ownership with the original pointer but holds the address of `object`. Nothing is
    // copied, so changes to the object show through both.
    value.content_ = std::shared_ptr<void>(type.pointer->share(from), const_cast<void*>(object));
    return value;
  }
  Value value = emptyOf(type);
  copyFields(type, from, value.data());
  return value;
}

Value Value::fromText(std::string_view typeName, std::string_view text) {
  return fromText(typeNamed(typeName), text);
}

Value Value::fromText(const Description& type, std::string_view text) {
  Value value = emptyOf(type);
  readText(type, value.data(), text);
  return value;
}

std::string_view Value::typeName() const {
  return type_ ? classOf(*type_->type).fullName : std::string_view();
}

std::string Value::text() const {
  if (!type_) return {};
  if (type_->text) return type_->text->write(data());
  switch (type_->kind) {
    case Kind::Bool:
      return toText(*static_cast<const bool*>(data()));
    case Kind::Text:
      return *static_cast<const std::string*>(data());
    case Kind::Enum: {
      auto value = readInteger(*type_, data());
      auto name = enumName(*type_, value);
      // A number that has no name in the enum is written as digits.
      return name.empty() ? toText(value) : std::string(name);
    }
    case Kind::Decimal:
      return type_->size == sizeof(float) ? toText(*static_cast<const float*>(data()))
                                          : toText(*static_cast<const double*>(data()));
    default:
      return toJson(*type_, data(), JsonStyle::Compact, JsonEnums::Numbers);
  }
}

std::optional<Value> Value::field(std::string_view name) const {
  return type_ ? getField(*type_, data(), name) : std::nullopt;
}

const void* Value::find(const std::type_info& type) const {
  if (!type_) return nullptr;
  // Looks through a reference to its target, unless the reference type itself is asked for.
  if (type_->kind == Kind::Reference && *type_->type != type)
    return castTo(type_->reference->get(data()), type_->reference->target(), type);
  return castTo(const_cast<void*>(data()), *type_->type, type);
}

void Value::refuse(const std::type_info& wanted) const {
  std::string what = type_ ? "A value of type " + nameOf(*type_) : "No value";
  throw std::invalid_argument(what + " is no " + std::string(classOf(wanted).name));
}

// The order of the cases matters. An empty value may still go into a Value or a pointer, so those
// come before the check for emptiness. Equal types are copied, numbers converted, and only then
// does text serve as the go-between: the text "12" written to an integer gives 12, while "abc"
// throws.
void Value::writeTo(const Description& type, void* to) const {
  if (*type.type == typeid(Value)) {
    *static_cast<Value*>(to) = *this;
  } else if (type.kind == Kind::Pointer) {
    writeToPointer(type, to);
  } else if (!type_) {
    refuse(*type.type);
  } else if (type_ == &type) {
    copyFields(type, data(), to);
  } else if (auto number = numberIn(*type_, data()); number && numberIn(type, to)) {
    writeNumber(type, to, *number);
  } else if (type.kind == Kind::Text) {
    *static_cast<std::string*>(to) = text();
  } else if (type_->kind == Kind::Text || type.text) {
    readText(type, to, text());
  } else {
    refuse(*type.type);
  }
}

void Value::writeToPointer(const Description& type, void* to) const {
  auto& pointer = *type.pointer;
  auto& item = pointer.item();
  if (!type_) return pointer.clear(to);
  // Shares the object instead of copying it if it can be seen as the pointer's item type. Small
  // values have no `content_` to share and take the way below.
  if (void* object = const_cast<void*>(find(*item.type)); object && pointer.accept && content_)
    return pointer.accept(to, std::shared_ptr<void>(content_, object));
  // Converted into a scratch value first: if that throws, the pointer has not been renewed yet and
  // keeps its object.
  Value converted = emptyOf(item);
  writeTo(item, converted.data());
  copyFields(item, converted.data(), pointer.renew(to, item));
}

bool operator==(const Value& a, const Value& b) {
  if (!a.type_ || !b.type_) return a.type_ == b.type_;
  // Numbers are compared across types, so an int 1 equals a float 1.0. Other values need the same
  // type.
  if (numberIn(*a.type_, a.data()) && numberIn(*b.type_, b.data())) return (a <=> b) == 0;
  if (a.type_ != b.type_) return false;
  if (a.type_->kind == Kind::Enum) return readInteger(*a.type_, a.data()) == readInteger(*b.type_, b.data());
  // Types without `equal` count as equal only if both values hold the very same object.
  return a.type_->equal ? a.type_->equal(a.data(), b.data()) : a.data() == b.data();
}

std::partial_ordering operator<=>(const Value& a, const Value& b) {
  if (!a.type_ || !b.type_)
    return a.type_ == b.type_ ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
  auto x = numberIn(*a.type_, a.data()), y = numberIn(*b.type_, b.data());
  // Two whole numbers are compared as integers, since doubles would confuse neighbours above 2^53.
  // NaN comes out unordered.
  if (x && y) return x->isWhole && y->isWhole ? x->whole <=> y->whole : x->decimal <=> y->decimal;
  if (a.type_ == b.type_ && a.type_->order) return a.type_->order(a.data(), b.data());
  // This does not go round in circles: == calls back here only for two numbers, and those have
  // returned above.
  return a == b ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
}

void Value::toNode(JsonNode& node) const {
  node = {};
  if (!type_) return;
  node = JsonNode::parse(toJson(*type_, data(), JsonStyle::Compact, JsonEnums::Names));
  // These are written bare, because fromNode gets the type back from the JSON alone.
  if (type_->kind == Kind::Bool || type_->kind == Kind::Text || *type_->type == typeid(int)) return;
  if (*type_->type == typeid(float)) {
    // A float 2 would be written as "2" and read back as an int; "2.0" makes fromNode choose
    // float.
    if (node.integer() && node.written().find_first_of(".e") == std::string::npos)
      node = JsonNode::parse(node.written() + ".0");
  } else {
    JsonNode typed = JsonNode::object();
    typed.set(jsonType, typeName());
    // A record's members stand right beside the type name, while anything else goes under "value".
    // fromNode relies on the same division.
    if (type_->kind != Kind::Record) {
      typed.set("value", std::move(node));
    } else {
      for (auto& member : node.items()) typed.set(member.name(), member);
    }
    node = std::move(typed);
  }
}

void Value::fromNode(const JsonNode& node) {
  switch (node.kind()) {
    case JsonNode::Kind::Null:
      *this = {};
      return;
    case JsonNode::Kind::Bool:
      *this = node.truth();
      return;
    case JsonNode::Kind::Text:
      *this = node.written();
      return;
    case JsonNode::Kind::Number:
      // Tries int, then 64 bits, then float: 5 becomes an int, 5000000000 a std::int64_t and 0.5 a
      // float.
      if (auto small = ladle::fromText<int>(node.written()))
        *this = *small;
      else if (auto large = ladle::fromText<std::int64_t>(node.written()))
        *this = *large;
      else
        *this = static_cast<float>(node.number());
      return;
    default:
      break;
  }
  if (!node.find(jsonType)) throw std::invalid_argument("a value that is no number or text needs its \"$type\"");
  // Filled apart from *this and moved in at the end, so a node with problems throws and leaves the
  // old value in place.
  Value value = emptyOf(typeNamed(node[jsonType].text()));
  auto problems = fromJson(*value.type_, value.data(), value.type_->kind == Kind::Record ? node : node["value"], {});
  if (!problems.empty()) throw std::invalid_argument(problems.front());
  *this = std::move(value);
}

std::optional<Value> getField(const Description& type, const void* record, std::string_view name) {
  void* part = const_cast<void*>(record);
  auto* field = type.find(name, part);
  // An unknown name gives no result at all, whereas a field that holds a null pointer gives an
  // empty Value.
  if (!field) return {};
  return Value::copyOf(field->type(), static_cast<const std::byte*>(part) + field->offset);
}

void setField(const Description& type, void* record, std::string_view name, const Value& value) {
  auto* field = type.find(name, record);
  if (!field) throw std::invalid_argument("A " + nameOf(type) + " has no field \"" + std::string(name) + "\"");
  // Goes through writeTo, so the value is converted to the field's type or refused. Unlike in
  // getField, an unknown name throws.
  value.writeTo(field->type(), static_cast<std::byte*>(record) + field->offset);
}

}  // namespace ladle
