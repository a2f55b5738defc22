#include "engine/input/keyboard.hpp"

#include <utility>

namespace ladle {

void Keyboard::focus(TypingTarget& target) {
  TypingTarget* last = std::exchange(target_, &target);
  if (last && last != &target) last->focusLost();
}

void Keyboard::release(TypingTarget& target) {
  if (target_ == &target) std::exchange(target_, nullptr)->focusLost();
}

}  // namespace ladle
