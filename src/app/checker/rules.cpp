#include "app/checker/rules.hpp"

#include "engine/content/spread.hpp"
#include "kernel/text.hpp"

namespace ladle {

const JsonNode& partOf(const JsonNode& whole, std::string_view member) {
  auto* found = whole.find(member);
  return found ? *found : whole;
}

Rules::Rules(Content& content) : content_(content) {
  const JsonNode icons = iconList(content);
  for (auto& icon : icons.items()) icons_.insert(icon.name());
}

void Rules::need(bool isKept, const JsonNode& where, const std::string& rule) {
  if (!isKept) faults_.push_back(where.place() + ": " + rule);
}

bool Rules::read(const Description& type, void* block, const std::string& address) {
  auto* node = content_.document(address);
  if (!node) return false;
  auto problems = fromJson(type, block, *node, {JsonReading::Unknown::Report, {}});
  faults_.insert(faults_.end(), problems.begin(), problems.end());
  return problems.empty();
}

void Rules::identifier(const std::string& id, const JsonNode& where) {
  need(!id.empty(), where, "an identifier is missing");
  need(id.find('@') == id.npos && id.find('_') == id.npos && id.find("Manager") == id.npos, where,
       "the identifier \"" + id + "\" must not contain \"@\", \"_\" or \"Manager\"");
}

void Rules::icon(const std::string& name, const JsonNode& where) {
  need(icons_.contains(name), where, "icons.json has no icon \"" + name + "\"");
}

void Rules::prefab(const std::string& address, const JsonNode& where) {
  need(!content_.file(address).empty(), where, "there is no prefab \"" + address + "\"");
}

}  // namespace ladle
