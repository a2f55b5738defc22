#pragma once
#include <filesystem>
#include <string>

namespace ladle {

/// What became of reading a file that the game keeps for its player. Whoever reads one asks here, since what may happen
/// next depends on which of the four it is.
struct StoredFile {
  enum class State {
    Absent,   // there is nothing: one may begin anew
    Refused,  // it is there and may be whole, but the system doesn't give it now: nothing new may take its place
    Damaged,  // it is no file at all, or not what was written there: what is better takes its place, see putAside()
    Whole,
  };
  State state = State::Absent;
  std::string content{};  // of a whole one
  std::string why{};      // it is refused or damaged

  bool isWhole() const { return state == State::Whole; }
  /// Turns the content into what it stands for. What is thrown meanwhile is the damage.
  template <class Decode>
  StoredFile& decode(Decode how) {
    if (!isWhole()) return *this;
    try {
      content = how(std::move(content));
    } catch (const std::exception& damage) {
      *this = {State::Damaged, {}, damage.what()};
    }
    return *this;
  }
};

StoredFile readStored(const std::filesystem::path& file);

/// Whatever lies there gets ".damaged" behind its name, in place of what was put aside before. It takes no room. False
/// where the system refuses it, and then all is as it was.
bool putAside(const std::filesystem::path& file);

/// Puts aside a folder, or a link that leads nowhere, that lies where a file is to be written. Whether there was one.
bool makeWayFor(const std::filesystem::path& file);
/// Makes the folder in which it is to lie, in place of whatever else has that name. Throws std::system_error.
void makeFolderOf(const std::filesystem::path& file);

}  // namespace ladle
