#pragma once
#include "game/world_core/interfaces/decoration_mode.hpp"

namespace ladle::world::inline ui {

/// Takes the player into the decoration mode and out of it. Taps and visitors ask for it as `IDecorationMode`.
class DecorationModeUIManager final : public IDecorationMode {
 public:
  bool Visibility() const override { return isVisible_; }
  Subscription RegisterToVisibilityChange(std::function<void(bool)> listener) override {
    return changed_.add(std::move(listener));
  }
  void SetVisibility(bool isVisible) {
    if (std::exchange(isVisible_, isVisible) != isVisible) changed_(isVisible);
  }

 private:
  bool isVisible_ = false;
  Event<bool> changed_;
};

}  // namespace ladle::world::inline ui
