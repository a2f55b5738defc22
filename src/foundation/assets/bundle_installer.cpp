/*
 * Binds the makers that turn a place in the content into assets of one kind, and the bundle system
 * that is built on them. Prefabs, sounds, fonts and texts have makers in any case, icons where
 * Icons is bound. Downloads, Device and the hosting are optional too, and are looked up when the
 * system is made.
 */
#include "foundation/assets/bundle_installer.hpp"

#include "engine/bundles/bundle_system.hpp"
#include "engine/bundles/downloads.hpp"
#include "engine/paint/font_asset.hpp"
#include "engine/paint/sprite_atlas.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/sound/clip.hpp"
#include "foundation/assets/cloud_storage_bundle_hosting.hpp"
#include "kernel/json.hpp"

namespace ladle {
class Icons;
}

namespace ladle::zeph::inline packs_loader {
namespace {

Owned<AssetMakers> MakeMakers(Container& container) {
  auto& content = container.get<Content>();
  auto& prefabs = container.get<Prefabs>();
  auto makers = makeOwned<AssetMakers>(content);
  // These lambdas outlive the function, and may still capture by reference because content and
  // prefabs are themselves references to the container's objects; a local value would dangle.
  makers->add<Prefab>("prefabs", [&](const AssetPlace& place) {
    return std::vector{std::make_shared<const Prefab>(prefabs, place.file)};
  });
  makers->add<SoundClip>("sounds", [&](const AssetPlace& place) {
    return std::vector{std::make_shared<const SoundClip>(content.file(place.file).string())};
  });
  makers->add<FontAsset>("fonts", [&](const AssetPlace& place) {
    return std::vector{std::make_shared<const FontAsset>(content.file(place.file))};
  });
  makers->add<TextAsset>("texts", [&](const AssetPlace& place) {
    // A missing text yields an empty asset here, whereas a missing list of icons throws.
    return std::vector{std::make_shared<const TextAsset>(content.text(place.file).value_or(""))};
  });
  if (auto* icons = container.find<Icons>()) {
    // icons is a local pointer, so it is copied; a reference to it would dangle.
    auto read = [&content, icons](const AssetPlace& place) {
      const JsonNode* list = content.document(place.file);
      if (!list) throw std::runtime_error("there is no list of icons in " + place.file);
      return std::make_shared<const SpriteAtlas>(*icons, place.address, *list);
    };
    makers->add<SpriteAtlas>("icons", [read](const AssetPlace& place) { return std::vector{read(place)}; });
    makers->add<Sprite>("icons", [read](const AssetPlace& place) { return read(place)->sprites(); });
  }
  return makers;
}

}  // namespace

BundleInstaller::BundleInstaller(std::string cache, std::string carried)
    : cache_(std::move(cache)), carried_(std::move(carried)) {}

void BundleInstaller::Install(Container& container) {
  container.bind<AssetMakers>().from(&MakeMakers);
  // Captures this for the two folders, so the installer has to exist until the system has been
  // made.
  container.bind<BundleSystem>().from([this](Container& from) {
    auto system = makeOwned<BundleSystem>(
        BundleSystem::Ground{from.get<Content>(), from.get<Prefabs>(), from.get<Stage>(), from.get<AssetMakers>(),
                             from.find<Downloads>(), from.find<Device>(), cache_, carried_});
    if (auto* hosting = from.find<CloudStorageBundleHosting>())
      system->setHosting([hosting](auto... file) { return hosting->ConvertUrl(std::move(file)...); });
    return system;
  });
}

}  // namespace ladle::zeph::inline packs_loader
