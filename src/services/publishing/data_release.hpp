#pragma once
#include <filesystem>
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "kernel/json.hpp"
#include "services/publishing/data_layout.hpp"

namespace ladle {

/// One release of the game's data, made of the plain files that authors edit, "data/USWorld/ec.json". The versions of
/// units and manifests, and the content number in the release's own, follow from the texts: nobody counts them up, and
/// whatever has changed is fetched anew and ports the saves.
class DataRelease {
 public:
  /// Texts by their paths.
  using Files = std::map<std::string, std::string>;

  /// The release that the content carries packed, if any, with its plain files laid over it. Throws where it has no
  /// "release.json" or "bundles.json".
  explicit DataRelease(Content& content);
  static bool isPlainFile(std::string_view address) { return address.starts_with("data/"); }
  /// Those belong to no block: they reach the device inside the units that extend them.
  static bool isCommonFile(std::string_view address) { return address.starts_with("data/common/"); }
  static bool hasPlainFiles(const Content& content);

  /// Takes the plain files of this content for its own.
  void layOver(Content& content);
  /// "1.000002", the part of its version that says which is newer.
  void setNumber(std::string number) { number_ = std::move(number); }

  /// Its line in a list of releases.
  JsonNode entry() const;
  /// Its manifests and units; for the build also a list that names it alone. Throws for a block that lacks a unit.
  Files files(DataLayout::Place place) const;
  void write(DataLayout::Place place, const std::filesystem::path& folder) const;

 private:
  void unpack(Content& content, const std::string& block, std::string_view manifestVersion);
  JsonNode manifestOf(const std::string& block) const;

  std::string number_, structure_, build_, assetBundleKey_;
  std::map<std::string, std::map<std::string, std::string>> blocks_;  // and the texts of their units
};

}  // namespace ladle
