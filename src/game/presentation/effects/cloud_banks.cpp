/*
 * Places two banks by their anchors for a cover from 0 to 1.
 */
#include "game/presentation/effects/cloud_banks.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle::universe {

FIELDS(CloudBanks, left_, right_)

static constexpr float bankWidth = 420;  // of the fringe before each solid half

void CloudBanks::SetCover(float cover) {
  object().setActive(cover > 0);
  const float back = (1 - cover) * bankWidth;
  // At a cover of 0.5 the left bank spans -0.25 to 0.25 of the width and the right one 0.75 to
  // 1.25, each set back by another 210.
  left_->setAnchors({cover / 2 - 0.5f, 0}, {cover / 2, 1});
  left_->setAnchoredPosition({-back, 0});
  right_->setAnchors({1 - cover / 2, 0}, {1.5f - cover / 2, 1});
  right_->setAnchoredPosition({back, 0});
}

}  // namespace ladle::universe
