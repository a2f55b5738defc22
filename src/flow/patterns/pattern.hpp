#pragma once
#include <memory>
#include <string_view>

namespace ladle {

/// A regular expression in Perl's dialect, for texts in UTF-8. Copies share what was compiled.
class Pattern {
 public:
  /// Throws std::invalid_argument, with what is wrong and where.
  explicit Pattern(std::string_view expression);

  /// Whether it matches anywhere in the text. Throws std::runtime_error when finding out takes too much work, so that
  /// no expression freezes the game.
  bool isFoundIn(std::string_view text) const;

 private:
  struct Compiled;
  std::shared_ptr<const Compiled> compiled_;
};

}  // namespace ladle
