#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::universe {

/// Two banks of clouds that come from both sides and meet in the middle: `screens/travel/clouds.json`.
class CloudBanks final : public Component {
 public:
  /// At 0 they are out of sight and switched off, at 1 they hide everything.
  void SetCover(float cover);

 private:
  DESCRIBED(CloudBanks);
  Ref<Rectangle> left_, right_;
};

}  // namespace ladle::universe
