#pragma once
#include <array>
#include <atomic>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "game/data/saves/data_file_name.hpp"
#include "kernel/background.hpp"
#include "kernel/event.hpp"
#include "kernel/stored_file.hpp"

namespace ladle::inline data {

/// The saves on this device, encrypted. There is one of it for all players and worlds, since they share files: whatever
/// reads or writes saves takes turns here, in the order in which it was asked. What was begun is done to its end, also
/// when the world that wanted it has gone, or the game is just ending. What the device refuses is kept here: it counts
/// as saved while the game runs, and is written with whatever is written next.
class LocalDataHandlers {
 public:
  INJECTED(LocalDataHandlers, (const DataFileName& names, SaveKeys keys));

  const DataFileName& Names() const { return names_; }

  struct Document {
    SavePaths paths;
    std::string json;
    /// Another device's. The save that it replaces must not stay as its backup: it would come back if it had got
    /// further.
    bool isFromElsewhere = false;
  };
  struct Written {
    std::vector<bool> each;  // whether it could be written, before anything was replaced
    bool isInPlace = false;  // all of them are the saves now
    std::string failure;
    std::error_code cause;  // of that, where the system has told one
  };
  /// Takes all of them or none: where the game dies in between, the next one finishes it before it reads or writes
  /// anything. Nothing is replaced once `isWithdrawn`.
  Completion<Written> Write(std::vector<Document> documents, std::shared_ptr<const std::atomic<bool>> isWithdrawn);
  /// Whoever is about to write a universe's save asks here for the worlds that others have yet to write with it.
  Event<const SavePaths&, std::vector<Document>&>& Gathering() { return gathering_; }

  struct Copy {
    StoredFile::State state = StoredFile::State::Absent;
    std::string json;     // of a whole one
    std::string failure;  // why it is none
  };
  Completion<Copy> Read(std::string path);
  /// Both as they are at one moment.
  Completion<std::array<Copy, 2>> ReadWithBackup(SavePaths paths);
  Completion<std::vector<Copy>> ReadTogether(std::vector<std::string> files);
  /// Keeps a copy of a file that is no good, for those who can still make something of it. The file stays.
  Completion<> KeepAside(std::string path);
  /// Keeps the file itself in that way.
  Completion<> PutAside(std::string path);
  /// Puts a copy of the backup in the place of the save.
  Completion<> Restore(SavePaths paths);
  Completion<> Remove(SavePaths paths);
  /// No more is known of anybody than what lies on the device.
  void Forget();

  // A save is provisional if it began from nothing while the cloud could not be asked. It yields to any copy there.
  Completion<> SetProvisional(SavePaths paths, bool isProvisional);
  Completion<bool> IsProvisional(SavePaths paths);
  /// Keeps a copy as ".yielded", since another save is about to take its place.
  Completion<> KeepYielded(SavePaths paths);
  /// Takes it out of the game as well.
  Completion<> Yield(SavePaths paths);

 private:
  using Documents = std::map<std::string, Document>;  // by the save's file
  static Copy ReadNow(const std::string& path, const Documents& refused, const std::string& folder,
                      const std::string& key);
  const DataFileName& names_;
  std::string persistentStateKey_;
  Lane lane_;
  const std::shared_ptr<Documents> refused_ = std::make_shared<Documents>();  // only for work in the lane
  Event<const SavePaths&, std::vector<Document>&> gathering_;
};

/// Puts what was written in the place of the save, which becomes the backup. False, and nothing has changed, when
/// nothing was written. One of the two is there at every moment.
bool BackupAndReplaceSave(const SavePaths& paths);

}  // namespace ladle::inline data
