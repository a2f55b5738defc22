#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace ladle::inline data {
enum class MissionDifficulty;
enum class MissionType;
}  // namespace ladle::inline data

namespace ladle::world::inline missions {

/// What a mission is called everywhere: "CookRecipeMission_Easy_burger", its kind, its difficulty and what it is about.
/// Only the text counts: a part that names no kind or difficulty reads as the first one, and stays as it is written.
class MissionIdentifier {
 public:
  MissionIdentifier() = default;
  MissionIdentifier(std::string_view type, std::string_view difficulty, const std::vector<std::string>& extras = {});
  MissionIdentifier(MissionType type, MissionDifficulty difficulty, const std::vector<std::string>& extras = {});
  /// Throws std::invalid_argument when the text has less than two parts.
  static MissionIdentifier FromString(std::string_view text);
  /// Whether FromString() takes the text, and keeps it as it is.
  static bool IsValid(std::string_view text);
  const std::string& ToString() const { return text_; }

  MissionType Type() const;
  MissionDifficulty Difficulty() const;
  /// All that follows the difficulty.
  std::string MissionSpecificId() const;

  const std::string& text() const { return text_; }
  static MissionIdentifier parse(std::string_view text) { return FromString(text); }
  bool operator==(const MissionIdentifier&) const = default;

 private:
  std::string text_;
};

}  // namespace ladle::world::inline missions
