/*
 * Keeps the list of rules and gives them the means to judge: lookups of icons, sounds, files,
 * texts and prefabs, and one list of faults. Rules enter themselves when they are constructed, and
 * checkAll() calls them with the shared Rules. Besides broken rules, the list takes in problems
 * from reading and whatever is logged above the level of information. Texts and bundle addresses
 * are gathered at the first question and kept for the next ones.
 */
#include "app/checker/rules.hpp"

#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/spread.hpp"
#include "engine/device/string_tables.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"
#include "services/publishing/data_release.hpp"

namespace ladle {
namespace {

// Inside a function, so that it is ready for rules constructed in other files before this one is
// initialised.
std::vector<Rule::Check>& allRules() {
  static std::vector<Rule::Check> all;
  return all;
}

}  // namespace

Rule::Rule(Check check) {
  allRules().push_back(check);
}

const JsonNode& partOf(const JsonNode& whole, std::string_view member) {
  auto* found = whole.find(member);
  return found ? *found : whole;
}

// The slashes on both sides make it match whole folder names at any depth: "ui/parts/a.json" lies
// in "parts", "spareparts/a.json" does not.
bool liesIn(std::string_view address, std::string_view folder) {
  return ("/" + std::string(address)).find("/" + std::string(folder) + "/") != std::string::npos;
}

Rules::Rules(Content& content) : content_(content) {
  // Comes first, so that warnings from the reading below are already counted as faults.
  listening_ = console::listen([this](console::Severity severity, std::string_view text) {
    if (severity != console::Severity::Info) faults_.emplace_back(text);
  });
  const JsonNode icons = iconList(content);
  for (auto& icon : icons.items()) icons_.insert(icon.name());
  for (auto& address : content.list("icons/")) {
    // Icons of an atlas are known by both names: the member "egg" in icons/food.json becomes
    // "food[egg]".
    const std::string atlas = std::filesystem::path(address).stem();
    if (auto* list = content.document(address))
      for (auto& icon : list->items()) icons_.insert(atlas + "[" + icon.name() + "]");
  }
}

void Rules::checkAll() {
  // Rules run in the order of their registration, which between files is not fixed, so none may
  // rely on another having run.
  for (Rule::Check check : allRules()) check(*this);
}

void Rules::need(bool isKept, const JsonNode& where, const std::string& rule) {
  if (!isKept) faults_.push_back(where.place() + ": " + rule);
}

bool Rules::read(const Description& type, void* block, const std::string& address) {
  auto* node = content_.document(address);
  // A missing file adds no fault of its own here; the caller only learns that there is nothing to
  // check.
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
  need(icons_.contains(name), where, "there is no icon \"" + name + "\"");
}

void Rules::sound(const std::string& name, const JsonNode& where) {
  need(!content_.file("sounds/" + name + ".json").empty() || !content_.file("sounds/" + name + ".wav").empty(), where,
       "there is no sound \"" + name + "\"");
}

void Rules::file(const std::string& address, const JsonNode& where) {
  need(!content_.file(address).empty(), where, "there is no file \"" + address + "\"");
}

void Rules::textKey(const std::string& key, const JsonNode& where) {
  // Only the first locale is asked for the key.
  const std::string locale = ContentTexts(content_).locales().front().code;
  const TextKey place = TextKey::parse(key);
  need(texts(locale).contains(key), where,
       "there is no text \"" + std::string(place.key) + "\" in the table \"" + std::string(place.table) + "\"");
}

const Rules::Texts& Rules::texts(const std::string& locale) {
  // One search both finds and reserves the place, so each locale is gathered a single time.
  auto [known, isNew] = texts_.try_emplace(locale);
  if (!isNew) return known->second;
  const std::string folder = "texts/" + locale + "/";
  std::set<std::string> tables;
  for (auto& address : content_.list(folder)) {
    const std::string below = address.substr(folder.size());
    // Cuts at the first slash or, without one, at the last dot: "menu/a.json" and "menu.json" both
    // give "menu". The set then merges them into one table.
    tables.insert(below.substr(0, std::min(below.find('/'), below.rfind('.'))));
  }
  for (auto& table : tables) {
    const JsonNode all = gather(content_, folder + table + ".json", folder + table + "/");
    for (auto& text : all.items()) known->second.emplace(table + "/" + text.name(), text);
  }
  return known->second;
}

std::vector<std::string> Rules::worlds() const {
  std::vector<std::string> all;
  for (auto& address : content_.list("data", "/ec.json"))
    if (!DataRelease::isCommonFile(address)) all.emplace_back(split(address, '/')[1]);
  return all;
}

void Rules::prefab(const std::string& address, const JsonNode& where) {
  // Planning the bundles is done only while no address is known. An address counts if a bundle
  // carries it or if it is simply a file in the content.
  if (auto release = addresses_.empty() ? content_.get<BundleRelease>("bundles.json") : nullptr)
    for (BundledFile& bundled : planBundles(content_, release->groups))
      if (!bundled.address.empty()) addresses_.insert(bundled.address);
  need(addresses_.contains(address) || !content_.file(address).empty(), where,
       "there is no prefab \"" + address + "\"");
}

}  // namespace ladle
