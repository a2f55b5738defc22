#pragma once
#include <optional>

#include "engine/paint/rect.hpp"
#include "engine/scene/component.hpp"
#include "game/tutorials/framework/pointer_settings.hpp"

namespace ladle::world::pointing {
class Pointer;
}

namespace ladle::world::inline tutorials {

/// Keeps the hand beside a target that may move. The hand grows with the screen's height.
class UIPointerManager final : public Component, public IUIPointerManager {
 public:
  class UIPointerManagerWrapper;
  INJECT(UIPointerManager, (UIPointerManagerWrapper & wrapper));

  void Activate(zeph::UITracker& tracker, UIPointerSettings settings) override;
  void Deactivate() override;
  /// What it points at, in pixels; none while it is hidden.
  const std::optional<Rect>& Target() const { return target_; }

 private:
  DESCRIBED(UIPointerManager);
  void created() override { Deactivate(); }
  void RectChange(Rect rect);

  Ref<pointing::Pointer> pointer_;
  UIPointerSettings latestSettings_;
  std::optional<Rect> target_;
  Subscription tracking_;
};

/// A world's container has this for good, while the canvas with the real one comes and goes.
class UIPointerManager::UIPointerManagerWrapper final : public IUIPointerManager {
 public:
  void Activate(zeph::UITracker& tracker, UIPointerSettings settings) override {
    if (realInstance) realInstance->Activate(tracker, settings);
  }
  void Deactivate() override {
    if (realInstance) realInstance->Deactivate();
  }

  Ref<UIPointerManager> realInstance;
};

}  // namespace ladle::world::inline tutorials
