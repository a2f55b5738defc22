#pragma once
#include <string>
#include <string_view>

namespace ladle::world::inline missions {

/// What a mission is called everywhere: "CookRecipeMission_Easy_burger", its kind, its difficulty and what it is about.
class MissionIdentifier {
 public:
  MissionIdentifier() = default;
  /// Throws std::invalid_argument when the text has less than two parts.
  static MissionIdentifier FromString(std::string_view text);
  const std::string& ToString() const { return text_; }

  const std::string& text() const { return text_; }
  static MissionIdentifier parse(std::string_view text) { return FromString(text); }
  bool operator==(const MissionIdentifier&) const = default;

 private:
  std::string text_;
};

}  // namespace ladle::world::inline missions
