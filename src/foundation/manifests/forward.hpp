#pragma once

// For headers that only name them.

namespace ladle::zeph::inline manifests {
class CacheManager;
class ManifestBlockManager;
class ManifestManager;
class ManifestedVersioningManager;
class UnitDataManager;
}  // namespace ladle::zeph::inline manifests
