#include "shopper.hpp"

#include <fstream>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace ladle::world {
namespace {

namespace fs = std::filesystem;

/// The files that matter to a purchase, as a kill would leave them now.
using Files = std::map<fs::path, std::string>;
const fs::path receipts = "cloud/store.json";

Files FilesOf(const fs::path& data) {
  Files files;
  for (auto& entry : fs::recursive_directory_iterator(data)) {
    fs::path name = entry.path().lexically_relative(data);
    if (!entry.is_regular_file() || (name != receipts && *name.begin() != "Saves")) continue;
    std::ifstream stream(entry.path(), std::ios::binary);
    files[name].assign(std::istreambuf_iterator<char>(stream), {});
  }
  return files;
}

}  // namespace

void AfterEachKill(const std::function<void(Shopper&)>& prepare, const std::vector<std::string>& taps,
                   const std::function<void(Shopper&, bool isPaid)>& check) {
  TemporaryFolder data, before;
  std::vector<Files> kills;
  Files unfinished;
  {
    Shopper game({.data = data.path(), .tutorials = Tutorials::Off});
    prepare(game);
    fs::copy(data.path(), before.path(), fs::copy_options::recursive);
    for (const std::string& key : taps) {
      unfinished = FilesOf(data.path());  // in the end, as they are before the claim
      game.Do("tap " + key);
      for (int frame = 0; frame < 120; ++frame) {
        if (Files files = FilesOf(data.path()); kills.empty() || files != kills.back()) kills.push_back(files);
        game.Do("run 0.016");
      }
    }
  }
  auto approval = std::ranges::find_if(kills, [](auto& files) { return files.contains(receipts); });
  ASSERT_GE(kills.end() - approval, 3) << "approved, pending, claimed";
  // Within a frame: the receipt is written and the save is not; the save is written and the receipt not finished.
  Files unsaved = kills.front();
  unsaved[receipts] = unfinished[receipts] = approval->at(receipts);
  ASSERT_THAT(unsaved[receipts], testing::HasSubstr("transactionId"));
  kills.insert(kills.end(), {unsaved, unfinished});

  for (std::size_t i = 0; i < kills.size(); ++i) {
    SCOPED_TRACE(i);
    TemporaryFolder left;
    fs::copy(before.path(), left.path(), fs::copy_options::recursive);
    for (auto& [name, bytes] : kills[i]) std::ofstream(left.path() / name, std::ios::binary) << bytes;
    Shopper game({.data = left.path(), .tutorials = Tutorials::Off});
    game.Do("run 3");
    check(game, kills[i].contains(receipts));
    EXPECT_EQ(game.Pending(), 0u);
    EXPECT_THAT(FilesOf(left.path())[receipts], testing::Not(testing::HasSubstr("transactionId")));
  }
}

}  // namespace ladle::world
