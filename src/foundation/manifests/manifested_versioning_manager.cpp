/*
 * Keeps the defined blocks by identifier and clears cached versions other than the defined one.
 * Blocks come from the factory; those in blocks_ stay until they are released, while the clean-up
 * makes short-lived ones for old versions. It relies on the index that a block adds itself to when
 * its manifest is fetched.
 */
#include "foundation/manifests/manifested_versioning_manager.hpp"

#include <set>

#include "foundation/manifests/cache_manager.hpp"

namespace ladle::zeph::inline manifests {

ManifestedVersioningManager::ManifestedVersioningManager(BlockFactory makeBlock, CacheManager& index)
    : makeBlock_(makeBlock), index_(index) {}

void ManifestedVersioningManager::DefineManifest(const ManifestBlockInfo& manifestBlockInfo,
                                                 const ManifestSchema& manifestSchema) {
  if (blocks_.contains(manifestBlockInfo.ManifestBlockIdentifier))
    throw ManifestVersioningException("This manifest type is already defined");
  blocks_.emplace(manifestBlockInfo.ManifestBlockIdentifier, makeBlock_(manifestBlockInfo, manifestSchema));
}

std::shared_ptr<ManifestBlockManager> ManifestedVersioningManager::GetManagerForManifestBlock(
    const std::string& manifestType) const {
  auto found = blocks_.find(manifestType);
  return found == blocks_.end() ? nullptr : found->second;
}

void ManifestedVersioningManager::ReleaseManifestType(const std::string& manifestIdentifier) {
  // An unknown identifier yields an empty node, and nothing happens.
  if (auto block = blocks_.extract(manifestIdentifier)) block.mapped()->Release();
}

Task<> ManifestedVersioningManager::CleanUpOtherVersionsOfManifest(std::string manifestIdentifier, CancelToken token) {
  auto active = GetManagerForManifestBlock(manifestIdentifier);
  if (!active) co_return;
  std::set<UnitDataInfo> old;
  for (const ManifestCacheData& entry : index_.GetManifestCacheData(manifestIdentifier)) {
    if (entry.version == active->ManifestVersion()) continue;
    const ManifestBlockInfo info{entry.id, entry.version};
    auto other = makeBlock_(info, active->Schema());
    // Only the old manifest tells which units belonged to it, so it is fetched before it is
    // deleted.
    const bool isFetched = (co_await other->FetchManifest(token)).Successful();
    for (auto& unit : other->GetUnitDataInfos()) old.insert(unit);
    if (isFetched) active->Schema().ManifestWriter->DeleteManifest(info);
    // Comes after the fetch, which enters the version in the index again.
    co_await index_.RemoveManifestFromCache(entry.id, entry.version);
  }
  if (!active->IsManifestLoaded()) co_await active->FetchManifest(token);
  // Without the active manifest the shared units can't be told apart, so no unit is deleted. With
  // old units A and B and active units B and C, only A goes.
  if (!active->IsManifestLoaded()) co_return;
  for (auto& unit : active->GetUnitDataInfos()) old.erase(unit);
  for (auto& unit : old) active->Schema().UnitDataWriter->DeleteUnitData(unit);
}

}  // namespace ladle::zeph::inline manifests
