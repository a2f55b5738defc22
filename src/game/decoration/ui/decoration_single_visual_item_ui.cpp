/*
 * Shows a won skin through whichever of its two parts the layout has: the picture, and the name of
 * the spot as a "World/" text key.
 */
#include "game/decoration/ui/decoration_single_visual_item_ui.hpp"

#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationSingleVisualItemUI, decorationIcon_, descriptionText_)

void DecorationSingleVisualItemUI::SetDecoration(const SkinData& skin, const SkinCluster& cluster) {
  if (decorationIcon_) decorationIcon_->setPicture(skin.skinIcon);
  if (descriptionText_) descriptionText_->setKey("World/" + cluster.clusterName);
}

}  // namespace ladle::world::inline ui
