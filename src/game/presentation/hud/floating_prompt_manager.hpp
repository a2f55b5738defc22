#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

/// Lets a text rise and fade that asks the player to go online.
class InGameUIFloatingPromptManager final : public Component {
 public:
  /// One that is on its way begins anew.
  void ActivateConnectToInternetText();

 private:
  DESCRIBED(InGameUIFloatingPromptManager);
  void created() override;

  Ref<CanvasGroup> connectToInternetText_;
  float connectToInternetFloatDuration_ = 2, connectToInternetFloatHeight_ = 0;  // where it ends
  Ease connectToInternetFloatEase_ = Ease::InCubic;

  SignalBus* signals_ = nullptr;
  float textOriginalLocalY_ = 0;
  Tween tweener_;
  Subscription listening_;
  WANTS(InGameUIFloatingPromptManager, signals_);
};

}  // namespace ladle::world::inline ui
