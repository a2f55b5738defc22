#include "foundation/manifests/manifest.hpp"

#include <set>

namespace ladle::zeph::inline manifests {

FIELDS(CachedManifestBlock, blockIdentifier, blockVersion, dataIdentities, dataVersions)

CachedManifestBlock CachedManifestBlock::CreateInstance(std::string blockIdentifier, std::string blockVersion,
                                                        std::vector<std::string> dataIdentities,
                                                        std::vector<std::string> dataVersions) {
  if (dataIdentities.size() != dataVersions.size())
    throw ManifestVersioningException(
        "dataPaths and dataVersions and dataPaths must be equal in length. Make sure they don't contain duplicates!");
  if (std::set(dataIdentities.begin(), dataIdentities.end()).size() < dataIdentities.size())
    throw ManifestVersioningException("dataPaths contains duplicates!");
  return {std::move(blockIdentifier), std::move(blockVersion), std::move(dataIdentities), std::move(dataVersions)};
}

std::vector<UnitDataInfo> CachedManifestBlock::Units() const {
  std::vector<UnitDataInfo> units;
  for (std::size_t i = 0; i < dataIdentities.size(); ++i)
    units.push_back({blockIdentifier, dataIdentities[i], dataVersions.at(i)});
  return units;
}

bool IsExternal(LoadSource source) {
  if (source == LoadSource::Unknown) throw std::out_of_range("source");
  return source != LoadSource::Local;
}

}  // namespace ladle::zeph::inline manifests
