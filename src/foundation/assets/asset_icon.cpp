/*
 * Shows an icon by name on the image or sprite view of the same object, loading it first if the
 * name ends in a bracket, which marks a sprite of an atlas. SetIcon and enabling both lead to
 * Show, which loads, releases the previous icon and hands the name to Put.
 */
#include "foundation/assets/asset_icon.hpp"

#include "engine/paint/sprite_atlas.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/view/mesh_view.hpp"

namespace ladle::zeph::inline asset_provider {

FIELDS(AssetIcon, icon_)

void AssetIcon::enabled() {
  // Disabling gave everything back, so there is no previous icon to release here.
  if (!icon_.empty()) Show("").forget();
}

void AssetIcon::disabled() {
  assets_->ReleaseRemaining();
}

void AssetIcon::SetIcon(std::string name) {
  if (name == icon_) return;
  std::string previous = std::exchange(icon_, std::move(name));
  if (isActive())
    Show(std::move(previous)).forget();
  else if (icon_.empty())
    Put("");
}

/// The previous icon goes last, so that another of its atlas is there at once.
Task<> AssetIcon::Show(std::string previous) {
  // Copied because SetIcon may change icon_ during the wait; a result that is no longer wanted is
  // dropped below.
  std::string wanted = icon_;
  bool isOfAtlas = wanted.ends_with(']');
  Asset<Sprite> sprite;
  if (isOfAtlas) sprite = co_await assets_->LoadIcon(wanted, {});
  if (previous.ends_with(']')) assets_->ReleaseIcon(previous);
  if (wanted != icon_ || (isOfAtlas && !sprite)) co_return;
  Put(sprite ? sprite->name : wanted);
}

void AssetIcon::Put(const std::string& name) {
  if (auto* image = object().get<ImageView>()) image->setIcon(name);
  if (auto* standing = object().get<SpriteView>()) standing->setIcon(name);
}

}  // namespace ladle::zeph::inline asset_provider
