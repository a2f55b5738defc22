#pragma once
#include <string>
#include <string_view>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline data {

/// They keep the curious from reading and changing saves. Whoever changes one loses all saves of before. Each is 32
/// bytes in Base64.
struct SaveKeys {
  std::string SaveFileKey = "IWgCIujUZIhWUW9DDAG4aglA4iMJQV16jrsNp3p85WI=";         // of the files' names
  std::string PersistentStateKey = "oSF4b3PwCIAl1583inog0DFXAWyOFtgov2E/621123E=";  // of what is in them
  std::string PlayerIdKey = "p+AikNBYFC1b1De5clsnL6crC1Bk7h3LnGGyCHrXgAU=";  // of the file that says whose they are
};

/// Where one save lies: the file itself, the one that is just being written, and the one before.
struct SavePaths {
  std::string file, dummy;
  std::string backup() const { return file + ".bak"; }
  /// Is there for as long as the save is provisional: see LocalDataHandlers.
  std::string mark() const { return file + ".provisional"; }
};

/// Where the game keeps what belongs to its players. Names of saves tell neither the player nor the world, and are the
/// same in every run.
class DataFileName {
 public:
  static constexpr const char *JSON_DATA_DIRECTORY_NAME = "Saves", *UNIVERSE_KEY = "Universe";

  INJECTED(DataFileName, (const Device& device, SaveKeys keys));

  std::string GenerateJsonDataDirectory() const;
  std::string GenerateJsonDataDirectoryFor_FileName(std::string_view fileNameWithExtension) const;
  std::string GenerateStateFileNameWithExtension(std::string_view userIdentifier, std::string_view key) const;
  /// The key is a world's id, or the universe's.
  std::string GenerateSaveFilePath(std::string_view userIdentifier, std::string_view key) const;
  SavePaths GenerateSavePaths(std::string_view userIdentifier, std::string_view key) const;

 private:
  const Device& device_;
  std::string saveFileKey_;
};

}  // namespace ladle::inline data
