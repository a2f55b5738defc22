#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "game/decoration/ui/decoration_token_ui_manager.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

/// The buttons that lead into the decoration mode and out of it. Nothing can be touched during the switch.
class DecorationUIView final : public Component {
 public:
  void SwitchDecoration();

 private:
  DESCRIBED(DecorationUIView);
  void started() override;
  void OnSwitching(bool begins);

  Ref<DecorationTokenUIManager> decorationTokenUIManager_;
  Ref<Button> openButton_, exitButton_;  // a world without decoration has no way in
  Ref<Object> blockerUI_;
  std::vector<Ref<Object>> objectsActiveInDecorationMode_;
  SignalBus* signals_ = nullptr;
  const IDecorationMode* mode_ = nullptr;
  Subscriptions listening_;
  WANTS(DecorationUIView, signals_, mode_);
};

}  // namespace ladle::world::inline ui
