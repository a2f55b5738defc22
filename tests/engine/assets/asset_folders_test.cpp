#include "engine/assets/asset_folders.hpp"

#include <gtest/gtest.h>

#include "support/temporary_folder.hpp"

using namespace ladle;

TEST(AssetFolders, AreFoundFromAnywhereAndTheFirstOneWins) {
  auto before = std::filesystem::current_path();
  std::filesystem::current_path("/");
  auto folders = assetFolders();
  std::filesystem::current_path(before);
  ASSERT_FALSE(folders.empty());

  TemporaryFolder ours, others;
  ours.write("sounds/tap.json", "ours");
  ours.write("sounds/coin.json", "ours");
  auto other = others.write("sounds/tap.json", "other");
  folders.insert(folders.begin(), {others.path(), ours.path()});
  EXPECT_EQ(findAsset(folders, "sounds/tap.json"), other);
  EXPECT_EQ(findAsset(folders, "sounds/coin.json"), ours.path() / "sounds/coin.json");
  EXPECT_EQ(findAsset(folders, "sounds"), "") << "a folder is no asset";
}
