#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/manifests/load_source.hpp"
#include "foundation/manifests/progress.hpp"
#include "kernel/describe.hpp"

/// Data comes in units of text. A block is a set of units that belong together, and its manifest says which version of
/// each makes up one version of the block. Names and versions are only ever compared.
namespace ladle::zeph::inline manifests {

struct ManifestVersioningException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ManifestBlockInfo {
  std::string ManifestBlockIdentifier, ManifestBlockVersion;
};

struct UnitDataInfo {
  std::string BlockIdentity, DataIdentity, DataVersion;

  auto operator<=>(const UnitDataInfo&) const = default;
  std::string ToString() const { return "Unit " + DataIdentity + ":" + DataVersion + " of block " + BlockIdentity; }
};

/// A manifest as the library and the device's cache have it.
struct CachedManifestBlock {
  std::string blockIdentifier, blockVersion;
  std::vector<std::string> dataIdentities, dataVersions;  // one of each for every unit
  DESCRIBED(CachedManifestBlock);

  /// Throws where the lists differ in length, or name a unit twice.
  static CachedManifestBlock CreateInstance(std::string blockIdentifier, std::string blockVersion,
                                            std::vector<std::string> dataIdentities,
                                            std::vector<std::string> dataVersions);
  std::vector<UnitDataInfo> Units() const;
};

struct ManifestLoadResult {
  CachedManifestBlock Manifest;
  LoadSource Source = LoadSource::Unknown;
};
struct UnitDataLoadResult {
  std::string UnitDataContent;
  LoadSource Source = LoadSource::Unknown;
};

using ManifestLoadProgress = ProgressOf<ManifestLoadResult>;
using UnitDataLoadProgress = ProgressOf<UnitDataLoadResult>;
using UnitDataLoadProgresses = ProgressOf<std::vector<UnitDataLoadProgress>>;

/// Whether it is not from the device's cache, and so belongs there. Throws for Unknown.
bool IsExternal(LoadSource source);

}  // namespace ladle::zeph::inline manifests
