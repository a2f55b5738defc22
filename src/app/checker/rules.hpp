#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/content/content.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/event.hpp"
#include "kernel/json.hpp"

namespace ladle {

/// The member, or what lacks it, which has a place too.
const JsonNode& partOf(const JsonNode& whole, std::string_view member);
/// Whether one of the folders on the way to a file has that name.
bool liesIn(std::string_view address, std::string_view folder);

/// What the rules work with: content to look things up in, and a list for what they find. Warnings and errors that are
/// logged while it lasts go there too.
class Rules {
 public:
  /// By "Table/key".
  using Texts = std::map<std::string, JsonNode>;

  explicit Rules(Content& content);
  Rules(const Rules&) = delete;
  /// Runs every Rule of the program.
  void checkAll();

  /// Notes the fault when the rule is not kept.
  void need(bool isKept, const JsonNode& where, const std::string& rule);
  /// Reads a block; false when it cannot be judged, which is a fault of its own.
  template <class Block>
  bool read(Block& block, const std::string& address) {
    return read(describe<Block>(), &block, address);
  }
  const JsonNode& text(const std::string& address) { return *content_.document(address); }

  /// For ids of all kinds: "@" separates the parts of timer keys, "_" those of mission identifiers, and a timer whose
  /// key has "Manager" in it is taken for the manager's.
  void identifier(const std::string& id, const JsonNode& where);
  /// "Coin", or one of an atlas: "ShopIcons[Gem]".
  void icon(const std::string& name, const JsonNode& where);
  void sound(const std::string& name, const JsonNode& where);
  void file(const std::string& address, const JsonNode& where);
  /// "Table/key", in the default language.
  void textKey(const std::string& key, const JsonNode& where);
  void prefab(const std::string& address, const JsonNode& where);

  const Texts& texts(const std::string& locale);
  /// Those that have an economy in the content.
  std::vector<std::string> worlds() const;
  Content& content() { return content_; }
  std::vector<std::string>& faults() { return faults_; }

 private:
  bool read(const Description& type, void* block, const std::string& address);

  Content& content_;
  std::set<std::string> icons_;
  std::set<std::string> addresses_;     // of what comes in bundles
  std::map<std::string, Texts> texts_;  // by locale
  std::vector<std::string> faults_;
  Subscription listening_;
};

/// A rule needs only to exist. A feature keeps its own in a source of its own in this folder, check_<feature>.cpp:
///
///   const Rule shop([](Rules& rules) { rules.need(...); });
///
/// For what stands in prefabs there is ComponentRule.
class Rule {
 public:
  using Check = void (*)(Rules& rules);
  explicit Rule(Check check);
};

/// All blocks of the universe; answers what worlds need to know of it.
UniverseData checkUniverse(Rules& rules);
void checkWorld(Rules& rules, const std::string& world, const UniverseData& universe);

}  // namespace ladle
