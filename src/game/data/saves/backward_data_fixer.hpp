#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/data/saves/persistent_data_loader.hpp"

namespace ladle::inline data {

/// Whether the save was written by another version of the game itself, not just with other content.
enum class AppUpdated : bool { No, Yes };

/// Mends what the content no longer has, or has since, in the text of an old save. Worlds are mended later, when all
/// that belongs to them is there, so their text is answered as it came.
class IBackwardDataFixer {
 public:
  virtual ~IBackwardDataFixer() = default;
  virtual Task<std::string> FixStateData(std::string worldId, std::string worldStateJson, CancelToken token,
                                         AppUpdated appUpdated, WithOverrides applyOverride) = 0;
  /// Throws when it cannot be done.
  virtual Task<std::string> FixUniversalStateData(std::string universalStateJson, CancelToken token,
                                                  AppUpdated appUpdated, WithOverrides applyOverride) = 0;
};

class BackwardDataFixer final : public Lifetime, public IBackwardDataFixer {
 public:
  INJECTED(BackwardDataFixer, (zeph::IZephLogger & logger, IDataLoaderManager& dataLoaderManager));
  Task<std::string> FixStateData(std::string worldId, std::string worldStateJson, CancelToken token,
                                 AppUpdated appUpdated, WithOverrides applyOverride) override;
  Task<std::string> FixUniversalStateData(std::string universalStateJson, CancelToken token, AppUpdated appUpdated,
                                          WithOverrides applyOverride) override;

 private:
  zeph::IZephLogger& logger_;
  IDataLoaderManager& dataLoaderManager_;
};

}  // namespace ladle::inline data
