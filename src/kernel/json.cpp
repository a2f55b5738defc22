// The only source that sees RapidJSON. Its pointers wander past the end of an empty stack, which the sanitizers would
// report, so CMakeLists.txt switches that one check off here.
#include "kernel/json.hpp"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <set>

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include "kernel/text.hpp"

namespace ladle {

namespace {

// Also bounds the recursion of RapidJSON's reader, which goes one call deeper for each nested list
// or object.
constexpr int deepest = 100;

/// Nodes point to the name of their file instead of holding it; there are only as many as the game has assets.
const std::string* keepName(std::string_view file) {
  // Parsing may happen on several threads at once, and they share this set.
  static std::mutex mutex;
  // Never freed, so nodes may use their file name even while static objects are destroyed.
  // Elements of a std::set stay in place when others are added, which keeps the pointers valid.
  static auto* names = new std::set<std::string, std::less<>>;
  std::lock_guard lock(mutex);
  auto found = names->find(file);
  return &*(found != names->end() ? found : names->emplace(file).first);
}

// Tells parse() that the text can be mended and tried again, unlike a JsonError.
struct NumberTooBig {
  std::size_t offset;
};

}  // namespace

// Receives the reader's events and builds the tree from them. Each value goes through place(),
// which hangs it into the innermost open list or object; a key waits in name_ until its value
// arrives. A builder serves for one document, since build() moves the root out.
class JsonBuilder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, JsonBuilder> {
 public:
  JsonBuilder(std::string_view text, std::string_view file)
      : text_(text), file_(keepName(file)), stream_(text.data(), text.size()) {}

  JsonNode build() {
    // Numbers arrive as their digits, so a long integer is not rounded through a double on the way
    // in.
    constexpr unsigned flags = rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag |
                               rapidjson::kParseValidateEncodingFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::Reader reader;
    auto result = reader.Parse<flags>(stream_, *this);
    if (result.Code() == rapidjson::kParseErrorNumberTooBig) throw NumberTooBig{result.Offset()};
    // Must come before the general error check: open() stops the reader by returning false, which
    // RapidJSON would report merely as a termination.
    if (isTooDeep_) fail(stream_.Tell(), "More than " + std::to_string(deepest) + " levels");
    if (result.IsError()) fail(result.Offset(), rapidjson::GetParseError_En(result.Code()));
    // The stream reads as a zero byte at its end, so a zero byte within the text looks like the
    // end to the reader. Only the position shows that more follows.
    if (stream_.Tell() != text_.size()) fail(stream_.Tell(), "Something follows the end of the document.");
    return std::move(root_);
  }

  bool Null() { return take(JsonNode()); }
  bool Bool(bool value) { return take(JsonNode(value)); }
  bool RawNumber(const char* digits, unsigned length, bool) {
    JsonNode node(JsonNode::Kind::Number);
    node.text_.assign(digits, length);
    return take(std::move(node));
  }
  bool String(const char* text, unsigned length, bool) { return take(JsonNode(std::string(text, length))); }
  bool Key(const char* text, unsigned length, bool) {
    name_.assign(text, length);
    return true;
  }
  bool StartObject() { return open(JsonNode::object()); }
  bool StartArray() { return open(JsonNode::list()); }
  bool EndObject(unsigned) { return close(); }
  bool EndArray(unsigned) { return close(); }

 private:
  bool take(JsonNode node) {
    place(std::move(node));
    return true;
  }
  bool open(JsonNode node) {
    // With 100 levels open the next one is refused before it is placed. Returning false ends the
    // parse, so the flag is not overwritten.
    isTooDeep_ = open_.size() == deepest;
    if (!isTooDeep_) open_.push_back(&place(std::move(node)));
    return !isTooDeep_;
  }
  bool close() {
    open_.pop_back();
    return true;
  }
  JsonNode& place(JsonNode&& node) {
    node.name_ = std::move(name_);
    node.file_ = file_;
    // The reader has already consumed a scalar by now, but only the opening bracket of a list or
    // object, so those get the line on which they start.
    node.line_ = lineAt(stream_.Tell());
    // A moved-from string may hold anything, and list items must not inherit a name.
    name_.clear();
    if (open_.empty()) return root_ = std::move(node);
    return open_.back()->items_.emplace_back(std::move(node));
  }

  /// Offsets must not go backwards.
  int lineAt(std::size_t offset) {
    offset = std::min(offset, text_.size());
    line_ += static_cast<int>(std::count(text_.begin() + counted_, text_.begin() + offset, '\n'));
    counted_ = offset;
    return line_;
  }
  [[noreturn]] void fail(std::size_t offset, const std::string& message) {
    // The error may lie before what has been counted already, so counting starts over.
    line_ = 1, counted_ = 0;
    root_.file_ = file_;
    root_.line_ = lineAt(offset);
    throw JsonError(root_.place() + ": " + message);
  }

  std::string_view text_;
  const std::string* file_;
  rapidjson::MemoryStream stream_;
  JsonNode root_;
  std::vector<JsonNode*> open_;  // they stay where they are, since only the innermost one grows
  std::string name_;
  int line_ = 1;
  std::size_t counted_ = 0;
  bool isTooDeep_ = false;
};

JsonNode JsonNode::parse(std::string_view text, std::string_view file) {
  // RapidJSON's memory stream does not skip a UTF-8 byte order mark.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  std::string eased;
  // Each round replaces one number and parses anew. Twenty replacements are allowed; the
  // twenty-first such number throws.
  for (int changes = 0;; ++changes) try {
      return JsonBuilder(text, file).build();
    } catch (const NumberTooBig& number) {
      // RapidJSON refuses the whole document for one number beyond a double's range. A save is worth more than that.
      auto end = std::min(text.find_first_not_of("+-.0123456789eE", number.offset), text.size());
      std::string largest = text[number.offset] == '-' ? "-1.7976931348623157e308" : "1.7976931348623157e308";
      // Turns "[1e999, 2]" into "[1.7976931348623157e308, 2]". The new string is complete before
      // the assignment, which matters because text may be a view of the old eased. No newline is
      // touched, so later line numbers stay right.
      eased = std::string(text.substr(0, number.offset)) + largest + std::string(text.substr(end));
      text = eased;
      if (changes == 20) throw JsonError(std::string(file) + ": Too many numbers beyond all range");
    }
}

JsonNode::JsonNode(std::int64_t value) : kind_(Kind::Number), text_(toText(value)) {}
// JSON has no notation for infinity or NaN.
JsonNode::JsonNode(double value) : kind_(Kind::Number), text_(std::isfinite(value) ? toText(value) : "0") {}

double JsonNode::number(double otherwise) const {
  return kind_ == Kind::Number ? fromText<double>(text_).value_or(otherwise) : otherwise;
}

std::optional<std::int64_t> JsonNode::integer() const {
  if (kind_ != Kind::Number) return {};
  // Tried before the double, which would round an integer such as 9007199254740993.
  if (auto whole = fromText<std::int64_t>(text_)) return whole;
  double value = number();
  if (value != std::floor(value)) return {};
  return saturate<std::int64_t>(value);
}

const JsonNode* JsonNode::find(std::string_view member) const {
  if (kind_ != Kind::Object) return nullptr;
  // Searches from the back, so the last of several members with one name counts: {"a":1,"a":2}
  // yields 2.
  auto found = std::find_if(items_.rbegin(), items_.rend(), [member](auto& item) { return item.name_ == member; });
  return found == items_.rend() ? nullptr : &*found;
}

const JsonNode& JsonNode::operator[](std::string_view member) const {
  // A shared null node stands in for what is missing, so lookups can be chained without checking
  // each step.
  static const JsonNode none;
  auto* found = find(member);
  return found ? *found : none;
}

JsonNode& JsonNode::set(std::string_view member, JsonNode value) {
  if (kind_ == Kind::Null) kind_ = Kind::Object;
  // Named before the assignment below, which replaces the old node's name along with its content.
  value.name_ = member;
  if (auto* old = find(member))
    *old = std::move(value);
  else
    items_.push_back(std::move(value));
  return *this;
}

JsonNode& JsonNode::add(JsonNode item) {
  if (kind_ == Kind::Null) kind_ = Kind::List;
  // The item may have been a member of an object before.
  item.name_.clear();
  items_.push_back(std::move(item));
  return *this;
}

void JsonNode::remove(std::string_view member) {
  // Removes every duplicate, or an earlier one would come to light in find().
  std::erase_if(items_, [member](auto& item) { return item.name_ == member; });
}

std::string JsonNode::place() const {
  if (!file_ || file_->empty()) return "line " + toText(line_);
  return *file_ + ":" + toText(line_);
}

void mergeJson(JsonNode& base, const JsonNode& patch) {
  using Kind = JsonNode::Kind;
  // Only two objects are merged member by member; a list replaces the old list whole.
  if (base.kind() != Kind::Object || patch.kind() != Kind::Object) {
    base = patch;
    return;
  }
  // A null deletes and nested objects are merged: {"a":1,"b":{"c":2}} patched with
  // {"a":null,"b":{"d":3}} becomes {"b":{"c":2,"d":3}}.
  for (auto& member : patch.items()) {
    if (member.isNull())
      base.remove(member.name());
    else if (auto* old = base.find(member.name()))
      mergeJson(*old, member);
    else
      base.set(member.name(), member);
  }
}

}  // namespace ladle
