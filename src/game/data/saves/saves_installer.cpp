#include "game/data/saves/saves_installer.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/backward_data_fixer.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/data/saves/save_trouble.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/data/saves/user_data_access.hpp"

namespace ladle::inline data {

SavesInstaller::SavesInstaller(SaveKeys keys) : keys_(std::move(keys)) {}

void SavesInstaller::Install(Container& container) {
  container.bind<DataFileName>().given(keys_);
  container.bind<LocalDataHandlers>().given(keys_);
  container.bind<SavesUnderWay>();
  container.bind<SaveTrouble>();
  container.bind<UserDataAccess>().asInterfaces().atStart();
  container.bind<BackwardDataFixer>().asInterfaces();
  container.bindFactory<PersistentWorldDataLoader, IPersistentWorldDataLoader>();
  container.bindFactory<PersistentUniverseDataLoader, IPersistentUniverseDataLoader>();
}

}  // namespace ladle::inline data
