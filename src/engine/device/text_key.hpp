#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace ladle {

/// What stands in a text for {name}, or for {0}: names and values.
using TextArguments = std::vector<std::pair<std::string, std::string>>;

/// The table with one world's own texts. Where one is bound, keys call it "World".
struct WorldTable {
  static constexpr std::string_view alias = "World";
  static WorldTable of(const std::string& world) { return {world + " Table"}; }
  std::string name;
};

/// A text's place in the tables, written "Table/key". It looks at the letters that it was parsed from.
struct TextKey {
  std::string_view table, key;

  static TextKey parse(std::string_view written, const WorldTable* world = nullptr) {
    const std::size_t slash = written.find('/');
    if (slash == written.npos) return {{}, written};
    const std::string_view table = written.substr(0, slash);
    return {world && table == WorldTable::alias ? std::string_view(world->name) : table, written.substr(slash + 1)};
  }
};

}  // namespace ladle
