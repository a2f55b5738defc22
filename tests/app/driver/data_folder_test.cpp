// No single file of the data folder stands between a player and what he owns.
#include <filesystem>
#include <functional>
#include <set>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "support/running_game.hpp"

using namespace ladle;
namespace fs = std::filesystem;

namespace {

/// Who has never had a network has no account and nothing in the cloud, and only his device knows his id.
struct DataFolder : testing::TestWithParam<std::string> {
  DataFolder() {
    game.Do("console add-gem 499");
    game.Do("console add-currency XP 500");
    game.Do("run 7");
    game.Restart();  // now the backups have all that too
    level = Level();
    gems = game.Balance("HC");
    left = game.driver().close();
    fs::copy(data.path(), sound.path(), fs::copy_options::recursive);
    for (auto& file : fs::recursive_directory_iterator(sound.path()))
      if (file.is_regular_file()) files.insert(file.path().lexically_relative(sound.path()));
  }
  int Level() { return game.driver().world().Data().StateData->level; }

  void ExpectProgressAfter(const std::string& what, const std::function<void()>& damage) {
    SCOPED_TRACE(what);
    fs::remove_all(data.path());
    fs::copy(sound.path(), data.path(), fs::copy_options::recursive);
    damage();
    game.driver().open(left);
    EXPECT_NO_THROW({
      EXPECT_EQ(Level(), level);
      EXPECT_EQ(game.Balance("HC"), gems);
    });
    game.driver().close();
    game.driver().takeErrors();  // it may well complain
  }
  void Cut(const fs::path& file, double kept) {
    ExpectProgressAfter((kept ? "cut " : "emptied ") + file.string(),
                        [&] { fs::resize_file(data.path() / file, fs::file_size(data.path() / file) * kept); });
  }
  void Swap(const fs::path& one, const fs::path& other) {
    ExpectProgressAfter("swapped " + one.string() + " and " + other.string(), [&] {
      fs::copy(sound.path() / one, data.path() / other, fs::copy_options::overwrite_existing);
      fs::copy(sound.path() / other, data.path() / one, fs::copy_options::overwrite_existing);
    });
  }

  TemporaryFolder data, sound;
  RunningGame game{{.data = data.path(),
                    .cloud = packedFolder() / "cloud",
                    .tutorials = Tutorials::Off,
                    .atStart = {"network " + GetParam()}}};
  std::set<fs::path> files;
  int level = 0;
  zeph::BigNum gems;
  Utc left;
};
INSTANTIATE_TEST_SUITE_P(Network, DataFolder, testing::Values("wifi", "off"), [](auto& info) { return info.param; });

TEST_P(DataFolder, AFileOfAnyKindMayBeDamaged) {
  ASSERT_GT(level, 1);
  std::set<fs::path> kinds;
  for (auto& file : files)
    if (const fs::path kind = *file.begin(); kinds.insert(kind).second || kind == "Saves") Cut(file, 0.5);
  Swap("preferences", "cloud/documents");  // each is a sound database
}

// A thousand starts. For whoever changes what the folder holds: --gtest_also_run_disabled_tests
TEST_P(DataFolder, DISABLED_EveryFileMayBeEmptiedCutOrSwapped) {
  fs::path before = *files.rbegin();
  for (auto& file : files) {
    Cut(file, 0);
    Cut(file, 0.5);
    Swap(file, std::exchange(before, file));
  }
  RecordProperty("files", int(files.size()));
}

}  // namespace
