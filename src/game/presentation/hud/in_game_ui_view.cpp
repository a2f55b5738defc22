#include <vector>

#include "engine/motion/object_tweens.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphic.hpp"
#include "foundation/scenes/registrator_state_change_flagger.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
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

FIELDS_OF(InGameUIView, CanvasUI, disables_, disablesFullScreen_, decorationGroup_, fadeTime_)

void InGameUIView::Inject(const IUICanvasManager& canvases, IDecorationMode& decorationMode) {
  canvases_ = &canvases;
  decorating_ = decorationMode.RegisterToVisibilityChange([this](bool isDecorating) {
    isDecorating_ = isDecorating;
    if (isOpen_ || isDecorating) ShowGroups();
  });
}

void InGameUIView::OnUIOpened() {
  // Where one popup gives way to the next, it does not show itself in between. What only a full screen hides is
  // back, since the next is none.
  if (std::exchange(closeCalledFirst_, false) && canvases_->IsMakingRoom())
    return Show(disablesFullScreen_, !isDecorating_);
  if (std::exchange(isOpen_, true)) return;
  ShowGroups();
}

void InGameUIView::ShowGroups() {
  Show({decorationGroup_}, isOpen_ && isDecorating_);
  Show(disables_, isOpen_ && !isDecorating_);
  Show(disablesFullScreen_, isOpen_ && !isDecorating_);
}

void InGameUIView::OnUIClosed(bool closedByFullscreen) {
  closeCalledFirst_ = !std::exchange(isOpen_, false) && !closedByFullscreen;
  if (closedByFullscreen) Show(disablesFullScreen_, false);
  if (isDecorating_) Show({decorationGroup_}, false);
  Show(disables_, false);
}

void InGameUIView::Show(const Groups& groups, bool isShown) {
  for (const Ref<CanvasGroup>& group : groups) {
    if (!group) continue;
    group->setBlocksTouches(isShown);
    scene().part<Tweens>().killAll(*group);
    tweenValue(*group, group->alpha(), isShown ? 1 : 0, fadeTime_, [group](float alpha) { group->setAlpha(alpha); });
    for (auto* flagger : group->object().getAllBelow<zeph::RegistratorStateChangeFlagger>())
      flagger->ChangeRegistratorState(isShown);
  }
}

}  // namespace ladle::world::inline ui
