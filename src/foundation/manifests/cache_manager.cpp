#include "foundation/manifests/cache_manager.hpp"

#include <algorithm>

#include "foundation/manifests/encrypted_file.hpp"
#include "kernel/json.hpp"

namespace ladle::zeph::inline manifests {
namespace {

struct ManifestCaches {
  std::vector<ManifestCacheData> caches;
  DESCRIBED(ManifestCaches);
};
FIELDS(ManifestCaches, caches)

}  // namespace

FIELDS(ManifestCacheData, id, version)

CacheManager::CacheManager(std::string dataFolder, std::string key)
    : file_(std::move(dataFolder) + "/cache"), key_(std::move(key)) {}

std::vector<ManifestCacheData>& CacheManager::Entries() {
  if (!caches_) LoadCache();
  return *caches_;
}

void CacheManager::LoadCache() {
  ManifestCaches stored;
  try {
    static_cast<void>(fromJson(stored, EncryptedFileReader{file_, key_}.Read()));
  } catch (const FileReaderException&) {  // the next change makes a new one
  }
  caches_.emplace();
  for (auto& entry : stored.caches)
    if (!entry.id.empty() && !entry.version.empty() && std::ranges::count(*caches_, entry) == 0)
      caches_->push_back(entry);
}

Task<> CacheManager::SaveCache() {
  auto saving = saves_.run(
      [writer = EncryptedFileWriter{file_, key_}, text = toJson(ManifestCaches{Entries()})] { writer.Write(text); });
  co_await saving;
}

Task<> CacheManager::AddManifest(std::string identity, std::string version) {
  ManifestCacheData entry{std::move(identity), std::move(version)};
  if (std::ranges::count(Entries(), entry) > 0) co_return;
  Entries().push_back(std::move(entry));
  co_await SaveCache();
}

Task<> CacheManager::RemoveManifestFromCache(std::string identity, std::string version) {
  ManifestCacheData entry{std::move(identity), std::move(version)};
  if (std::erase(Entries(), entry) > 0) co_await SaveCache();
}

std::vector<ManifestCacheData> CacheManager::GetManifestCacheData(const std::string& identity) {
  std::vector<ManifestCacheData> found = Entries();
  std::erase_if(found, [&](auto& entry) { return entry.id != identity; });
  return found;
}

Task<> CacheManager::ClearCache() {
  caches_.emplace();
  return SaveCache();
}

}  // namespace ladle::zeph::inline manifests
