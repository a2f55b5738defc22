#include "foundation/assets/asset_icon.hpp"

#include "engine/paint/sprite_atlas.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/image_view.hpp"
#include "engine/view/mesh_view.hpp"

namespace ladle::zeph::inline asset_provider {

FIELDS(AssetIcon, icon_)

void AssetIcon::Inject(Owned<ITrackableAssetProvider> assets) {
  assets_ = std::move(assets);
}

void AssetIcon::enabled() {
  if (!icon_.empty()) Show().forget();
}

void AssetIcon::disabled() {
  assets_->ReleaseRemaining();
}

void AssetIcon::SetIcon(std::string name) {
  if (name == icon_) return;
  icon_ = std::move(name);
  if (!isActive()) return;
  assets_->ReleaseRemaining();
  enabled();
}

Task<> AssetIcon::Show() {
  Asset<Sprite> sprite = co_await assets_->LoadIcon(icon_, {});
  if (!sprite) co_return;  // there is none, or another is wanted by now
  if (auto* image = object().get<ImageView>()) image->setIcon(sprite->name);
  if (auto* standing = object().get<SpriteView>()) standing->setIcon(sprite->name);
}

}  // namespace ladle::zeph::inline asset_provider
