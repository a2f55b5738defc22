#pragma once
#include <gtest/gtest.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "kernel/text.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {

/// A folder with files of the game's data as an author has changed them.
struct ChangedData : TemporaryFolder {
  /// "USWorld/ec", to be given back to Put().
  static JsonNode Own(const std::string& unit) { return *Content(assetFolders()).document("data/" + unit + ".json"); }
  void Put(const std::string& unit, const JsonNode& data) const { write("data/" + unit + ".json", toJson(data)); }

  /// Adds one like the list's first under another identifier.
  static void AddAnother(JsonNode& list, const char* identifier) {
    JsonNode another = list.items().front();
    another.set("identifier", identifier);
    list.add(std::move(another));
  }

  /// A mark by which to know this economy.
  void SetAdMultiplier(int multiplier) const {
    JsonNode economy = Own("USWorld/ec");
    economy.set("levelRewardedAdMultiplier", multiplier);
    Put("USWorld/ec", economy);
  }
};

}  // namespace ladle
