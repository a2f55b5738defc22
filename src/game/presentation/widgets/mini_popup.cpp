#include "game/presentation/widgets/mini_popup.hpp"

#include "engine/motion/animator.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(MiniPopup, closeTimer_)
METHODS(MiniPopup, OnButtonAction, Close)

void MiniPopup::Open(float closeTimer) {
  Turn(true);
  if (closeTimer > 0) CloseAfter(closeTimer).forget();
}

void MiniPopup::Close() {
  Turn(false);
}

void MiniPopup::Turn(bool isOpen) {
  isOpen_ = isOpen;
  std::exchange(closing_, {}).cancel();
  Ref<Animator> animator = object().get<Animator>();
  animator->resetTrigger(isOpen ? "Close" : "Open");
  animator->setTrigger(isOpen ? "Open" : "Close");
}

Task<> MiniPopup::CloseAfter(float time) {
  if (co_await seconds(time, closing_.token()).quietly()) Close();
}

void MiniPopup::disabled() {
  isOpen_ = false;
  closing_.cancel();
}

}  // namespace ladle::world::inline ui
