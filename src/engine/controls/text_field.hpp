#pragma once
#include <memory>
#include <string>

#include "engine/controls/edited_text.hpp"
#include "engine/input/keyboard.hpp"
#include "engine/scene/call.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Device;
class Input;
class TextRows;

/// Where the player types. A tap gives it the keyboard and places the caret; a touch elsewhere takes that away. It
/// paints itself, and scrolls to keep the caret in sight.
class TextField final : public Graphic, public Pressable, private TypingTarget {
 public:
  TextField();
  ~TextField() override;

  /// The player's own words: a label shows them through withoutMarkup().
  const std::string& text() const { return edited_.text(); }
  /// As far as the limit allows, and without telling anybody.
  void setText(std::string_view text);
  Event<const std::string&>& changed() { return changed_; }

  void focus();
  bool hasFocus() const;

  void afterRead();
  std::string shownText() const override;
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(TextField);
  void tapped(const Pointer& pointer) override;
  void typed(std::string_view text) override;
  void composed(std::string_view text) override;
  void keyPressed(Key key, Shift shift) override;
  void focusLost() override;
  glm::vec2 caretPixel() const override;
  void created() override { refresh(); }
  void disabled() override;

  void obey(Key key, EditedText::Selection selection);
  void leaveIfTouchedElsewhere();
  /// After anything that may have changed it.
  void refresh();
  void tellIfOtherThan(const std::string& before);

  /// From bytes of the text to those of what is shown, and back.
  std::size_t toShown(std::size_t byte) const;
  std::size_t fromShown(std::size_t byte) const;
  std::size_t shownCaret() const { return toShown(edited_.caret()) + composition_.size(); }
  const TextRows& rows() const;
  float rowHeight() const;
  /// What the text may fill, and the bottom left corner of a row there.
  Rect window() const;
  glm::vec2 cornerOf(std::size_t row) const;
  glm::vec2 caretPlace() const;
  void scrollToCaret();
  void paintRow(Painter& painter, std::size_t index) const;

  int limit_ = 100;
  bool isMultiline_ = false, isSecret_ = false;
  float size_ = 36;
  Ref<Object> placeholder_;  // shown while it is empty
  Call call_;                // at Enter in a single line

  EditedText edited_{100, EditedText::Lines::One};
  std::string composition_;
  glm::vec2 scrolled_{0, 0};
  double touchedAt_ = 0;  // the caret blinks from then on
  mutable std::unique_ptr<TextRows> rows_;
  mutable float rowsWidth_ = 0;
  mutable unsigned rowsFonts_ = 0;

  Keyboard* keyboard_ = nullptr;
  Input* input_ = nullptr;
  Device* device_ = nullptr;
  Subscription touches_;
  Event<const std::string&> changed_;
  WANTS(TextField, keyboard_, input_, device_);
};

}  // namespace ladle
