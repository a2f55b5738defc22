#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/bundles/bundle_files.hpp"

namespace ladle {

/// The bundles that need no network: those that were fetched, each unpacked in a folder called "name-hash", and those
/// that the program carries.
class BundleShelf {
 public:
  using Bundle = BundleManifest::Bundle;
  BundleShelf(std::filesystem::path cache, std::filesystem::path carried);

  std::filesystem::path folderOf(const Bundle& bundle) const;
  /// What has arrived of it so far.
  std::filesystem::path partOf(const Bundle& bundle) const;
  /// Whether it is unpacked. One whose files are damaged is not, and so is fetched again.
  bool has(const Bundle& bundle) const { return isWhole(folderOf(bundle)); }
  /// The file that the program carries of this very version, or else an empty path.
  std::filesystem::path carriedFile(const Bundle& bundle) const;
  /// It has just been unpacked into its folder.
  void noteUnpacked(const Bundle& bundle) { isWhole_[folderOf(bundle)] = true; }

  bool hasForerunner(const Bundle& bundle) const { return !forerunnerOf(bundle).empty(); }
  /// The folder with its last version that is whole, which may have to be unpacked. Empty when there is none.
  std::filesystem::path openForerunner(const Bundle& bundle) const;

  /// Takes away what is half unpacked, and what has arrived in part if need be.
  enum class Parts { Keep, Remove };
  void sweep(Parts parts);
  /// Takes old versions away whose successors have come, but for the folders in use.
  void clean(const std::vector<Bundle>& bundles, std::set<std::filesystem::path> inUse);
  /// All that was fetched.
  void clear();
  /// Looks at the files anew when it is next asked.
  void forget() { isWhole_.clear(), carriedHashes_.clear(); }

 private:
  bool isWhole(const std::filesystem::path& folder) const;
  std::filesystem::path forerunnerOf(const Bundle& bundle) const;

  std::filesystem::path fetched_, carried_;
  mutable std::map<std::filesystem::path, bool> isWhole_;  // by folder; each is read once a session
  mutable std::map<std::filesystem::path, std::string> carriedHashes_;
};

}  // namespace ladle
