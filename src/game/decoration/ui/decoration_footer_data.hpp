#pragma once
#include <string>

#include "engine/scene/object.hpp"
#include "game/decoration/skins/skin_manager.hpp"

namespace ladle::world::inline ui {

/// The spot whose skins the footer shows, and how the camera looks at it.
struct DecorationFooterData {
  Ref<decorations::SkinManager> SkinManager{};
  Ref<Object> ZoomPoint{};
  float ZoomSizeCoeff = 1;  // while the player chooses
  float ZoomSize = 10;
  float OpeningCameraAnimTime = 1, ClosingCameraAnimTime = 1;
  float FooterCloseTime = 0.3f;  // from his choice to the change
  float AnimWaitDelay = 0.5f;    // from the change until the markers return
  std::string OpenType = "Default";

  const SkinCluster& ClusterData() const { return SkinManager->Cluster(); }
};

}  // namespace ladle::world::inline ui
