#pragma once
#include <string_view>
#include <vector>

#include "engine/paint/text.hpp"

namespace ladle {

/// A plain text in rows, which knows where each of its characters stands. Tags in it are shown as they are.
class TextRows {
 public:
  /// A place for the caret.
  struct Stop {
    std::size_t byte;
    float x;
  };
  struct Row {
    TextLayout letters;
    std::vector<Stop> stops;  // from its start to its end
    bool wraps;               // its end is the next one's start

    /// Of its nearest end, for a byte that lies outside.
    float xOf(std::size_t byte) const;
    std::size_t byteAt(float x) const;
  };

  /// `room` is that of one row; with an endless width, only a line break ends one.
  TextRows(Fonts& fonts, std::string_view text, const TextStyle& style, glm::vec2 room);

  /// At least one.
  const std::vector<Row>& rows() const { return rows_; }
  std::size_t rowOf(std::size_t byte) const;

 private:
  std::vector<Row> rows_;
};

}  // namespace ladle
