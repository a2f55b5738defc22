#pragma once

union SDL_Event;

namespace ladle {

class Keyboard;
class TypingTarget;
class Window;

/// Brings the window's typing to the field that has the focus. The system's input method is only on while one has.
class Typing {
 public:
  Typing(Keyboard& keyboard, Window& window);

  /// False if that was nothing for a field.
  bool hear(const SDL_Event& event);
  /// Once a frame: lets the input method show its candidates at the caret.
  void follow();

 private:
  Keyboard& keyboard_;
  Window& window_;
  const TypingTarget* served_ = nullptr;  // only compared
  int x_ = 0, y_ = 0;
  int held_ = 0;  // Shift, Ctrl and the like, at the last key
};

}  // namespace ladle
