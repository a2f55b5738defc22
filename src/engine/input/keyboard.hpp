#pragma once
#include <string_view>

#include <glm/vec2.hpp>

namespace ladle {

enum class Key { Left, Right, Up, Down, Home, End, Backspace, Delete, Enter, Escape, SelectAll, Copy, Cut, Paste };
/// Whether a key that moves the caret selects what it passes.
enum class Shift { Up, Down };

/// What takes the player's typing.
class TypingTarget {
 public:
  virtual void typed(std::string_view text) = 0;
  /// What an input method has so far of a word that is not final yet; empty when that is given up.
  virtual void composed(std::string_view text) = 0;
  virtual void keyPressed(Key key, Shift shift) = 0;
  virtual void focusLost() = 0;
  /// The foot of its caret on the screen.
  virtual glm::vec2 caretPixel() const = 0;

 protected:
  ~TypingTarget() = default;
};

/// Leads typing to the one who has the focus. The window tells what it hears, the driver what it plays.
class Keyboard {
 public:
  /// Whoever has it must give it back before he ends.
  void focus(TypingTarget& target);
  /// Does nothing if it is another's.
  void release(TypingTarget& target);
  TypingTarget* target() const { return target_; }

 private:
  TypingTarget* target_ = nullptr;
};

}  // namespace ladle
