/*
 * Turns the text of a pitch into two ends, each in hertz or as a factor of the played note, and
 * blends between them. parse must succeed before at gives a useful value; an empty text stays
 * unset.
 */
#include "app/synth/pitch.hpp"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "kernel/text.hpp"

namespace ladle::synth {
namespace {

std::optional<double> noteHertz(std::string_view name) {
  // The index of a letter is its semitone above C: E is 4, F is 5, A is 9.
  constexpr std::string_view letters = "C D EF G A B";
  auto semitone = name.empty() || name[0] == ' ' ? name.npos : letters.find(name[0]);
  if (semitone == name.npos) return {};
  name.remove_prefix(1);
  int shift = name.starts_with('#') ? 1 : name.starts_with('b') ? -1 : 0;
  if (shift) name.remove_prefix(1);
  if (name.size() != 1 || name[0] < '0' || name[0] > '9') return {};
  // C#5 is (0 + 1 - 9) / 12 + 5 - 4, a third of an octave above 440, about 554 hertz.
  return 440 * std::exp2((int(semitone) + shift - 9) / 12.0 + (name[0] - '0') - 4);
}

}  // namespace

Pitch::End Pitch::parseEnd(std::string_view text) {
  text = trim(text);
  if (auto hertz = noteHertz(text)) return {*hertz, false};
  bool isFactor = text.starts_with('x');
  auto value = fromText<double>(text.substr(isFactor));
  // Zero and less are refused because at divides by one end.
  if (!value || *value <= 0) {
    throw std::runtime_error('"' + std::string(text) + "\" is no pitch: write \"A4\", \"440\" or \"x2\"");
  }
  return {*value, isFactor};
}

Pitch Pitch::parse(std::string_view text) {
  Pitch pitch;
  pitch.text_ = text;
  if (text.empty()) return pitch;
  auto arrow = text.find('>');
  pitch.from_ = pitch.to_ = parseEnd(text.substr(0, arrow));
  if (arrow != text.npos) pitch.to_ = parseEnd(text.substr(arrow + 1));
  return pitch;
}

double Pitch::at(double part, double note) const {
  double from = from_.hertz(note), to = to_.hertz(note);
  // Halfway from 880 to 440 is about 622, not 660. Equal ends return early, which also spares an
  // unset pitch 0 / 0.
  return from == to ? to : from * std::pow(to / from, std::clamp(part, 0.0, 1.0));  // even steps for the ear
}

}  // namespace ladle::synth
