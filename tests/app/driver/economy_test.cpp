#include <fstream>

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/driver/driver.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "kernel/json.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::ElementsAre;

namespace {

/// A player's whole story, told by commands alone. Each game runs in a process of its own, so that it may crash.
struct Story : testing::Test {
  std::vector<JsonNode> Play(std::initializer_list<const char*> commands) {
    pid_t game = fork();
    if (game == 0) {
      std::ofstream told(answers);
      Driver driver({.data = data.path() / "game", .content = assetFolders(), .now = {}});
      for (auto* command : commands) told << driver.answer(command) << std::endl;
      _exit(0);
    }
    waitpid(game, nullptr, 0);
    std::vector<JsonNode> all;
    std::ifstream told(answers);
    for (std::string line; std::getline(told, line);) {
      all.push_back(JsonNode::parse(line));
      EXPECT_TRUE(all.back()["ok"].truth()) << std::data(commands)[all.size() - 1] << ": " << line;
    }
    return all;
  }
  static std::vector<std::string> NamesOf(const JsonNode& signals) {
    std::vector<std::string> names;
    for (auto& signal : signals["signals"].items()) {
      std::string type(signal["type"].text());
      if (type.find(".Events.") != std::string::npos) names.push_back(type.substr(type.rfind('.') + 1));
    }
    return names;
  }

  TemporaryFolder data;
  std::filesystem::path answers = data.path() / "answers";
};

TEST_F(Story, WhatWasBoughtAndEarnedOutlastsACrash) {
  auto told = Play({"run 1",
                    "console add-currency SC 1e6",
                    "signals",
                    "console purchase-waiter",
                    "signals",
                    "console purchase-cook",
                    "console purchase-table 1",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "console upgrade-product bun",
                    "signals",
                    "console purchase-product-line PL3",
                    "signals",
                    "away 7200",
                    "run 10",
                    "signals",
                    "state world",
                    "crash"});
  ASSERT_EQ(told.size(), 23u);
  EXPECT_THAT(NamesOf(told[4]), ElementsAre("CurrencyChangedEvent", "UnlockHappenedAnalyticsEvent",
                                            "WaiterUnlockedEvent", "UnlockRealizeAnalyticEvent"));
  EXPECT_THAT(NamesOf(told[18]),
              ElementsAre("CurrencyChangedEvent", "UnlockHappenedAnalyticsEvent", "ProductLinePurchasedEvent"));
  auto afterwards = NamesOf(told[21]);
  EXPECT_EQ(std::count(afterwards.begin(), afterwards.end(), "OfflineEarningInfoAnalyticsEvent"), 2)
      << "offered, and collected";
  EXPECT_EQ(std::count(afterwards.begin(), afterwards.end(), "ReadyToUnlockChangedEvent"), 1);

  PersistentStateData before, after;
  EXPECT_EQ(fromJson(before, told[22]["state"]), JsonProblems());
  EXPECT_EQ(fromJson(after, Play({"run 1", "state world"}).at(1)["state"]), JsonProblems());
  EXPECT_EQ(after.persistentWaitersData.ownedAmount, 2);
  EXPECT_EQ(after.persistentCooksData.ownedAmount, 2);
  EXPECT_TRUE(after.persistentTablesData.isUnlocked[1]);
  EXPECT_EQ(after.persistentProductData.Find("bun")->currentLevelState, 10);
  EXPECT_TRUE(after.persistentUnlockTimeData.empty());
  EXPECT_TRUE(after.readyToUnlockHashedIdentifiers.Contains("PL3@0"));
  float had = before.persistentCurrencyData.Find("SC")->Amount().ToFloat();
  EXPECT_NEAR(after.persistentCurrencyData.Find("SC")->Amount().ToFloat(), had, 10) << "and a few seconds' income";
}

TEST_F(Story, APriceIsNeverSavedWithoutWhatItPaidFor) {
  Play({"console purchase-table 1", "crash"});
  PersistentStateData after;
  EXPECT_EQ(fromJson(after, Play({"state world"}).at(0)["state"]), JsonProblems());
  EXPECT_TRUE(after.persistentTablesData.isUnlocked[1]);
}

}  // namespace
