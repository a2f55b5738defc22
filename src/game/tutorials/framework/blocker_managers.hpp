#pragma once
#include <vector>

#include "engine/scene/component.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline tutorials {

class Shade;

/// Four panels round a hole, each with a Shade, on a canvas of their own. It begins hidden.
class BlockerPanels : public Component {
 protected:
  DESCRIBED(BlockerPanels);
  /// Answers the hole in the canvas's units.
  Rect Surround(Rect pixels);
  std::vector<Shade*> Shades() const;

  Subscription tracking_;

 private:
  void created() override;

  Ref<Rectangle> topBlocker_, bottomBlocker_, leftBlocker_, rightBlocker_;
};

class UIBlockerManager final : public BlockerPanels, public IUIBlockerManager {
 public:
  class UIBlockerWrapper;
  static constexpr int FrameDelayCount = 3;
  INJECT(UIBlockerManager, (UIBlockerWrapper & wrapper));

  void Activate(zeph::UITracker& tracker) override;
  void Deactivate() override;
  void SetForRect(Rect rect) override { Surround(rect); }
  const Canvas* GetGraphicRaycaster() const override { return raycaster_.get(); }
  /// Shows the panels in their colour, or not at all.
  void DebugChanged();

 private:
  DESCRIBED(UIBlockerManager);
  void started() override { DebugChanged(); }
  Task<> HideSoon(CancelToken token);

  Ref<Canvas> raycaster_;
  bool debugMode_ = false;
  Colour color_{1, 0, 0, 0.3f};
  CancelSource hiding_;
};

class UIVisualBlockerManager final : public BlockerPanels, public IUIVisualBlockerManager {
 public:
  class UIVisualBlockerWrapper;
  INJECT(UIVisualBlockerManager, (UIVisualBlockerWrapper & wrapper));

  void SetTarget(zeph::UITracker& tracker) override;
  void Deactivate() override;
  void SetForRect(Rect rect) override;
  void SetColor(Colour color) override;
  void HardSetColor(Colour color);
  /// Each channel by so much at the most.
  static Colour MoveColorTowards(Colour current, Colour target, float movement);

 private:
  DESCRIBED(UIVisualBlockerManager);
  Task<> FadeTo(Colour target, CancelToken token);

  Ref<Rectangle> center_;
  float lerpSpeed_ = 2;  // of each channel, in a second
  CancelSource fading_;
};

// A world's container has these for good, while the canvas with the real ones comes and goes.

class UIBlockerManager::UIBlockerWrapper final : public IUIBlockerManager {
 public:
  void Activate(zeph::UITracker& tracker) override {
    if (realInstance) realInstance->Activate(tracker);
  }
  void Deactivate() override {
    if (realInstance) realInstance->Deactivate();
  }
  void SetForRect(Rect rect) override {
    if (realInstance) realInstance->SetForRect(rect);
  }
  const Canvas* GetGraphicRaycaster() const override {
    return realInstance ? realInstance->GetGraphicRaycaster() : nullptr;
  }

  Ref<UIBlockerManager> realInstance;
};

class UIVisualBlockerManager::UIVisualBlockerWrapper final : public IUIVisualBlockerManager {
 public:
  void SetTarget(zeph::UITracker& tracker) override {
    if (realInstance) realInstance->SetTarget(tracker);
  }
  void Deactivate() override {
    if (realInstance) realInstance->Deactivate();
  }
  void SetForRect(Rect rect) override {
    if (realInstance) realInstance->SetForRect(rect);
  }
  void SetColor(Colour color) override {
    if (realInstance) realInstance->SetColor(color);
  }

  Ref<UIVisualBlockerManager> realInstance;
};

}  // namespace ladle::world::inline tutorials
