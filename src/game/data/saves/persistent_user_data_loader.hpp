#pragma once
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/saves/backward_data_fixer.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "kernel/json.hpp"

namespace ladle::inline data {

/// Which of two copies of a save is kept: the one that got further, of two equal ones the younger, and in doubt the
/// local one.
enum class SaveCopy { Remote, Local };
SaveCopy SelectPersistentState(const IPersistentData& remote, const IPersistentData& local, zeph::IZephLogger& logger);

/// How far a save has got, by its own word. Nobody plays to a billion, nor to less than nothing: such a number is a
/// lie, and would win against every other save for ever. It counts as none.
int CredibleProgress(int progressionCounter);

/// The world of an event is never unlocked, but has a save like any other.
std::vector<std::string> WorldsWithSaves(const PersistentUniverseStateData& universe);

/// There is a save, but the device doesn't give it now. Nothing may take its place, the cloud's older copy neither.
struct SaveOutOfReach : std::runtime_error {
  using runtime_error::runtime_error;
  static constexpr int errorCode = 154;
};

/// Only how far the save got. Throws JsonError for a text that is none.
void ReadProgress(std::string_view save, IPersistentData& progress);

/// Reads what is there. The universe's settles which saves are played, those of the device or of the cloud, and has all
/// of them on the device then; the next save brings them to the cloud.
template <class T>
class PersistentUserDataLoader final : public Lifetime, public IPersistentDataLoader<T> {
 public:
  INJECTED(PersistentUserDataLoader,
           (UserDataIdentifier save, IDataLoaderManager& content, LocalDataHandlers& localDataHandlers,
            IUserDataAccess& userDataAccess, IBackwardDataFixer& backwardDataFixer, Preferences& preferences,
            zeph::IZephLogger& logger));

  bool PortRequired() const override { return portRequired_; }
  Task<std::shared_ptr<T>> LoadPersistentDataAsync(CancelToken token, WithOverrides applyOverride) override;
  Task<std::shared_ptr<T>> LoadRemoteData(CancelToken token, WithOverrides applyOverride,
                                          std::string latestVersion) override;
  Task<std::shared_ptr<T>> LoadLocalData(CancelToken token, WithOverrides applyOverride,
                                         std::string latestVersion) override;

 private:
  /// A save as it was written; without a state where there is none.
  struct Copy {
    JsonNode json;
    std::shared_ptr<T> state;
    SaveCopy from = SaveCopy::Local;
    bool isDoubtful = false;  // it can be read, but nobody can have played to it here
    bool isWhole = false;     // nothing in it is wrong
  };
  /// The state in which players begin now; absent where it cannot be had.
  Task<std::shared_ptr<T>> LoadInitialObject(CancelToken token);
  /// Throws JsonError for a text that is no save of this kind. Fields that do not fit are left as new saves have them,
  /// and told.
  Task<Copy> Examine(std::string text, SaveCopy from, JsonProblems& problems);
  SaveCopy Choose(const Copy& remote, const Copy& local) const;
  /// From here on the device has all worlds that belong to the universe that was chosen, and it knows which these are.
  Task<> BringItsWorlds(Copy& universe, bool isDeviceProvisional);
  Task<bool> HasBegunUnderAnotherId();
  /// What he has bought in restaurants that he can never enter again, before he came to this one on this device.
  void TakePurchasesOfFormerPlayers(T& state) const;
  Task<std::shared_ptr<T>> BeginAnew(CancelToken token);
  Task<> Mend(T& state, AppUpdated appUpdated, CancelToken token);
  Task<Copy> ReadRemote();
  Task<Copy> ReadLocal();
  Task<Copy> ExamineFile(LocalDataHandlers::Copy found, std::string& damage);
  /// Whether a save's backup is to be taken in its place.
  bool IsBetter(const Copy& backup, const Copy& save) const;
  void MustNotBeRefused(const Copy& local) const;
  Task<std::shared_ptr<T>> BringToVersion(Copy copy, std::string version, CancelToken token);
  void Log(const std::string& message) const;

  const std::string userId_, fieldKey_;
  const SavedWithUniverse isSavedWithUniverse_;
  const SavePaths paths_;
  IDataLoaderManager& content_;
  LocalDataHandlers& localDataHandlers_;
  IUserDataAccess& userDataAccess_;
  IBackwardDataFixer& backwardDataFixer_;
  Preferences& preferences_;
  zeph::IZephLogger& logger_;

  bool portRequired_ = false;
  bool isRefused_ = false;  // the save or its backup is there, but the device didn't give it
};

using PersistentWorldDataLoader = PersistentUserDataLoader<PersistentStateData>;
using PersistentUniverseDataLoader = PersistentUserDataLoader<PersistentUniverseStateData>;

}  // namespace ladle::inline data
