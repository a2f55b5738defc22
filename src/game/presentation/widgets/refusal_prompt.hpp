#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Tells the player for a moment why he could not buy something.
class RefusalPrompt final : public Component {
  DESCRIBED(RefusalPrompt);
  void created() override;
  void Show(std::string key);

  Ref<CanvasGroup> prompt_;
  Ref<Label> text_;
  Tween motion_;
  Subscription failures_;
};

}  // namespace ladle::world::inline ui
