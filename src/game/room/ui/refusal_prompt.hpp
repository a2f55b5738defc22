#pragma once
#include <string>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class CanvasGroup;
class Label;
class StringTables;
}  // namespace ladle

namespace ladle::room {

/// Tells the player for a moment why he could not buy something.
class RefusalPrompt final : public Component {
 public:
  INJECT(RefusalPrompt, (const StringTables& texts));

 private:
  DESCRIBED(RefusalPrompt);
  void created() override;
  void Show(const std::string& text);

  Ref<CanvasGroup> prompt_;
  Ref<Label> text_;
  const StringTables* texts_ = nullptr;
  Tween motion_;
  Subscription failures_;
};

}  // namespace ladle::room
