/*
 * Turns marked-up text into placed glyphs and icons. The Setter first makes pieces that are never
 * split, which know their glyphs, their width at scale 1 and whether a line may end after them.
 * Breaking lines then only adds up widths, so it can be tried at many scales and widths without
 * shaping again. Each try overwrites cuts_ and its two flags, so the last one before shorten() and
 * place() must be the one that counts. Lines and marks are written only in place(), with y running
 * upwards.
 */
#include "engine/paint/text.hpp"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "engine/paint/fonts.hpp"
#include "engine/paint/markup.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

namespace {

constexpr float lineHeight = 1.2f, iconWidth = 1.2f;  // in ems
// The game's letters are fatter than the typeface's. Kanji have no room for that between their strokes.
constexpr float plainWeight = 0.0225f, boldWeight = 0.0525f, plainKanji = 0.006f, boldKanji = 0.018f;
constexpr char32_t iconCharacter = 0xFFFC, narrowSpace = 0x200B;

bool isIn(char32_t character, std::u32string_view set) {
  return set.find(character) != set.npos;
}

bool isSpace(char32_t c) {
  return c == ' ' || c == narrowSpace || c == 0x3000;
}

/// Chinese and Japanese are written without spaces. Korean words stay whole.
bool isIdeograph(char32_t c) {
  // The first range takes in kana and their punctuation too, so isKanji() has to narrow it.
  return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) || c >= 0x20000;
}

/// With the sign that lengthens a vowel, but not the dot between two words.
bool isKatakana(char32_t c) {
  return (c >= 0x30A1 && c <= 0x30FA) || c == 0x30FC;
}

bool isHiragana(char32_t c) {
  return c >= 0x3041 && c <= 0x3096;
}

bool isKanji(char32_t c) {
  return isIdeograph(c) && c >= 0x3400 && c < 0xFF00;
}

/// One weight for all that stands among kanji.
float weightOf(char32_t c, bool isBold) {
  return isIdeograph(c) ? (isBold ? boldKanji : plainKanji) : isBold ? boldWeight : plainWeight;
}

// InPhrase is used only when the line so far offers no Yes.
enum class Break : std::uint8_t { Never, InPhrase, Yes };

/// Japanese particles and endings are written in Hiragana and belong to what stands before them, so a phrase ends with
/// them, or with a mark. The ending within a word of two verbs, such as 受け取る, ends none.
bool endsPhrase(char32_t earlier, char32_t before, char32_t after) {
  if (isIn(before, U"、。，．・：；？！）」』】〉》\u2026")) return true;
  // お and ご at the start of a word belong to what follows. In 本を読む the phrase ends after を, as a
  // kanji comes next.
  if (!isHiragana(before) || isHiragana(after) || isIn(before, U"おご")) return false;
  // In 受け取る the け stands between two kanji and is in this list, so it ends no phrase.
  return !(isKanji(earlier) && isKanji(after) && isIn(before, U"いえきぎけげしせちっびべみめりれ"));
}

Break breakBetween(char32_t earlier, char32_t before, char32_t after) {
  auto when = [](bool may) { return may ? Break::Yes : Break::Never; };
  // Only the last of several spaces allows a break, so they all stay at the end of the earlier
  // line, where widthOf() leaves them out.
  if (isSpace(before)) return when(!isSpace(after));
  // No break before a digit, so "-5" stays whole.
  if (isIn(before, U"-\u2010\u2013\u2014")) return when(!(after >= '0' && after <= '9') && !isSpace(after));
  if (!isIdeograph(before) && !isIdeograph(after)) return Break::Never;
  if (isKatakana(before) && isKatakana(after)) return Break::Never;  // a word from abroad
  // No line ends with an opening bracket or begins with a closing mark, a small kana or the sign
  // that lengthens a vowel.
  if (isIn(before, U"（「『【〈《([{") ||
      isIn(after, U"、。，．・：；？！）」』】〉》ーぁぃぅぇぉっゃゅょァィゥェォッャュョ)]},.:;?!%\u2026"))
    return Break::Never;
  return endsPhrase(earlier, before, after) ? Break::Yes : Break::InPhrase;
}

}  // namespace

/// Sets one text: shapes it once, tries line breaks at several sizes, and puts the marks in place.
class TextLayout::Setter {
 public:
  Setter(TextLayout& layout, Fonts& fonts, glm::vec2 room)
      : layout_(layout), style_(layout.style_), fonts_(fonts), room_(room) {}

  void set(std::string_view text) {
    gather(text);
    chooseScale();
    // fits() must stand first in this condition: the last try of chooseScale() may have been at a
    // scale it refused, and this call fills cuts_ again for the one it took.
    if (fits(layout_.scale_) && style_.wrap == TextStyle::Wrap::Evenly) evenOut();
    if (style_.tooLong == TextStyle::TooLong::Shorten) shorten();
    place();
  }

 private:
  /// What is never split: a character with all that belongs to it. Lengths are those of an unshrunk text.
  struct Piece {
    // The first index into glyphs_ and how many belong to the piece. Indices stay right when the
    // ellipsis is added later.
    int glyph, glyphs;
    int span;
    int character;
    float size, width, weight;
    bool space, newLine;
    Break breakAfter;
  };
  // One line: the pieces from start up to, but without, end. A newline piece is in no cut.
  struct Cut {
    int start, end;
    bool shortened = false;
  };

  void gather(std::string_view text) {
    spans_ = readMarkup(text);
    // All spans are joined so that a break at the edge of a span is judged by the characters on
    // both sides. Spans of 2 and 3 bytes give the ends 2 and 5.
    std::string all;
    std::vector<std::size_t> ends;
    for (TextSpan& span : spans_) {
      if (!span.icon.empty()) utf8::append(all, iconCharacter);
      for (char c : span.text)
        if (c != '\r') all += c == '\t' ? ' ' : c;
      ends.push_back(all.size());
    }
    std::size_t start = 0;
    for (std::size_t i = 0; i < spans_.size(); start = ends[i++]) addSpan(all, start, ends[i], int(i));
  }

  /// Three full stops: some typefaces hang the ellipsis of their own at half height.
  void gatherEllipsis() {
    // Glyphs and span are added behind all others, so the indices in the pieces still hold. The
    // span is the last one, and placeLine() gives it its colour.
    std::size_t first = glyphs_.size();
    fonts_.shape("...", glyphs_);
    ellipsis_ = {
        int(first),  int(glyphs_.size() - first), int(spans_.size()), 0, style_.size, 0, plainWeight, false, false,
        Break::Never};
    for (std::size_t i = first; i < glyphs_.size(); ++i) ellipsis_.width += glyphs_[i].advance * style_.size;
    spans_.emplace_back();
  }

  void addSpan(std::string_view all, std::size_t start, std::size_t end, int index) {
    const TextSpan& span = spans_[std::size_t(index)];
    float size = span.size.value_or(style_.size);
    std::size_t glyph = glyphs_.size();
    if (span.icon.empty()) fonts_.shape(all.substr(start, end - start), glyphs_);
    char32_t character = ' ';
    for (std::size_t at = start; at < end;) {
      std::size_t here = at, after;
      const char32_t earlier = std::exchange(character, utf8::next(all, at));
      // Looks ahead with a copy of the position, so the next round still reads this character. The
      // end of the text counts as a space.
      char32_t next = at < all.size() ? utf8::next(all, after = at) : ' ';
      Piece piece{int(glyph),
                  0,
                  index,
                  characters_++,
                  size,
                  0,
                  weightOf(character, span.bold),
                  isSpace(character),
                  character == '\n',
                  breakBetween(earlier, character, next)};
      if (character == iconCharacter) piece.width = iconWidth * size;
      // A glyph's byte counts from the start of its span, hence the sum. Glyphs that begin at this
      // character are its own.
      for (; glyph < glyphs_.size() && glyphs_[glyph].byte + start == here; ++glyph, ++piece.glyphs) {
        float& advance = glyphs_[glyph].advance;
        // Bold strokes need more room: a letter that is no ideograph advances 0.0525 - 0.0225 =
        // 0.03 em further. The glyph itself is changed, so placePiece() moves the pen by the same
        // amount that was measured here.
        if (span.bold && advance > 0) advance += piece.weight - weightOf(character, false);
        piece.width += advance * size;
      }
      // A character without a glyph of its own, such as the second letter of a ligature, joins the
      // piece before and hands it its break. The first character of a span never joins, as the
      // piece before would be of another span, or missing.
      bool joinsLast = !piece.glyphs && character != iconCharacter && !piece.newLine && here > start;
      if (joinsLast)
        pieces_.back().breakAfter = piece.breakAfter;
      else
        pieces_.push_back(piece);
    }
  }

  void chooseScale() {
    float smallest = style_.smallest / style_.size;
    if (!(smallest > 0 && smallest < 1) || fits(1)) return;
    // Halves the range eight times. With size 36 and smallest 18 it starts from 0.5 to 1 and tries
    // 0.75, or 27 units, first. `good` starts untried, so a text that never fits ends up at the
    // smallest size.
    float good = smallest, bad = 1;
    for (int i = 0; i < 8; ++i) {
      float middle = (good + bad) / 2;
      (fits(middle) ? good : bad) = middle;
    }
    layout_.scale_ = good;
  }

  /// Takes the narrowest room that needs no more lines.
  void evenOut() {
    // cuts_ still holds the lines of the full width here. A narrower one is refused if it needs
    // more lines, splits a word, or breaks a phrase where the full width broke none.
    const std::size_t lines = cuts_.size();
    const bool keepsPhrases = !breaksPhrases_;
    float tooNarrow = 0, enough = roomAt(layout_.scale_);
    for (int i = 0; lines > 1 && i < 8; ++i) {
      const float middle = (tooNarrow + enough) / 2;
      breakLines(middle);
      const bool isWorse = splitsWords_ || (keepsPhrases && breaksPhrases_) || cuts_.size() > lines;
      (isWorse ? tooNarrow : enough) = middle;
    }
    // The last try may have been a refused one, so the lines are made once more.
    breakLines(enough);
  }

  // Pieces keep their unshrunk widths, so the room grows instead: 300 units at scale 0.5 hold 600.
  // The small extra absorbs rounding.
  float roomAt(float scale) const { return style_.wrap == TextStyle::Wrap::Off ? endless : room_.x / scale + 0.01f; }

  bool fits(float scale) {
    breakLines(roomAt(scale));
    constexpr float tolerance = 0.01f;
    float height = 0;
    for (const Cut& cut : cuts_) {
      height += heightOf(cut) * scale;
      if (widthOf(cut) * scale > room_.x + tolerance) return false;
    }
    // A split word counts as not fitting, so the text shrinks before it splits words. A broken
    // phrase does not count.
    return !splitsWords_ && height <= room_.y + tolerance;
  }

  void breakLines(float limit) {
    cuts_.clear();
    splitsWords_ = false;
    breaksPhrases_ = false;
    int count = int(pieces_.size()), start = 0, chance = 0, lesserChance = 0;
    float width = 0;
    auto cut = [&](int end, int next) {
      cuts_.push_back({start, end});
      start = chance = lesserChance = next;
      width = 0;
    };
    for (int i = 0; i < count; ++i) {
      const Piece& piece = pieces_[std::size_t(i)];
      if (piece.newLine) {
        // The line ends before the newline and the next starts after it, so two in a row make an
        // empty line.
        cut(i, i + 1);
      } else if (!piece.space && i > start && width + piece.width > limit) {
        // Nothing on this line ends a phrase or word, so it breaks within a phrase, or else right
        // before this piece. As i > start, each line keeps at least one piece and the loop comes
        // to an end.
        if (chance == start) {
          (lesserChance > start ? breaksPhrases_ : splitsWords_) = true;
          chance = lesserChance > start ? lesserChance : i;
        }
        // With a limit of 100 and widths of 60, 10 for a space, 20 and 20, the fourth piece would
        // reach 110. The line ends after the space, at 2, and i goes back to 1, so the third piece
        // is counted again from 0.
        cut(chance, chance);
        i = start - 1;  // measures the rest of the word again, on its new line
      } else {
        width += piece.width;
        if (piece.breakAfter == Break::Yes) chance = i + 1;
        if (piece.breakAfter == Break::InPhrase) lesserChance = i + 1;
      }
    }
    // A text that ends with a newline gets its empty last line here. A text without pieces gets no
    // line.
    if (count) cut(count, count);
  }

  float widthOf(const Cut& cut) const {
    float width = 0, solid = 0;
    for (int i = cut.start; i < cut.end; ++i) {
      width += pieces_[std::size_t(i)].width;
      // Moves on only at what is no space, so spaces at the end add nothing.
      if (!pieces_[std::size_t(i)].space) solid = width;
    }
    return solid + (cut.shortened ? ellipsis_.width : 0);
  }

  float sizeOf(const Cut& cut) const {
    // An empty line takes the style's size, so it still has a height.
    float size = cut.start < cut.end ? 0 : style_.size;
    for (int i = cut.start; i < cut.end; ++i) size = std::max(size, pieces_[std::size_t(i)].size);
    return size;
  }
  float heightOf(const Cut& cut) const { return sizeOf(cut) * lineHeight * style_.lineSpacing; }

  void shorten() {
    float height = 0, scale = layout_.scale_;
    std::size_t lines = 0;
    for (; lines < cuts_.size(); ++lines) {
      height += heightOf(cuts_[lines]) * scale;
      // The first line stays even if it is too high for the room.
      if (lines && height > room_.y + 0.01f) break;
    }
    bool cutsLines = lines < cuts_.size();
    cuts_.resize(lines);
    for (Cut& cut : cuts_) {
      // When lines were dropped, the last one kept gets the ellipsis although it may fit by
      // itself.
      if (widthOf(cut) * scale <= room_.x + 0.01f && !(cutsLines && &cut == &cuts_.back())) continue;
      if (!ellipsis_.glyphs) gatherEllipsis();
      // Must be set before the loop, so that widthOf() counts the ellipsis too. In a very narrow
      // room only the ellipsis is left.
      cut.shortened = layout_.isShortened_ = true;
      while (cut.end > cut.start && (pieces_[std::size_t(cut.end - 1)].space || widthOf(cut) * scale > room_.x))
        --cut.end;
    }
  }

  void place() {
    TextLayout& l = layout_;
    for (const Cut& cut : cuts_) {
      l.size_.x = std::max(l.size_.x, widthOf(cut) * l.scale_);
      l.size_.y += heightOf(cut) * l.scale_;
    }
    // An endless side becomes as long as the text, which leaves nothing free to align in and keeps
    // infinity out of the positions.
    l.room_ = {room_.x == endless ? l.size_.x : room_.x, room_.y == endless ? l.size_.y : room_.y};
    float free = l.room_.y - l.size_.y;
    // Top, Middle and Bottom count as 0, 1 and 2. In a room 100 high, a text of 60 starts at 100,
    // 80 or 60.
    float top = l.room_.y - free * float(style_.down) / 2;
    for (const Cut& cut : cuts_) {
      float height = heightOf(cut) * l.scale_;
      placeLine(cut, top - height / 2);
      top -= height;
    }
  }

  void placeLine(const Cut& cut, float middle) {
    TextLayout& l = layout_;
    float width = widthOf(cut) * l.scale_;
    float left = (l.room_.x - width) * float(style_.across) / 2;
    // Puts the middle of the capitals, not of the whole glyphs, at the middle of the line.
    float baseline = middle - fonts_.capitalHeight() / 2 * sizeOf(cut) * l.scale_;
    Line line{left, width, baseline, int(l.marks_.size()), 0};
    glm::vec2 pen(left, baseline);
    for (int i = cut.start; i < cut.end; ++i) placePiece(pieces_[std::size_t(i)], pen);
    if (cut.shortened) {
      if (cut.end > cut.start) {
        const Piece& last = pieces_[std::size_t(cut.end - 1)];
        // The ellipsis counts as the first character that was left out, and takes the colour of
        // the last one kept.
        ellipsis_.character = last.character + 1;
        spans_.back().colour = spans_[std::size_t(last.span)].colour;
      }
      placePiece(ellipsis_, pen);
    }
    line.end = int(l.marks_.size());
    l.lines_.push_back(line);
  }

  void placePiece(const Piece& piece, glm::vec2& pen) {
    TextLayout& l = layout_;
    const TextSpan& span = spans_[std::size_t(piece.span)];
    float size = piece.size * l.scale_;
    if (!span.icon.empty()) {
      glm::vec2 middle = pen + glm::vec2(iconWidth, fonts_.capitalHeight()) * size / 2.f;
      l.marks_.push_back(
          {Mark::icon, std::uint32_t(l.icons_.size()), Colour{}.packed(), 0, size, middle, piece.character});
      l.icons_.push_back(span.icon);
      pen.x += iconWidth * size;
      return;
    }
    std::uint32_t colour = span.colour.value_or(style_.colour).packed();
    for (int i = piece.glyph; i < piece.glyph + piece.glyphs; ++i) {
      const Glyph& glyph = glyphs_[std::size_t(i)];
      glm::vec2 place = pen + glyph.offset * size;
      // Colour glyphs are placed by their middle, as icons are.
      if (fonts_.isColour(glyph.face)) place = pen + glm::vec2(glyph.advance, fonts_.capitalHeight()) * size / 2.f;
      if (!piece.space && piece.width > 0)  // joiners show nothing
        l.marks_.push_back({glyph.face, glyph.shape, colour, piece.weight, size, place, piece.character});
      pen.x += glyph.advance * size;
    }
  }

  TextLayout& layout_;
  const TextStyle& style_;
  Fonts& fonts_;
  glm::vec2 room_;
  std::vector<TextSpan> spans_;
  std::vector<Glyph> glyphs_;
  std::vector<Piece> pieces_;
  std::vector<Cut> cuts_;
  Piece ellipsis_{};
  int characters_ = 0;
  bool splitsWords_ = false, breaksPhrases_ = false;
};

// style_ must be set before the Setter runs, which reads it through the layout.
TextLayout::TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room) : style_(style) {
  Setter(*this, fonts, room).set(utf8::cleaned(text));
}

}  // namespace ladle
