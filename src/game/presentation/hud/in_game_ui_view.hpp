#pragma once
#include <vector>

#include "engine/motion/tween.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"

namespace ladle::world::inline ui {

/// The head-up display. It is never switched off: while another screen has the player's attention, groups of it fade
/// out and let touches pass.
class InGameUIView final : public UICanvasBase<> {
 public:
  INJECT(InGameUIView, (const IUICanvasManager& canvases, IDecorationMode& decorationMode));

 private:
  using Groups = std::vector<Ref<CanvasGroup>>;
  DESCRIBED(InGameUIView);
  void OnUIOpened() override;
  void OnUIClosed(bool closedByFullscreen) override;
  void ShowGroups();
  void Show(const Groups& groups, bool isShown);

  Groups disables_;                   // gone whenever it is closed
  Groups disablesFullScreen_;         // only for a full screen
  Ref<CanvasGroup> decorationGroup_;  // in the decoration mode, in place of all those
  float fadeTime_ = 0.25f;

  const IUICanvasManager* canvases_ = nullptr;
  bool isOpen_ = false, isDecorating_ = false, closeCalledFirst_ = false;
  Subscription decorating_;
};

}  // namespace ladle::world::inline ui
