#include <algorithm>
#include <string>

#include "engine/motion/object_tweens.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/console.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"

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

FIELDS(RefusalPrompt, prompt_, text_)

void RefusalPrompt::created() {
  failures_ = console::listenToFailures([this](std::exception_ptr failure) {
    if (!Loop::isHere()) return;
    try {
      std::rethrow_exception(failure);
    } catch (const Refusal& refusal) {
      Show("Refusals/" + std::string(enumName(refusal.Why())));
    } catch (...) {
      return;  // not the player's business
    }
  });
}

void RefusalPrompt::Show(std::string key) {
  text_->setKey(std::move(key));
  prompt_->object().setActive(true);
  punchScale(text_->object(), {0.1f, 0.1f, 0}, 0.3);
  motion_.kill();
  motion_ = tweenValue(*this, 3, 0, 1.8, [this](float way) { prompt_->setAlpha(std::min(way, 1.f)); });
  motion_.ease(Ease::Linear).realTime().onComplete([this] { prompt_->object().setActive(false); });
}

}  // namespace ladle::world::inline ui
