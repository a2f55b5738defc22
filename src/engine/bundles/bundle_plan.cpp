/*
 * Decides which content files go into which bundle and by what address they are found. The plan is
 * flattened into rules of group, bundle and place; then each listed file takes the most specific
 * rule that fits it, and its address is derived from that rule. Files that no rule covers, and
 * drawings, are left out.
 */
#include "engine/bundles/bundle_plan.hpp"

#include <map>
#include <stdexcept>

#include "engine/content/content.hpp"

namespace ladle {

FIELDS(BundleRelease, bucket, version, carried, groups)

namespace {

struct Rule {
  std::string group, bundle, place;
  // Points into the plan, which must outlive the rule.
  const JsonNode* address;
  bool isFolder() const { return place.ends_with('/'); }
};

const Rule* ruleFor(const std::vector<Rule>& rules, std::string_view file) {
  const Rule* best = nullptr;
  for (const Rule& rule : rules) {
    bool fits = rule.isFolder() ? file.starts_with(rule.place) : file == rule.place;
    // The longest place wins, so for "sounds/tap.json" a rule for that very file beats one for
    // "sounds/". Of equal places the first stays.
    if (fits && (!best || rule.place.size() > best->place.size())) best = &rule;
  }
  return best;
}

// For a folder, the rule's text is put before the bare file name: "ui/" and "art/icons/star.png"
// give "ui/star". Inner folders and the last extension are dropped. For a single file the text is
// the whole address, and null means none.
std::string addressOf(const Rule& rule, std::string_view file) {
  if (rule.address->isNull()) return {};
  std::string address(rule.address->text());
  if (!rule.isFolder()) return address;
  std::string_view name = file.substr(file.rfind('/') + 1);
  return address.append(name.substr(0, name.rfind('.')));
}

}  // namespace

bool isDrawing(std::string_view file) {
  return file.ends_with(".svg");
}

std::vector<BundledFile> planBundles(const Content& content, const JsonNode& plan) {
  std::vector<Rule> rules;
  for (const JsonNode& group : plan.items())
    for (const JsonNode& bundle : group.items())
      for (const JsonNode& place : bundle.items()) rules.push_back({group.name(), bundle.name(), place.name(), &place});

  std::vector<BundledFile> files;
  std::map<std::string, std::string> taken;
  for (const std::string& file : content.list("", "")) {
    const Rule* rule = ruleFor(rules, file);
    if (!rule || isDrawing(file)) continue;
    std::string address = addressOf(*rule, file);
    // Since folders and extensions are dropped, two files can arrive at the same address, which
    // would leave it ambiguous. Empty addresses may repeat, as nobody asks by them.
    if (auto [other, isNew] = taken.emplace(address, file); !isNew && !address.empty())
      throw std::runtime_error('"' + address + "\" would be both " + other->second + " and " + file);
    files.push_back({rule->group, rule->bundle, file, std::move(address)});
  }
  return files;
}

}  // namespace ladle
