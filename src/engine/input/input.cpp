#include "engine/input/input.hpp"

#include <algorithm>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

Input::Input(Loop& loop) : loop_(loop) {
  phase_ = loop.on(Phase::Input, [this] { read(); });
}

void Input::press(int finger, const glm::vec2& position) {
  coming_.push_back({Message::Kind::Press, finger, position});
}
void Input::move(int finger, const glm::vec2& position) {
  coming_.push_back({Message::Kind::Move, finger, position});
}
void Input::release(int finger, const glm::vec2& position) {
  coming_.push_back({Message::Kind::Release, finger, position});
}
void Input::cancelAll() {
  coming_.push_back({Message::Kind::Cancel, 0, {}});
}

void Input::pinch(const glm::vec2& around, float factor) {
  constexpr int steps = 8;
  constexpr float reach = 120;
  if (factor <= 0) return;
  float from = factor > 1 ? reach / factor : reach, to = from * factor;
  auto both = [&](Message::Kind kind, float distance) {
    coming_.push_back({kind, pinching, around + glm::vec2(distance, 0)});
    coming_.push_back({kind, pinching + 1, around - glm::vec2(distance, 0)});
  };
  both(Message::Kind::Press, from);
  for (int i = 1; i <= steps; ++i) {
    coming_.push_back({Message::Kind::Wait, 0, {}});
    both(Message::Kind::Move, from + (to - from) * float(i) / steps);
  }
  both(Message::Kind::Release, to);
}

void Input::read() {
  bool hadTouches = !touches_.empty();
  std::erase_if(touches_, [](const Touch& touch) { return !touch.isDown(); });
  for (Touch& touch : touches_) {
    touch.phase = Touch::Phase::Stationary;
    touch.delta = {0, 0};
  }
  std::vector<int> settled;  // fingers whose phase of this frame is fixed
  while (!coming_.empty() && take(coming_.front(), settled)) coming_.pop_front();
  if (hadTouches || !touches_.empty()) changed_();
}

/// False when the message, and all after it, must wait for the next frame.
bool Input::take(const Message& message, std::vector<int>& settled) {
  if (message.kind == Message::Kind::Wait) {
    coming_.pop_front();
    return false;
  }
  if (message.kind == Message::Kind::Cancel) {
    for (Touch& touch : touches_) touch.phase = Touch::Phase::Cancelled;
    return true;
  }
  auto touch = std::find_if(touches_.begin(), touches_.end(), [&](auto& one) { return one.finger == message.finger; });
  bool isSettled = std::find(settled.begin(), settled.end(), message.finger) != settled.end();
  if (message.kind == Message::Kind::Press) {
    if (isSettled) return false;
    if (touch != touches_.end()) return true;  // pressed twice: the device lost a release
    touches_.push_back({message.finger,
                        Touch::Phase::Began,
                        message.position,
                        {0, 0},
                        message.position,
                        loop_.clock().unscaledTime()});
    settled.push_back(message.finger);
    return true;
  }
  if (touch == touches_.end()) return true;  // the mouse moves without a button
  if (isSettled) return false;
  touch->delta += message.position - touch->position;
  touch->position = message.position;
  if (message.kind == Message::Kind::Release) {
    touch->phase = Touch::Phase::Ended;
    settled.push_back(message.finger);
  } else {
    touch->phase = Touch::Phase::Moved;
  }
  return true;
}

}  // namespace ladle
