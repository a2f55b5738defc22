#include "kernel/json.hpp"

#include <algorithm>
#include <cmath>

#include "kernel/text.hpp"

namespace ladle {

JsonNode::JsonNode(std::int64_t value) : kind_(Kind::Number), text_(toText(value)) {}
JsonNode::JsonNode(double value) : kind_(Kind::Number), text_(std::isfinite(value) ? toText(value) : "0") {}

double JsonNode::number(double otherwise) const {
  return kind_ == Kind::Number ? fromText<double>(text_).value_or(otherwise) : otherwise;
}

std::optional<std::int64_t> JsonNode::integer() const {
  if (kind_ != Kind::Number) return {};
  if (auto whole = fromText<std::int64_t>(text_)) return whole;
  double value = number();
  if (value != std::floor(value)) return {};
  return saturate<std::int64_t>(value);
}

const JsonNode* JsonNode::find(std::string_view member) const {
  if (kind_ != Kind::Object) return nullptr;
  auto found = std::find_if(items_.rbegin(), items_.rend(), [member](auto& item) { return item.name_ == member; });
  return found == items_.rend() ? nullptr : &*found;
}

const JsonNode& JsonNode::operator[](std::string_view member) const {
  static const JsonNode none;
  auto* found = find(member);
  return found ? *found : none;
}

JsonNode& JsonNode::set(std::string_view member, JsonNode value) {
  if (kind_ == Kind::Null) kind_ = Kind::Object;
  value.name_ = member;
  if (auto* old = find(member))
    *old = std::move(value);
  else
    items_.push_back(std::move(value));
  return *this;
}

JsonNode& JsonNode::add(JsonNode item) {
  if (kind_ == Kind::Null) kind_ = Kind::List;
  item.name_.clear();
  items_.push_back(std::move(item));
  return *this;
}

void JsonNode::remove(std::string_view member) {
  std::erase_if(items_, [member](auto& item) { return item.name_ == member; });
}

std::string JsonNode::place() const {
  if (!file_ || file_->empty()) return "line " + toText(line_);
  return *file_ + ":" + toText(line_);
}

void mergeJson(JsonNode& base, const JsonNode& patch) {
  using Kind = JsonNode::Kind;
  if (base.kind() != Kind::Object || patch.kind() != Kind::Object) {
    base = patch;
    return;
  }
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
