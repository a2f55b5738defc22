#include "game/content/schemas/schemas.hpp"

#include "engine/device/device.hpp"

namespace ladle::versions {

static zeph::CachedManifestBlock convert(const JsonNode& manifest, std::string_view block) {
  auto versionAt = [&](const char* key) {
    if (!DataLayout::isPlain(manifest[key].text()))
      throw zeph::ManifestVersioningException("The manifest has no usable " + std::string(key));
    return std::string(manifest[key].text());
  };
  std::vector<std::string> identities, versions;
  for (auto [identity, versionKey] : DataLayout::unitsOf(block)) {
    identities.push_back(identity);
    versions.push_back(versionAt(versionKey));
  }
  return zeph::CachedManifestBlock::CreateInstance(DataLayout::plain(block), versionAt("manifestVersion"),
                                                   std::move(identities), std::move(versions));
}

zeph::CachedManifestBlock WorldManifestConverter::Convert(const std::string& externalData) const {
  const JsonNode manifest = JsonNode::parse(externalData);
  return convert(manifest, manifest["worldIdentifier"].text());
}

zeph::CachedManifestBlock UniverseManifestConverter::Convert(const std::string& externalData) const {
  return convert(JsonNode::parse(externalData), DataLayout::universe);
}

Schemas::Schemas(std::string cacheKey, Content& content, CloudStorage& cloud, const Device& device,
                 zeph::IZephLogger& logger)
    : cloud_(cloud),
      device_(device),
      logger_(logger),
      build_(makeOwned<BuildLoader>(content)),
      manifests_(makeOwned<LocalManifestAccess>(device.dataFolder(), cacheKey, build_)),
      units_(makeOwned<LocalUnitDataAccess>(device.dataFolder(), cacheKey, build_)) {}

zeph::ManifestSchema Schemas::WorldSchema(const std::string& storageBucketUri) const {
  std::shared_ptr<RemoteLoader> remote = makeOwned<RemoteLoader>(storageBucketUri, cloud_, device_, logger_);
  return {.LocalManifestLoader = manifests_,
          .LocalBuildManifestLoader = build_,
          .ManifestWriter = manifests_,
          .RemoteManifestLoader = remote,
          .ManifestConverter = std::make_shared<WorldManifestConverter>(),
          .LocalUnitDataLoader = units_,
          .LocalBuildUnitDataLoader = build_,
          .RemoteUnitDataLoader = remote,
          .UnitDataWriter = units_};
}

zeph::ManifestSchema Schemas::UniverseSchema(const std::string& storageBucketUri) const {
  zeph::ManifestSchema schema = WorldSchema(storageBucketUri);
  schema.ManifestConverter = std::make_shared<UniverseManifestConverter>();
  return schema;
}

}  // namespace ladle::versions
