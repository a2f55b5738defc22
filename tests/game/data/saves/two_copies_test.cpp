#include <filesystem>

#include <gmock/gmock.h>

#include "player.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A phone and a tablet of one account, played in turn. A spoon costs a gem; the world's score counts them.
struct TwoCopies : Player, testing::Test {
  enum class IsForCloud { No, Yes };
  TwoCopies() { account.setUser(zeph::AuthUserInfo{"account", {}, {{"social", "ada"}}}); }

  void play(const char* on, bool isOnline = true) {
    now.reset();
    device.setId(on);
    device.setDataFolder(folder.path() / on);
    device.setReachability(isOnline ? Reachability::Wifi : Reachability::None);
    begin();
    load();
  }
  void load() {
    now.reset();
    universe = loadUniverse();
    enter("USWorld");
  }
  void enter(const char* id) {
    now.reset();
    world =
        finish(game->make<PersistentWorldDataLoader>(UserDataIdentifier{ids.ZephID(), id, IsSavedWith(*universe, id)})
                   ->LoadPersistentDataAsync({}, WithOverrides::Yes));
    now = saver(world, universe, id);
  }
  void save(IsForCloud isForCloud = IsForCloud::Yes) {
    const bool isSent = isForCloud == IsForCloud::Yes;
    finish(now->AsyncSaveData({.forceToServer = isSent && device.isOnline(), .ignoreServer = !isSent}));
  }
  void buySpoons(int count, IsForCloud isForCloud = IsForCloud::Yes) {
    PersistentCurrencyData& gems = *universe->persistentCurrencyData.Find("HC");
    gems.SetAmount(gems.Amount() - count);
    universe->progressionCounter += count;
    world->score += count;
    world->progressionCounter += count;
    save(isForCloud);
  }
  void pay(const std::string& transaction, bool isClaimed) {
    const PersistentPendingPurchaseData pack{"gems-15000", transaction, "", false, "0"};
    universe->storePurchasesData.Add(pack);
    if (!isClaimed) universe->pendingPurchasedItemsData.Add(pack);
    universe->isUserPayer = true;
    ++universe->progressionCounter;
    save();
  }
  int gems() { return universe->persistentCurrencyData.Find("HC")->Amount().ToInt(); }
  std::vector<std::string> waiting() {
    std::vector<std::string> all;
    for (auto& purchase : universe->pendingPurchasedItemsData)
      all.push_back(purchase.lastTransactionID + (purchase.wasClaimed ? " again" : ""));
    return all;
  }

  std::shared_ptr<PersistentUniverseStateData> universe;
  std::shared_ptr<PersistentStateData> world;
  Owned<WorldBoundDataSaver> now;
};

TEST_F(TwoCopies, WhatWasBoughtInOneAloneWaitsInTheOtherOnce) {
  for (bool phoneWins : {false, true}) {
    SCOPED_TRACE(phoneWins);
    play("phone");
    universe->persistentEventWorldData.Add().worldIdentifier = "Beach";
    save();
    play("tablet");
    play("tablet", false);
    universe->persistentEventWorldData.Find("Beach")->passIsPurchased = true;
    pay("tablet's", true);
    buySpoons(phoneWins ? 1 : 9);
    play("phone");
    pay("claimed", true);
    pay("waiting", false);
    if (phoneWins) buySpoons(20);

    for (const char* device : {"tablet", "phone", "tablet"}) {
      play(device);
      EXPECT_EQ(gems(), phoneWins ? 30 : 41);
      EXPECT_TRUE(universe->isUserPayer && universe->persistentEventWorldData.Find("Beach")->passIsPurchased);
      if (phoneWins)
        EXPECT_THAT(waiting(), ElementsAre("waiting", "tablet's again"));
      else
        EXPECT_THAT(waiting(), ElementsAre("claimed again", "waiting"));
      EXPECT_EQ(universe->storePurchasesData.size(), 3u);
      save();
    }
    now.reset();
    finish(store->remove("user-data", "account"));
    std::filesystem::remove_all(folder.path() / "phone");
    std::filesystem::remove_all(folder.path() / "tablet");
  }
}

TEST_F(TwoCopies, GemsAndWhatTheyBoughtComeFromTheSame) {
  play("phone");
  save();
  enter("JPWorld");
  buySpoons(1);
  play("tablet");
  play("tablet", false);
  buySpoons(9);  // much in this world, but little in all
  play("phone");
  enter("JPWorld");
  buySpoons(20);

  for (const char* device : {"tablet", "phone"}) {
    play(device);
    EXPECT_EQ(gems(), 29);
    EXPECT_EQ(world->score, 0);
    enter("JPWorld");
    EXPECT_EQ(world->score, 21);
    save();
  }
}

/// The cloud is slow when he leaves a world, and gets its save while he is already spending in the next.
TEST_F(TwoCopies, GemsAreInTheCloudOnlyWithWhatTheyBoughtAlsoInAWorldThatIsNotThereYet) {
  play("phone");
  save();
  const Owned<WorldBoundDataSaver> left = std::move(now);
  enter("JPWorld");
  buySpoons(3, IsForCloud::No);
  EXPECT_TRUE(finish(left->QueueSaveDataToServer({})));

  play("tablet");
  EXPECT_EQ(gems(), 47);
  enter("JPWorld");
  EXPECT_EQ(world->score, 3);
}

/// The phone enters a world, the tablet gets further without it.
TEST_F(TwoCopies, AWorldThatWasEnteredInTheLosingOneAloneBeginsAnew) {
  play("phone");
  save();
  play("tablet");
  play("tablet", false);
  buySpoons(9);
  play("phone");
  enter("JPWorld");
  buySpoons(3);
  for (const char* device : {"tablet", "phone"}) {
    play(device);
    EXPECT_EQ(gems(), 41);
    save();
    enter("JPWorld");
    EXPECT_EQ(world->score, 0);
  }
}

TEST_F(TwoCopies, AGameThatYieldsHandsOnWhatWasBoughtInItThoughItIsKilledAtOnce) {
  play("phone");
  buySpoons(5);
  store->line().delay = 3;
  play("new phone");
  pay("early", true);
  buySpoons(30);
  store->line() = {};
  for (int start = 0; start < 2; ++start) {
    play("new phone");
    EXPECT_EQ(gems(), 45);
    EXPECT_THAT(waiting(), ElementsAre("early again"));
  }
}

TEST_F(TwoCopies, AGameThatStoodOpenBeginsAnewForWhatWasBoughtMeanwhile) {
  play("phone");
  buySpoons(5);
  PersistentUniverseStateData other;
  ASSERT_THAT(fromJson(other, toJson(*universe)), IsEmpty());
  other.storePurchasesData.Add({"gems-15000", "tablet's", "", false, "0"});
  JsonNode fields = JsonNode::object();
  fields.set("Universe", toJson(other));
  finish(store->update("user-data", "account", fields));

  universe->progressionCounter += 10;
  now->AsyncSaveData({.forceToServer = true}).forget();
  loop.run(1);
  EXPECT_GE(boot.loads, 1);
  play("phone");
  EXPECT_THAT(waiting(), ElementsAre("tablet's again"));
  const int loads = boot.loads;
  save();
  EXPECT_EQ(boot.loads, loads);
}

TEST_F(TwoCopies, TheCloudTakesNothingFromADeviceThatHasNotSeenWhatTheOtherWrote) {
  play("phone");
  buySpoons(5);
  store->line().delay = 0.5;
  now->AsyncSaveData({.forceToServer = true}).forget();
  loop.run(0.7);  // it has looked, and writes
  JsonNode fields = JsonNode::object();
  fields.set("Universe", "the tablet's");
  DocumentStore quick(folder.path() / "cloud/documents", device);
  quick.line().delay = 0;
  finish(quick.update("user-data", "account", fields));
  loop.run(0.5);
  EXPECT_EQ(finish(quick.get("user-data", "account")).fields["Universe"].text(), "the tablet's");
}

TEST_F(TwoCopies, WorldsOfBeforeAreChosenEachByItselfAndBelongTogetherFromThenOn) {
  play("phone");
  universe->unlockedWorlds = {"USWorld", "JPWorld"};
  buySpoons(5);
  enter("JPWorld");
  buySpoons(1);
  play("tablet");
  play("tablet", false);
  universe->savedTogether.clear();
  buySpoons(3);
  play("phone");
  universe->savedTogether.clear();
  enter("JPWorld");
  buySpoons(2);

  play("tablet");
  EXPECT_EQ(world->score, 8);
  enter("JPWorld");
  EXPECT_EQ(world->score, 3);
  EXPECT_THAT(universe->savedTogether, ElementsAre("Universe", "USWorld", "JPWorld"));
}

}  // namespace
