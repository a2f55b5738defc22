#include <filesystem>

#include <gmock/gmock.h>

#include "game/data/saves/save_trouble.hpp"
#include "player.hpp"
#include "support/refused_file.hpp"

using namespace ladle;
using testing::HasSubstr;

namespace {

struct Saving : Player, testing::Test {
  Saving() { open(); }
  void open() {
    now.reset();
    universe = loadUniverse();
    world = loadWorld();
    now = saver(world, universe);
    loop.run(1);  // devices have been counted
  }
  /// What the cloud has of it.
  JsonNode field(const char* name) {
    auto line = std::exchange(store->line(), {});
    JsonNode found = finish(store->get("user-data", "account")).fields[name];
    store->line() = line;
    return found;
  }
  /// The level in the cloud's copy of the world; 0 where there is none.
  int cloudLevel() {
    PersistentStateData copy;
    return fromJson(copy, field("USWorld").text()).empty() ? copy.level : 0;
  }
  int levelOnDisk(const char* id = "USWorld") {
    auto saved = finish(loader<PersistentStateData>(id)->LoadLocalData({}, WithOverrides::No, ""));
    return saved ? saved->level : 0;
  }

  std::shared_ptr<PersistentUniverseStateData> universe;
  std::shared_ptr<PersistentStateData> world;
  Owned<WorldBoundDataSaver> now;
};

TEST_F(Saving, OneDeviceReachesTheCloudOnlyWhenForced) {
  world->level = 5;
  finish(now->AsyncSaveData({}));
  finish(now->AsyncSaveData({.forceToServer = true, .ignoreServer = true}));
  EXPECT_EQ(cloudLevel(), 0);
  finish(now->AsyncSaveData({.forceToServer = true}));
  EXPECT_EQ(cloudLevel(), 5);

  device.setId("tablet");
  begin();
  open();
  EXPECT_EQ(field("DeviceIDs").text(), "headless;tablet");
  world->level = 6;
  finish(now->AsyncSaveData({}));
  EXPECT_EQ(cloudLevel(), 6);
  device.setId("phone");
  begin();
  open();
  begin();
  open();
  EXPECT_EQ(field("DeviceIDs").text(), "headless;tablet;phone");
}

TEST_F(Saving, ASlowCloudIsNeverOverwrittenByAFreshGame) {
  world->level = 30;
  world->progressionCounter = universe->progressionCounter = 400;
  finish(now->AsyncSaveData({.forceToServer = true}));

  device.setDataFolder(folder.path() / "new phone");
  store->line().delay = 3;
  begin();
  open();
  EXPECT_EQ(world->level, 1) << "nobody has seen the cloud's copy";
  auto spending = now->AsyncSaveData({.forceToServer = true});
  loop.run(10);
  EXPECT_EQ(cloudLevel(), 30);
  EXPECT_GE(boot.loads, 1) << "the game should begin anew with that copy, however slow the cloud stays";
  open();
  EXPECT_EQ(world->level, 30);
  finish(now->AsyncSaveData({.forceToServer = true}));
  EXPECT_EQ(cloudLevel(), 30);
  EXPECT_THAT(field("DeviceIDs").text(), HasSubstr("headless"));
}

TEST_F(Saving, IsTrueOnlyWhenAllOfItIsThere) {
  store->line().failure = "no more room";
  auto first = now->QueueSaveDataToServer({});
  auto later = now->QueueSaveDataToServer({.onlyUniverse = true});
  loop.run(10);
  EXPECT_FALSE(first.isDone() || later.isDone());
  world->level = 7;
  store->line() = {};
  EXPECT_TRUE(finish(std::move(first)));
  EXPECT_EQ(cloudLevel(), 7);
  EXPECT_TRUE(finish(std::move(later)));

  store->line().failure = "no more room";
  double start = loop.clock().time();
  EXPECT_FALSE(finish(now->QueueSaveDataToServer({})));
  EXPECT_NEAR(loop.clock().time() - start, 120, 1);

  device.setReachability(Reachability::None);
  auto offline = now->QueueSaveDataToServer({});
  loop.run(61);
  device.setReachability(Reachability::Wifi);
  store->line() = {};
  world->level = 8;
  EXPECT_TRUE(finish(now->QueueSaveDataToServer({.onlyUniverse = true}))) << "takes along what was asked before";
  EXPECT_TRUE(finish(std::move(offline)));
  EXPECT_EQ(cloudLevel(), 8);
}

TEST_F(Saving, KeepsToItsLocksAndItsPlayer) {
  auto isSaved = [&](LocalSaveOptions options = {}) { return finish(now->SaveDataToLocal(options)); };
  const TimeStamp before = world->stateTimeStamp;
  EXPECT_TRUE(isSaved({.firstSave = true}));
  now->SetLockSaveTimeStamp(true);
  EXPECT_TRUE(isSaved());
  EXPECT_EQ(world->stateTimeStamp, before);
  now->SetLockSaveTimeStamp(false);
  EXPECT_TRUE(isSaved());
  EXPECT_EQ(universe->stateTimeStamp, TimeStamp(loop.clock().utc()));

  now->LockLocal();
  EXPECT_FALSE(isSaved());
  now->UnlockLocal();
  now->Lock();
  EXPECT_FALSE(isSaved());
  EXPECT_FALSE(finish(now->QueueSaveDataToServer({})));
  now->Unlock();
  ids.setId("bea");
  account.setUser(zeph::AuthUserInfo{"bea's"});
  EXPECT_FALSE(isSaved());
  ids.setId("ada");
  account.setUser(zeph::AuthUserInfo{"account"});
  EXPECT_TRUE(isSaved());
}

TEST_F(Saving, AnUrgentSaveEndsThoseThatWait) {
  auto writing = now->SaveDataToLocal({});
  auto waiting = now->SaveDataToLocal({});
  world->level = 9;
  EXPECT_TRUE(finish(now->SaveDataToLocal({.onlyUniverse = true, .overrideCurrentSave = true})));
  EXPECT_FALSE(finish(std::move(writing)) || finish(std::move(waiting)));
  EXPECT_THAT(log.lines, HasSubstr("Local Save Canceled with type: Overridden"));
  EXPECT_EQ(loadWorld()->level, 9);
}

TEST_F(Saving, ForgetsThePlayerWhoWantsIt) {
  world->level = 9;
  finish(now->AsyncSaveData({.forceToServer = true}));
  finish(now->AsyncSaveData({.forceToServer = true}));
  begin();
  open();
  auto waiting = now->SaveDataToLocal({});
  auto waitingToo = now->SaveDataToLocal({});
  now->RemoveUserDataAndLock();
  loop.run(1);
  now->Dispose();
  EXPECT_EQ(loadWorld()->level, 1);
  begin();
  EXPECT_EQ(loadWorld()->level, 1);
}

TEST_F(Saving, KeepsAnAccountsSavesForThePlayerWhoSignsIn) {
  PersistentStateData found;
  found.level = 12;
  PersistentUniverseStateData foundUniverse;
  EXPECT_TRUE(finish(now->SaveDataToLocalAfterFacebookConnection(found, foundUniverse, "JPWorld")));
  EXPECT_EQ(loadWorld("JPWorld")->level, 12);
  EXPECT_TRUE(finish(now->SaveDataToRemoteAfterFacebookConnection(found, "USWorld")));
  EXPECT_EQ(cloudLevel(), 12);
}

TEST_F(Saving, WhatWasRemovedDuringACloudSaveDoesNotComeBack) {
  store->line().delay = 0.5;
  for (double moment : {0.1, 0.4, 0.7, 1.2}) {
    world->level = 9;
    auto saving = now->QueueSaveDataToServer({});
    loop.run(moment);
    now->RemoveUserDataAndLock();
    loop.run(10);
    EXPECT_EQ(cloudLevel(), 0) << moment;
    EXPECT_EQ(field("Universe").text(), "") << moment;
    open();
  }
}

TEST_F(Saving, AGameThatBeganWithoutTheCloudYieldsToItHoweverFarItGot) {
  universe->isUserPayer = true;
  finish(now->AsyncSaveData({.forceToServer = true}));
  for (bool isRestarted : {false, true}) {
    now.reset();
    device.setDataFolder(folder.path() / (isRestarted ? "tablet" : "phone"));
    store->line().delay = 3;
    begin();
    open();
    EXPECT_FALSE(universe->isUserPayer);
    universe->progressionCounter = 5;
    finish(now->SaveDataToLocal({}));
    store->line() = {};
    if (isRestarted) {
      now.reset();
      begin();
    } else {
      now->AsyncSaveData({.forceToServer = true}).forget();
      loop.run(10);
      EXPECT_GE(boot.loads, 1);
    }
    open();
    EXPECT_TRUE(universe->isUserPayer) << isRestarted;
  }
}

TEST_F(Saving, AGameThatBeganWithoutTheCloudKeepsItsProgressWhereThatIsEmpty) {
  store->line().delay = 3;
  begin();
  open();
  store->line() = {};
  world->level = world->progressionCounter = 2;
  finish(now->AsyncSaveData({.forceToServer = true}));
  world->level = world->progressionCounter = 3;
  finish(now->SaveDataToLocal({}));
  begin();
  open();
  EXPECT_EQ(world->level, 3);
}

TEST_F(Saving, WhatTheDiskRefusesGoesToTheCloudAndIsWrittenLater) {
  std::optional<RefusedFile> refused(files().Names().GenerateSavePaths("ada", "USWorld").dummy);
  world->level = 4;
  finish(now->AsyncSaveData({.ignoreServer = true}));
  EXPECT_EQ(cloudLevel(), 4);
  loop.run(12);
  EXPECT_TRUE(game->get<SaveTrouble>().IsOn());

  refused.reset();
  loop.run(6);
  EXPECT_FALSE(game->get<SaveTrouble>().IsOn());
  EXPECT_EQ(levelOnDisk(), 4);
}

TEST_F(Saving, TheCloudIsNeverAheadOfTheDevice) {
  world->level = 5;
  EXPECT_TRUE(finish(now->QueueSaveDataToServer({})));
  EXPECT_EQ(cloudLevel(), 5);
  EXPECT_EQ(levelOnDisk(), 5);

  now->LockLocal();
  world->level = 6;
  auto waiting = now->QueueSaveDataToServer({});
  loop.run(10);
  EXPECT_EQ(cloudLevel(), 5);
  now->UnlockLocal();
  EXPECT_TRUE(finish(std::move(waiting)));
  EXPECT_EQ(cloudLevel(), 6);
  EXPECT_EQ(levelOnDisk(), 6);
}

TEST_F(Saving, ManySavesOnTheDeviceDoNotHoldUpTheCloud) {
  ASSERT_TRUE(finish(now->QueueSaveDataToServer({})));
  world->level = 5;
  auto written = now->SaveDataToLocal({});
  auto toCloud = now->QueueSaveDataToServer({});
  auto newer = now->SaveDataToLocal({});  // takes the place of the one that the cloud waits for
  loop.run(0.5);
  EXPECT_TRUE(toCloud.isDone());
  EXPECT_EQ(cloudLevel(), 5);
}

TEST_F(Saving, WhatTheUniverseMayHavePaidForInAnotherWorldIsWrittenWithIt) {
  auto japan = loadWorld("JPWorld");
  auto saverThere = saver(japan, universe, "JPWorld");
  EXPECT_TRUE(finish(saverThere->SaveDataToLocal({})));
  japan->level = 2;
  EXPECT_TRUE(finish(now->SaveDataToLocal({})));
  EXPECT_EQ(levelOnDisk("JPWorld"), 2);
}

TEST(SaveTroubles, AreToldOnceWithTheirReason) {
  SaveTrouble trouble;
  using enum SaveTrouble::Reason;
  for (auto [cause, reason] : {std::pair(std::errc::no_space_on_device, DiskFull),
                               {std::errc::read_only_file_system, ReadOnly},
                               {std::errc::io_error, Other}}) {
    trouble.Report(std::make_error_code(cause));
    EXPECT_EQ(trouble.Untold(), reason);
    trouble.NoteTold();
    trouble.Report(std::make_error_code(cause));
    EXPECT_FALSE(trouble.Untold());
    trouble.End();
  }
}

}  // namespace
