#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/content/content.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/json.hpp"

namespace ladle {

/// The member, or what lacks it, which has a place too.
const JsonNode& partOf(const JsonNode& whole, std::string_view member);

/// What the rules work with: content to look things up in, and a list for what they find.
class Rules {
 public:
  explicit Rules(Content& content);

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
  void icon(const std::string& name, const JsonNode& where);
  void prefab(const std::string& address, const JsonNode& where);

  Content& content() { return content_; }
  std::vector<std::string>& faults() { return faults_; }

 private:
  bool read(const Description& type, void* block, const std::string& address);

  Content& content_;
  std::set<std::string> icons_;
  std::vector<std::string> faults_;
};

/// All blocks of the universe; answers what worlds need to know of it.
UniverseData checkUniverse(Rules& rules);
void checkWorld(Rules& rules, const std::string& world, const UniverseData& universe);

}  // namespace ladle
