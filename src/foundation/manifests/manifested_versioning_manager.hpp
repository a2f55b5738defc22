#pragma once
#include <map>
#include <memory>
#include <string>

#include "foundation/manifests/manifest_block_manager.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::zeph::inline manifests {

/// The blocks in use, each in one version. Another version takes a release and a new definition.
class ManifestedVersioningManager final : public Lifetime {
 public:
  using BlockFactory = Factory<ManifestBlockManager, ManifestBlockInfo, ManifestSchema>;
  INJECTED(ManifestedVersioningManager, (BlockFactory makeBlock, CacheManager& index));

  /// Loads nothing yet. Throws for a block that is defined.
  void DefineManifest(const ManifestBlockInfo& manifestBlockInfo, const ManifestSchema& manifestSchema);
  /// Absent for one that is not. Whoever holds it beyond its release finds it empty.
  std::shared_ptr<ManifestBlockManager> GetManagerForManifestBlock(const std::string& manifestType) const;
  void ReleaseManifestType(const std::string& manifestIdentifier);

  /// Deletes what the device has cached of the block's other versions, but for units that the defined one shares.
  Task<> CleanUpOtherVersionsOfManifest(std::string manifestIdentifier, CancelToken token);

 private:
  BlockFactory makeBlock_;
  CacheManager& index_;
  std::map<std::string, std::shared_ptr<ManifestBlockManager>> blocks_;
};

}  // namespace ladle::zeph::inline manifests
