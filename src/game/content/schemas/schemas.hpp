#pragma once
#include <memory>
#include <string>

#include "game/content/schemas/storage_access.hpp"

namespace ladle::versions {

/// Both throw for a text that is no JSON, and for a version that is missing or could not be part of a path.
struct WorldManifestConverter final : zeph::IExternalManifestConverter {
  zeph::CachedManifestBlock Convert(const std::string& externalData) const override;
};
struct UniverseManifestConverter final : zeph::IExternalManifestConverter {
  zeph::CachedManifestBlock Convert(const std::string& externalData) const override;
};

/// Says where the blocks of worlds and of the universe are kept.
class Schemas {
 public:
  INJECTED(Schemas, (std::string cacheKey, Content& content, CloudStorage& cloud, const Device& device,
                     zeph::IZephLogger& logger));

  zeph::ManifestSchema WorldSchema(const std::string& storageBucketUri) const;
  zeph::ManifestSchema UniverseSchema(const std::string& storageBucketUri) const;
  const BuildLoader& Build() const { return *build_; }

 private:
  CloudStorage& cloud_;
  const Device& device_;
  zeph::IZephLogger& logger_;
  std::shared_ptr<BuildLoader> build_;
  std::shared_ptr<LocalManifestAccess> manifests_;
  std::shared_ptr<LocalUnitDataAccess> units_;
};

}  // namespace ladle::versions
