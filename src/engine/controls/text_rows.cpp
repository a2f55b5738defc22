#include "engine/controls/text_rows.hpp"

#include <algorithm>
#include <cmath>

#include "engine/paint/fonts.hpp"
#include "engine/paint/markup.hpp"
#include "kernel/characters.hpp"
#include "kernel/utf8.hpp"

namespace ladle {
namespace {

/// The bytes at which the rows of a paragraph end, as a label would break it.
std::vector<std::size_t> rowEnds(Fonts& fonts, std::string_view paragraph, TextStyle style, float width) {
  std::vector<std::size_t> bytes;  // of each character that the layout counts
  for (std::size_t at = 0; at < paragraph.size();) {
    const std::size_t here = at;
    utf8::next(paragraph, at);
    if (isJoined(paragraph, here)) bytes.push_back(here);
    bytes.push_back(here);
  }
  style.wrap = TextStyle::Wrap::Words;
  const TextLayout layout(fonts, withoutMarkup(paragraph), style, {width, TextLayout::endless});
  std::vector<std::size_t> ends;
  for (const TextLayout::Line& line : layout.lines())
    if (&line != layout.lines().data() && line.start < line.end)
      ends.push_back(bytes.at(std::size_t(layout.marks()[std::size_t(line.start)].character)));
  ends.push_back(paragraph.size());
  return ends;
}

std::vector<TextRows::Stop> stopsOf(Fonts& fonts, std::string_view row, std::size_t start, float size) {
  std::vector<Glyph> glyphs;
  fonts.shape(row, glyphs);
  std::vector<TextRows::Stop> stops;
  auto glyph = glyphs.begin();
  float x = 0;
  for (std::size_t border : characters::borders(row)) {
    for (; glyph != glyphs.end() && glyph->byte < border; ++glyph) x += glyph->advance * size;
    stops.push_back({start + border, x});
  }
  return stops;
}

}  // namespace

TextRows::TextRows(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room) {
  for (std::size_t start = 0; start <= text.size();) {
    const std::string_view paragraph = text.substr(start, text.find('\n', start) - start);
    std::size_t from = 0;
    for (std::size_t end : rowEnds(fonts, paragraph, style, room.x)) {
      const std::string_view row = paragraph.substr(from, end - from);
      rows_.push_back({TextLayout(fonts, withoutMarkup(row), style, {TextLayout::endless, room.y}),
                       stopsOf(fonts, row, start + from, style.size), end < paragraph.size()});
      from = end;
    }
    start += paragraph.size() + 1;
  }
}

std::size_t TextRows::rowOf(std::size_t byte) const {
  std::size_t row = rows_.size() - 1;
  while (rows_[row].stops.front().byte > byte) --row;
  return row;
}

float TextRows::Row::xOf(std::size_t byte) const {
  auto stop = std::ranges::lower_bound(stops, byte, {}, &Stop::byte);
  return (stop == stops.end() ? stops.back() : *stop).x;
}

std::size_t TextRows::Row::byteAt(float x) const {
  const auto own = std::span(stops).first(stops.size() - (wraps && stops.size() > 1));
  return std::ranges::min(own, {}, [x](const Stop& stop) { return std::abs(stop.x - x); }).byte;
}

}  // namespace ladle
