// No single file of the data folder stands between a player and what he owns.
#include <filesystem>
#include <functional>
#include <set>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/random.hpp"
#include "kernel/stored_file.hpp"
#include "support/running_game.hpp"

using namespace ladle;
namespace fs = std::filesystem;

namespace {

void linkTo(const fs::path& end, const fs::path& file) {
  fs::remove(file);
  fs::create_symlink(end, file);
}

const struct {
  std::string name;
  void (*damage)(const fs::path& file);
} damages[] = {
    {"cut ", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
    {"a folder: ", [](const fs::path& file) { fs::remove(file), fs::create_directories(file / "folder"); }},
    {"refused ", [](const fs::path& file) { linkTo("/proc/self/mem", file); }},  // nothing lies at the address 0
    {"emptied ", [](const fs::path& file) { fs::resize_file(file, 0); }},
    {"a link to itself: ", [](const fs::path& file) { linkTo(file, file); }},
};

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

  void Restore() {
    fs::remove_all(data.path());
    fs::copy(sound.path(), data.path(), fs::copy_options::recursive);
  }
  void ExpectProgressAfter(const std::string& what, const std::function<void()>& damage) {
    SCOPED_TRACE(what);
    Restore();
    damage();
    game.driver().open(left);
    EXPECT_NO_THROW({
      EXPECT_EQ(Level(), level);
      EXPECT_EQ(game.Balance("HC"), gems);
    });
    game.driver().close();
    game.driver().takeErrors();  // it may well complain
  }
  void Damage(const fs::path& name, std::size_t how) {
    const fs::path file = data.path() / name;
    const auto& [kind, damage] = damages[how % std::size(damages)];
    ExpectProgressAfter(kind + name.string(), [&] { damage(file); });
  }
  void Swap(const fs::path& one, const fs::path& other) {
    ExpectProgressAfter("swapped " + one.string() + " and " + other.string(), [&] {
      fs::copy(sound.path() / one, data.path() / other, fs::copy_options::overwrite_existing);
      fs::copy(sound.path() / other, data.path() / one, fs::copy_options::overwrite_existing);
    });
  }

  /// Somewhere in a save, and in its backup too.
  void SpoilValue(Random& random) {
    const auto read = [this](const fs::path& file) -> std::optional<JsonNode> {
      try {
        const std::string bytes = readStored(sound.path() / file).content;
        return JsonNode::parse(zeph::Crypto::DecryptText(zeph::AsBytes(bytes), SaveKeys().PersistentStateKey));
      } catch (const std::exception&) {  // it is none
        return std::nullopt;
      }
    };
    std::vector<fs::path> saves;
    for (auto& file : files)
      if (file.extension() == ".json" && *file.begin() == "Saves" && read(file)) saves.push_back(file);
    const fs::path file = saves.at(random.index(saves.size()));
    JsonNode save = *read(file);
    constexpr const char* values[] = {"null",   "-1", "2147483647", "1e300", R"("")",
                                      R"("x")", "[]", "[null]",     "{}",    "true"};
    const char* value = values[random.index(std::size(values))];
    std::string what;
    for (JsonNode* place = &save; place;) {
      JsonNode& item = place->items()[random.index(place->items().size())];
      what += "/" + item.name();
      const bool isDeeper = !item.items().empty() && random.chance(0.7);
      if (!isDeeper && place->kind() == JsonNode::Kind::Object)
        place->set(std::string(item.name()), JsonNode::parse(value));
      else if (!isDeeper)
        item = JsonNode::parse(value);
      place = isDeeper ? &item : nullptr;
    }
    SCOPED_TRACE(what + " is " + value);
    Restore();
    const zeph::Bytes bytes = zeph::Crypto::EncryptText(toJson(save), SaveKeys().PersistentStateKey);
    for (const char* ending : {"", ".bak"}) zeph::FileUtil::Write((data.path() / file).string() + ending, bytes);
    game.driver().open(left);
    for (const char* command : {"run 20", "console send-inspector", "run 20"})
      EXPECT_THAT(game.driver().answer(command), testing::HasSubstr("\"ok\":true"));
    EXPECT_TRUE(game.driver().host().isPlaying());
    game.driver().close();
    game.driver().takeErrors();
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
  std::size_t how = 0;
  for (auto& file : files)
    if (const fs::path kind = *file.begin(); kinds.insert(kind).second || kind == "Saves" || kind == "cloud")
      Damage(file, how++);
  Swap("preferences", "cloud/documents");  // each is a sound database
}

TEST_P(DataFolder, AWrongValueInASaveKeepsNobodyFromPlaying) {
  Random random(GetParam() == "off" ? 1 : 2);
  for (int i = 0; i < 3; ++i) SpoilValue(random);
}

TEST_P(DataFolder, DISABLED_NeitherDoManyWrongValues) {
  Random random(GetParam() == "off" ? 3 : 4);
  for (int i = 0; i < 300; ++i) SpoilValue(random);
}

// A thousand starts. For whoever changes what the folder holds: --gtest_also_run_disabled_tests
TEST_P(DataFolder, DISABLED_EveryFileMayBeEmptiedCutOrSwapped) {
  fs::path before = *files.rbegin();
  for (auto& file : files) {
    for (std::size_t how = 0; how < std::size(damages); ++how) Damage(file, how);
    Swap(file, std::exchange(before, file));
  }
  RecordProperty("files", int(files.size()));
}

}  // namespace
