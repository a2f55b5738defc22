/*
 * Lays out short texts and checks the lines and marks that come of it: breaks, tags, shrinking,
 * shortening, placement and the choice of typeface. All tests share a fixture with a style of size
 * 40, which they change as they go, so each check depends on the style as the lines before left
 * it. Most rooms are measured with the same fonts, which keeps the cases free of the typeface's
 * exact widths.
 */
#include "engine/paint/text.hpp"

#include <random>

#include <gmock/gmock.h>

#include "engine/paint/fonts.hpp"
#include "engine/paint/markup.hpp"

namespace ladle {
namespace {

using testing::ElementsAre;
using Wrap = TextStyle::Wrap;

struct Text : testing::Test {
  Fonts fonts;
  TextStyle style{.size = 40};

  float width(std::string_view text) { return TextLayout(fonts, text, style).size().x; }

  /// Which characters begin each line.
  std::vector<int> starts(const TextLayout& layout) {
    // A line knows its first mark, and the mark its character. An empty line has no mark and
    // yields the next one, so in "abc\n\ndef" two lines begin at 5. A text given here must not end
    // in an empty line.
    std::vector<int> result;
    for (auto& line : layout.lines()) result.push_back(layout.marks()[std::size_t(line.start)].character);
    return result;
  }
};

TEST_F(Text, HasJapaneseLettersInEveryLanguage) {
  std::vector<Glyph> glyphs;
  fonts.shape("寿司が楽しい国", glyphs);
  EXPECT_THAT(glyphs, testing::Each(testing::Field(&Glyph::shape, testing::Ne(0u))));
}

TEST_F(Text, BreaksLinesWhereAReaderExpectsIt) {
  struct Case {
    std::string_view text;
    std::string_view widest;  ///< the room is just as wide as this
    std::vector<int> starts;
  };
  // Starts count code points: a joined cook has three, so the third cook begins at 6. In "12-20
  // xxxxxx" the long word begins at 6, five of its letters fit, and the sixth opens a line at 11.
  const Case cases[] = {
      {"one two three", "one two", {0, 8}},
      {"one two   three", "one two", {0, 10}},        // spaces at a line's end take no room
      {"one\u200Btwo\u200Bthree", "onetwo", {0, 8}},  // a zero-width space is a chance
      {"one\u00A0two three", "one two", {0, 8}},      // a fixed space is none
      {"well-done steak", "well-done", {0, 10}},
      {"12-20 xxxxxx", "12-20", {0, 6, 11}},  // no break before the digit; the long word must be split
      {"abc\n\ndef", "abcdef", {0, 5, 5}},
      {"맛있는 버거", "맛있는", {0, 4}},             // Korean words stay whole
      {"これから2時間です", "これから2時", {0, 4}},  // a Japanese phrase ends with its Hiragana
      {"商品を受け取る", "商品を受け取", {0, 3}},    // but not within a word
      {"このお店も開く", "このお店も", {0, 5}},
      {"美味しい、店", "美味しい", {0, 3}},                  // too long, it breaks anywhere but before a comma
      {"軽食・サラダ・メイン", "軽食・サラダ・メ", {0, 7}},  // and within words from abroad
      {"🧑‍🍳🧑‍🍳🧑‍🍳", "🧑‍🍳🧑‍🍳", {0, 6}},  // joined emoji are one character
      {"e\u0301e\u0301e\u0301", "e", {0, 2, 4}},
  };
  style.wrap = Wrap::Words;
  for (const Case& c : cases) {
    TextLayout layout(fonts, c.text, style, {width(c.widest), TextLayout::endless});
    EXPECT_EQ(starts(layout), c.starts) << c.text;
  }
}

TEST_F(Text, ReadsTagsAndShowsWhatIsNone) {
  struct Case {
    std::string_view text, shown;
  };
  // Whatever is no complete, known tag with a valid value stays in the text as written. Closing
  // tags that have nothing to close vanish.
  const Case cases[] = {
      {"<b>a</b><color=#FF0000>b</color><size=20>c</size>", "abc"},
      {"a<br>b", "a\nb"},
      {"a < b <i>c</i> <>", "a < b <i>c</i> <>"},
      {"<color=#12>a<size=-1>", "<color=#12>a<size=-1>"},
      {"</color></b>a<color=#123456", "a<color=#123456"},
  };
  for (const Case& c : cases) {
    std::string shown;
    for (const TextSpan& span : readMarkup(c.text)) shown += span.text;
    EXPECT_EQ(shown, c.shown);
  }
  const std::string name = "<size=400><b>me";
  // All 15 characters must become marks; a tag that was still read would swallow its own.
  TextLayout plain(fonts, withoutMarkup(name), style);
  EXPECT_EQ(plain.marks().size(), name.size());
}

TEST_F(Text, GivesEachMarkTheLookOfItsTags) {
  TextLayout layout(
      fonts, "a<color=#FF0000>b<size=20><b>c</size></b></color>d<color=#00FF00>e<sprite name=\"Coin\"><sprite=0>",
      style);
  std::vector<std::string> looks;
  for (auto& mark : layout.marks()) {
    // Packed colours have alpha in the highest byte and red in the lowest, so #FF0000 becomes
    // 0xFF0000FF. Any fourth colour counts as white, which is how the icons show that they ignore
    // the open green tag.
    std::string look = mark.colour == style.colour.packed() ? "plain"
                       : mark.colour == 0xFF0000FF          ? "red"
                       : mark.colour == 0xFF00FF00          ? "green"
                                                            : "white";
    looks.push_back(look + (mark.size == 20 ? " small" : "") + (mark.weight > layout.marks()[0].weight ? " bold" : ""));
  }
  EXPECT_THAT(looks, ElementsAre("plain", "red", "red small bold", "plain", "green", "white", "white"));
  EXPECT_THAT(layout.icons(), ElementsAre("Coin", "0"));
  EXPECT_EQ(layout.marks()[5].face, TextLayout::Mark::icon);
  EXPECT_FLOAT_EQ(layout.marks()[6].place.x - layout.marks()[5].place.x, 48) << "icons take 1.2 times the size";
}

TEST_F(Text, LeavesTheGapsWithinKanjiOpen) {
  const TextLayout layout(fonts, "a議<b>a議</b>", style);
  auto weight = [&](std::size_t mark) { return layout.marks()[mark].weight; };
  // Marks 0 and 1 are plain, 2 and 3 bold. Even the bold kanji stays lighter than the plain
  // letter.
  EXPECT_LT(weight(1), weight(0) / 2);
  EXPECT_LT(weight(3), weight(0));
}

TEST_F(Text, EvensOutItsLinesWithoutAddingAny) {
  const glm::vec2 room(width("one two three"), 200);
  style.wrap = Wrap::Words;
  // Filled word by word, the first line leaves "four" at 14 alone. Evening out moves the break to
  // "three" at 8 and still needs two lines.
  EXPECT_THAT(starts(TextLayout(fonts, "one two three four", style, room)), ElementsAre(0, 14));
  style.wrap = Wrap::Evenly;
  EXPECT_THAT(starts(TextLayout(fonts, "one two three four", style, room)), ElementsAre(0, 8));
  EXPECT_THAT(starts(TextLayout(fonts, "one two three", style, room)), ElementsAre(0));
}

TEST_F(Text, ShrinksOnlyAsFarAsNeededAndAllowed) {
  float full = width("Sharper knives");
  // A line is 1.2 times as high as its size. Half the width gives 40 / 2 = 20, a height of 24
  // gives 24 / 1.2 = 20, and a room of 5 by 5 would need less than 10, where shrinking stops.
  style.smallest = 10;
  EXPECT_FLOAT_EQ(TextLayout(fonts, "Sharper knives", style, {full, 100}).fontSize(), 40);
  EXPECT_NEAR(TextLayout(fonts, "Sharper knives", style, {full / 2, 100}).fontSize(), 20, 0.2);
  EXPECT_NEAR(TextLayout(fonts, "Sharper knives", style, {full, 24}).fontSize(), 20, 0.2);
  EXPECT_FLOAT_EQ(TextLayout(fonts, "Sharper knives", style, {5, 5}).fontSize(), 10);

  style.wrap = Wrap::Words;  // two lines, and no word is split to keep the text large
  TextLayout wrapped(fonts, "Sharper knives", style, {width("Sharper") * 0.75f, 100});
  EXPECT_EQ(wrapped.lines().size(), 2u);
  EXPECT_NEAR(wrapped.fontSize(), 30, 0.3);
}

TEST_F(Text, ShortensWithAnEllipsis) {
  style.tooLong = TextStyle::TooLong::Shorten;
  // The ellipsis carries the index of the first character it replaces: 7 means that "one two" is
  // left, 12 that nothing was cut.
  auto last = [](const TextLayout& l) { return l.marks().back().character; };
  float ellipsis = width("\u2026");
  EXPECT_EQ(last(TextLayout(fonts, "one two three", style, {width("one two three"), 50})), 12);
  EXPECT_EQ(last(TextLayout(fonts, "one two three", style, {width("one two") + ellipsis, 50})), 7);
  EXPECT_EQ(last(TextLayout(fonts, "one two three", style, {width("one ") + ellipsis, 50})), 3) << "no space before it";
  EXPECT_EQ(last(TextLayout(fonts, "one", style, {1, 1})), 0) << "at least the ellipsis itself";

  style.wrap = Wrap::Words;
  TextLayout two(fonts, "one two three four five six", style, {width("two three"), 100});
  EXPECT_EQ(two.lines().size(), 2u);
  EXPECT_LE(two.size().x, two.room().x);
}

TEST_F(Text, StandsWhereItsStyleSays) {
  const glm::vec2 room(400, 200);
  // The baseline lies half a capital's height below the line's middle at 24, which centres
  // capitals in the line.
  float wide = width("Menu"), high = 48, baseline = 24 - fonts.capitalHeight() * 20;
  for (int across = 0; across < 3; ++across)
    for (int down = 0; down < 3; ++down) {
      // The casts rely on the enumerators' order: 0 is left or top, 2 right or bottom. Heights
      // count upwards from the room's lower edge, so the top baseline is 200 - 48 = 152 above the
      // bottom one.
      style.across = TextStyle::Across(across);
      style.down = TextStyle::Down(down);
      TextLayout layout(fonts, "Menu", style, room);
      EXPECT_NEAR(layout.lines()[0].left, (room.x - wide) * float(across) / 2, 0.01);
      EXPECT_NEAR(layout.lines()[0].baseline, (room.y - high) * (1 - float(down) / 2) + baseline, 0.01);
    }
  EXPECT_EQ(TextLayout(fonts, "", style).size(), glm::vec2(0, 0));
}

TEST_F(Text, TakesAnyBytesInAnyRoom) {
  std::mt19937 random(7);
  const std::string_view bits[] = {"<",    ">",      "size=", "9",      "\n",       " ",   "\xF0\x9F",
                                   "\xFF", "\u0301", "🧑",    "\u200D", "\uFE0F",   "가",  "x",
                                   "-",    "\u200B", "مرحبا", "<b>",    "<sprite=", "\t\r"};
  for (int i = 0; i < 300; ++i) {
    std::string text;
    for (int n = int(random() % 30); n > 0; --n) text += bits[random() % std::size(bits)];
    style.wrap = Wrap(random() % 3);
    style.tooLong = TextStyle::TooLong(random() % 2);
    style.smallest = float(random() % 2) * 10;
    glm::vec2 room(random() % 200, random() % 100);
    TextLayout layout(fonts, text, style, room);
    for (auto& line : layout.lines()) EXPECT_LE(line.end, int(layout.marks().size()));
  }
}

TEST_F(Text, UmlautsAreTheTypefacesOwnLettersWithItsDots) {
  for (auto [umlaut, plain] : {std::pair("ä", "a"), {"Ü", "U"}, {"<b>ö", "<b>o"}}) {
    const TextLayout built(fonts, umlaut, style), letter(fonts, plain, style);
    // Mark 0 is the dots, mark 1 the letter, which keeps the shape and place it has alone.
    ASSERT_EQ(built.marks().size(), 2u) << umlaut;
    EXPECT_EQ(built.size(), letter.size());
    for (auto& mark : built.marks()) EXPECT_EQ(mark.face, letter.marks()[0].face);
    EXPECT_EQ(built.marks()[1].shape, letter.marks()[0].shape);
    EXPECT_EQ(built.marks()[1].place, letter.marks()[0].place);
  }
  auto dotsOn = [&](std::string_view text) { return TextLayout(fonts, text, style).marks()[0].place.y; };
  EXPECT_GT(dotsOn("Ä"), dotsOn("ä") + style.size / 10);
}

TEST_F(Text, AsksTheFallbacksInOrder) {
  auto faceOf = [&](std::string_view text) { return TextLayout(fonts, text, style).marks()[0].face; };
  auto main = faceOf("a"), emoji = faceOf("🍔");
  EXPECT_FALSE(fonts.isColour(main));
  EXPECT_TRUE(fonts.isColour(emoji));
  EXPECT_EQ(faceOf("1"), main);
  EXPECT_EQ(faceOf("1\uFE0F\u20E3"), emoji) << "a keycap, though the main typeface has the digit";

  auto accented = faceOf("ñ");
  // Read before the list changes. The unknown name is passed over, and ñ must then come from
  // another typeface.
  unsigned before = fonts.revision();
  const std::string names[] = {"no such font", "NanumSquareEB"};
  fonts.setFallbacks(names);
  EXPECT_GT(fonts.revision(), before);
  EXPECT_NE(faceOf("ñ"), accented);
  EXPECT_EQ(faceOf("🍔"), emoji) << "emoji stay whatever the list says";
}

}  // namespace
}  // namespace ladle
