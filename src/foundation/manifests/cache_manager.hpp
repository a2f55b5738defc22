#pragma once
#include <optional>
#include <string>
#include <vector>

#include "kernel/background.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline manifests {

struct ManifestCacheData {
  std::string id, version;
  bool operator==(const ManifestCacheData&) const = default;
  DESCRIBED(ManifestCacheData);
};

/// The index of the manifests that the device has cached, so that old ones can be found again. It is the encrypted file
/// "cache", read when first needed; one that cannot be read is an empty one. A change counts at once, and its task ends
/// when the file has it. Saves take turns.
class CacheManager final : public Lifetime {
 public:
  INJECTED(CacheManager, (std::string dataFolder, std::string key));

  Task<> AddManifest(std::string identity, std::string version);
  Task<> RemoveManifestFromCache(std::string identity, std::string version);
  std::vector<ManifestCacheData> GetManifestCacheData(const std::string& identity);

  void LoadCache();
  Task<> SaveCache();
  Task<> ClearCache();

 private:
  std::vector<ManifestCacheData>& Entries();

  std::string file_, key_;
  std::optional<std::vector<ManifestCacheData>> caches_;
  Lane saves_;
};

}  // namespace ladle::zeph::inline manifests
