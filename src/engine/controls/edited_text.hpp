#pragma once
#include <algorithm>
#include <string>
#include <string_view>

namespace ladle {

/// A text with a caret and a selection. Places are bytes, and always lie between whole characters.
class EditedText {
 public:
  enum class Lines { One, Many };
  enum class Selection { Drop, Extend };

  EditedText(std::size_t limit, Lines lines) : limit_(limit), lines_(lines) {}

  const std::string& text() const { return text_; }
  std::size_t caret() const { return caret_; }
  std::size_t selectionStart() const { return std::min(caret_, anchor_); }
  std::size_t selectionEnd() const { return std::max(caret_, anchor_); }
  std::string selected() const { return text_.substr(selectionStart(), selectionEnd() - selectionStart()); }

  /// In place of the selection. Takes any bytes: control characters are left out, and so is what passes the limit.
  void insert(std::string_view text);
  /// The same, but a text that has nothing to show leaves the selection as it is.
  void paste(std::string_view text);
  /// The selection, or else one character.
  void eraseBefore();
  void eraseAfter();

  /// To the first border at or after that byte.
  void moveTo(std::size_t place, Selection selection = Selection::Drop);
  void moveLeft(Selection selection);
  void moveRight(Selection selection);
  void selectAll();

 private:
  std::string text_;
  std::size_t caret_ = 0, anchor_ = 0;
  std::size_t limit_;  // characters
  Lines lines_;
};

}  // namespace ladle
