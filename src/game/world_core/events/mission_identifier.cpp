/*
 * Builds mission identifiers as one text joined by underscores and reads their parts back from it.
 * Nothing but the text is stored, so the getters split it anew at each call, and two identifiers
 * are equal when their texts are.
 */
#include "game/world_core/events/mission_identifier.hpp"

#include <stdexcept>

#include "game/data/mission_data.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

/// The part of that place, by its name or its number.
template <class Enum>
Enum PartOf(std::string_view text, std::size_t place, Enum last) {
  auto parts = split(text, '_');
  // A missing part gives the value 0.
  if (place >= parts.size()) return {};
  // Tries each number from 0 to last, so the callers must pass the enum's highest value; names
  // beyond it are not found.
  for (int value = 0; value <= int(last); ++value)
    if (enumName(Enum(value)) == parts[place]) return Enum(value);
  // No name fits, so the part is read as a number: "2" gives value 2, and what is no number gives
  // 0.
  return Enum(fromText<int>(parts[place]).value_or(0));
}

}  // namespace

MissionIdentifier::MissionIdentifier(std::string_view type, std::string_view difficulty,
                                     const std::vector<std::string>& extras)
    : text_(std::string(type) + "_" + std::string(difficulty)) {
  // Without extras no underscore is added, which would otherwise end the text.
  if (std::string specific = join(extras, "_"); !specific.empty()) text_ += "_" + specific;
}

MissionIdentifier::MissionIdentifier(MissionType type, MissionDifficulty difficulty,
                                     const std::vector<std::string>& extras)
    : MissionIdentifier(enumName(type), enumName(difficulty), extras) {}

MissionIdentifier MissionIdentifier::FromString(std::string_view text) {
  auto parts = split(text, '_');
  if (parts.size() < 2) throw std::invalid_argument("\"" + std::string(text) + "\" names no mission");
  return {parts[0], parts[1], std::vector<std::string>(parts.begin() + 2, parts.end())};
}

bool MissionIdentifier::IsValid(std::string_view text) {
  return text.find('_') != text.npos && FromString(text).text_ == text;
}

MissionType MissionIdentifier::Type() const {
  return PartOf(text_, 0, MissionType::UseProductMission);
}

MissionDifficulty MissionIdentifier::Difficulty() const {
  return PartOf(text_, 1, MissionDifficulty::Impossible);
}

std::string MissionIdentifier::MissionSpecificId() const {
  auto parts = split(text_, '_');
  // Runs from the third part to the end of text_, keeping later underscores:
  // "CookRecipeMission_Easy_a_b" gives "a_b". This needs split() to return views into text_, not
  // copies.
  return parts.size() > 2 ? std::string(parts[2].data(), text_.data() + text_.size()) : "";
}

}  // namespace ladle::world
