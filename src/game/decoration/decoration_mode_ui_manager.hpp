#pragma once
#include "game/world_core/interfaces/decoration_mode.hpp"

namespace ladle::world::inline ui {

/// Takes the player into the decoration mode and out of it. Taps and visitors ask for it as `IDecorationMode`.
class DecorationModeUIManager final : public IDecorationMode {
 public:
  bool Visibility() const override { return isVisible_; }
  void SetVisibility(bool isVisible) { isVisible_ = isVisible; }

 private:
  bool isVisible_ = false;
};

}  // namespace ladle::world::inline ui
