#pragma once
#include "engine/scene/component.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Shows things in the decoration mode only, or outside of it only. The source has one for each kind of thing.
class DecorationModeVisibilitySwitcher : public Component {
 protected:
  DESCRIBED(DecorationModeVisibilitySwitcher);
  virtual void OnPreStart() {}
  /// At the start too.
  virtual void OnDecorationModeVisibilityChanged(bool visibility) = 0;
  bool IsShown(bool visibility) const { return visibility == parallelVisibilityWithDecorationMode_; }

 private:
  void started() final;

  bool parallelVisibilityWithDecorationMode_ = false;
  IDecorationMode* mode_ = nullptr;
  Subscription listening_;
  WANTS(DecorationModeVisibilitySwitcher, maybe(mode_));
};

}  // namespace ladle::world::inline ui
