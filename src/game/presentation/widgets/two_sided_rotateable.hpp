#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// A card that turns over round its level axis. Only the face that looks at the player is seen and touched.
class TwoSidedRotateable final : public Component {
 public:
  /// The angle of the face that is seen, which is that of the card plus or minus 180 degrees for the back.
  float GetRotation() const { return rotation_; }
  void SetRotation(float degrees);

 private:
  DESCRIBED(TwoSidedRotateable);
  Ref<CanvasGroup> front_, back_;
  float rotation_ = 0;
};

}  // namespace ladle::world::inline ui
