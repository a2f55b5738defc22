#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/replace_file.hpp"

namespace ladle {

class Content;
struct BundledFile;

/// All bundles of one version, as it lies beside them in the cloud.
struct BundleManifest {
  struct Bundle {
    std::string name, group, file;
    std::int64_t size = 0;
    std::string hash;                                            // of the whole file
    std::vector<std::pair<std::string, std::string>> addresses;  // and the files that they stand for
    DESCRIBED(Bundle);
  };
  std::vector<Bundle> bundles;
  /// Names from outside must be plain: they become file names.
  std::vector<std::string> prepare() const;
  DESCRIBED(BundleManifest);
};

/// What the bundles will be called and hold. Throws when two groups have one of the same name.
BundleManifest listBundles(const std::vector<BundledFile>& files);
/// Writes the bundles and "manifest.json" into the folder.
void packBundles(const Content& content, const std::vector<BundledFile>& files, const std::filesystem::path& folder);

/// Writes what lies in the bundle into the folder, which appears whole or not at all. Throws when the bundle is damaged
/// or names a file outside of the folder, or the disk is full. Only a run that was cut off leaves something behind: a
/// folder beside it, with this ending.
constexpr const char* unfinishedBundle = ".new";
void unpackBundle(const std::filesystem::path& bundle, const std::filesystem::path& folder, OnDisk when = OnDisk::Soon);

/// What hashFile() would answer for a bundle of the files that lie in the folder now.
std::string hashUnpacked(const std::filesystem::path& folder);

/// Tells a file from any other, and from a damaged one; it is no protection against forgery.
std::string hashFile(const std::filesystem::path& file);

}  // namespace ladle
