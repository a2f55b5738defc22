#pragma once
#include <string>
#include <string_view>

namespace ladle::synth {

/// How high something sounds, as text: a note ("A4", "C#5", "Bb3"), hertz ("440"), or times the note that is being
/// played ("x2"). A slide leads from one to another: "A5 > x1".
class Pitch {
 public:
  Pitch() = default;
  /// Throws std::runtime_error when it is no pitch.
  static Pitch parse(std::string_view text);
  const std::string& text() const { return text_; }
  bool isSet() const { return !text_.empty(); }

  /// The hertz at a part of the way, from 0 to 1, while a note of so many hertz is played.
  double at(double part, double note) const;

 private:
  struct End {
    double value = 0;
    bool isFactor = false;
    double hertz(double note) const { return isFactor ? value * note : value; }
  };
  static End parseEnd(std::string_view text);

  std::string text_;
  End from_, to_;
};

}  // namespace ladle::synth
