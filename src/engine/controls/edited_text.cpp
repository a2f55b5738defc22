/*
 * Edits a UTF-8 string through a caret and an anchor, with the selection between them. Typing and
 * erasing both end in insert(), which replaces the selection; erasing first extends an empty
 * selection by one character. moveTo() puts the caret on a border between characters, so that
 * edits do not split one.
 */
#include "engine/controls/edited_text.hpp"

#include "kernel/characters.hpp"
#include "kernel/utf8.hpp"

namespace ladle {
namespace {

std::string printable(std::string_view text, EditedText::Lines lines) {
  std::string kept;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = utf8::next(text, at);
    const bool isControl = c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0xFFFC || c == utf8::replacement;
    // The place is already past the character here, so on a single line an inner line break turns
    // into a blank and one at the very end is dropped.
    if (c == '\n' && lines == EditedText::Lines::Many)
      kept += '\n';
    else if (c == '\t' || (c == '\n' && at < text.size()))
      kept += ' ';
    else if (!isControl)
      utf8::append(kept, c);
  }
  return kept;
}

}  // namespace

void EditedText::insert(std::string_view text) {
  const std::string before = text_.substr(0, selectionStart()), after = text_.substr(selectionEnd());
  const std::string all = before + printable(text, lines_);
  const std::size_t room = limit_ - std::min(limit_, characters::count(after));
  // The limit counts characters: with 10 allowed and 3 after the selection, 7 are left for the
  // rest. What stood before the selection is not cut, even when there is no room.
  const std::size_t end = std::max(characters::first(all, room).size(), before.size());
  text_ = all.substr(0, end) + after;
  moveTo(end);
}

void EditedText::paste(std::string_view text) {
  if (!printable(text, lines_).empty()) insert(text);
}

void EditedText::eraseBefore() {
  if (caret_ == anchor_) moveLeft(Selection::Extend);
  insert({});
}

void EditedText::eraseAfter() {
  if (caret_ == anchor_) moveRight(Selection::Extend);
  insert({});
}

void EditedText::moveTo(std::size_t place, Selection selection) {
  const auto borders = characters::borders(text_);
  caret_ = *std::ranges::lower_bound(borders, std::min(place, text_.size()));
  if (selection == Selection::Drop) anchor_ = caret_;
}

void EditedText::moveLeft(Selection selection) {
  if (selection == Selection::Drop && caret_ != anchor_) return moveTo(selectionStart());
  const auto borders = characters::borders(text_);
  moveTo(caret_ ? *(std::ranges::lower_bound(borders, caret_) - 1) : 0, selection);
}

void EditedText::moveRight(Selection selection) {
  // One byte on is rounded up by moveTo() to the end of the whole character.
  moveTo(selection == Selection::Drop && caret_ != anchor_ ? selectionEnd() : caret_ + 1, selection);
}

void EditedText::selectAll() {
  anchor_ = 0;
  caret_ = text_.size();
}

}  // namespace ladle
