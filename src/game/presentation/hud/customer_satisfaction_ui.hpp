#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/presentation/hud/satisfaction_face.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// How content the guests are: a face, and a meter that shows itself for a moment when the face is tapped.
class CustomerSatisfactionUI final : public Component {
 public:
  void OpenEmojiMeter() { Peek().forget(); }
  const SatisfactionFace::Emojis& GetEmojis() const { return face_.GetEmojis(); }

 private:
  DESCRIBED(CustomerSatisfactionUI);
  void started() override;
  void update() override;
  void SetTarget(float value);
  void ShowMeter();
  Task<> Peek();
  Tween Unroll(float from, float to);

  std::vector<std::string> emoji_;
  Ref<ImageView> emojiImage_;
  Ref<Object> emojiMeter_;
  Ref<Box> colorfulBar_;  // reaches up as far as the value says
  Colour color1_, color2_, color3_;
  float meterOpenTime_ = 4, animDuration_ = 0.2f, finalHeight_ = 230;

  CustomerSatisfactionSystem* system_ = nullptr;
  SatisfactionFace face_;
  bool isPeeking_ = false;
  Subscription listening_;
  WANTS(CustomerSatisfactionUI, system_);
};

/// Leads from the open meter to the popup that explains it.
class CustomerSatisfactionViewUI final : public Component {
 public:
  void ButtonClicked();

 private:
  DESCRIBED(CustomerSatisfactionViewUI);
  Ref<CustomerSatisfactionUI> satisfactionUI_;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  WANTS(CustomerSatisfactionViewUI, canvases_, screens_);
};

}  // namespace ladle::world::inline ui
