#pragma once
#include "game/production/signs/iconed_world_ui_base.hpp"

namespace ladle::world {

/// Pulses until it is stopped.
class BoostIconWorldUI final : public IconedWorldUIBase {
  DESCRIBED(BoostIconWorldUI);
  Tween OpeningAnim() override { return ScaleUpTween(); }
  Tween OpenAnim() override { return PositiveYoyoLoopTween(); }
  Tween ClosingAnim() override { return ScaleDownTween(); }
};

/// Stands over what offers a boost. A tap on it is one on the clickable above it.
class BoostWorldUIShower final : public Component {
 public:
  void ShowUI() { boostIconUI_->ShowIcon(); }
  void HideUI() { boostIconUI_->StopUI(); }

 private:
  DESCRIBED(BoostWorldUIShower);
  Ref<BoostIconWorldUI> boostIconUI_;
};

}  // namespace ladle::world
