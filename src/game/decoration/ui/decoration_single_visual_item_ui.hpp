#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/decoration/skin_cluster.hpp"

namespace ladle::world::inline ui {

/// A skin among the things that were won: its picture, and the name of its spot where there is room for one.
class DecorationSingleVisualItemUI final : public Component {
 public:
  void SetDecoration(const SkinData& skin, const SkinCluster& cluster);

 private:
  DESCRIBED(DecorationSingleVisualItemUI);
  Ref<ImageView> decorationIcon_;
  Ref<Label> descriptionText_;
};

}  // namespace ladle::world::inline ui
