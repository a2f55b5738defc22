#include <filesystem>
#include <fstream>

#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/local_state_write_wrapper.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "support/finish.hpp"
#include "support/full_disk.hpp"
#include "support/recording_logger.hpp"
#include "support/refused_file.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::Not;

namespace {

/// A device with an empty folder. Work on files is done at once, and told in the next frame.
struct Desk {
  Desk() {
    loop.setBackground(Loop::Background::InStep);
    device.setDataFolder(folder.path());
  }
  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  HeadlessDevice device;
};

/// A player with one universe and some worlds.
struct LocalSaves : Desk, testing::Test {
  /// The level in a file, or -1 where there is none.
  int levelIn(const std::string& path) {
    PersistentStateData state;
    auto copy = finish(wait(handlers.Read(path)));
    return copy.state == StoredFile::State::Whole && fromJson(state, copy.json).empty() ? state.level : -1;
  }
  int scoreOfUniverse() {
    PersistentUniverseStateData state;
    return fromJson(state, finish(wait(handlers.Read(universePaths.file))).json).empty() ? state.score : -1;
  }
  struct Waiter : Lifetime {
    template <class T>
    Task<T> wait(Completion<T> end) {
      co_return co_await end;
    }
  } waiter;
  template <class T>
  Task<T> wait(Completion<T> end) {
    return waiter.wait(end);
  }
  static std::string bytes(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  Owned<LocalStateWriteWrapper> open(const char* world) {
    return makeOwned<LocalStateWriteWrapper>("ada", world, handlers, log);
  }

  DataFileName names{device, SaveKeys()};
  LocalDataHandlers handlers{names, SaveKeys()};
  SavePaths paths = names.GenerateSavePaths("ada", "USWorld");
  SavePaths universePaths = names.GenerateSavePaths("ada", "Universe");
  RecordingLogger log;
  PersistentStateData world, other;
  PersistentUniverseStateData universe;
  Owned<LocalStateWriteWrapper> writer = open("USWorld");
};

TEST_F(LocalSaves, OfSeveralThatWaitOnlyTheNewestIsWritten) {
  world.level = 1;
  auto first = writer->EnqueueWriteObject(&world, universe, {});
  world.level = 2;
  auto second = writer->EnqueueWriteObject(&world, universe, {});
  world.level = 3;
  auto third = writer->EnqueueWriteObject(&world, universe, {});
  EXPECT_TRUE(finish(std::move(first)));
  EXPECT_THROW(finish(std::move(second)), DiscardedFromQueue);
  EXPECT_TRUE(finish(std::move(third)));
  EXPECT_EQ(levelIn(paths.file), 3);
  EXPECT_EQ(levelIn(paths.backup()), 1);
}

TEST_F(LocalSaves, TheNewestAlsoWritesTheWorldOfThoseBeforeIt) {
  auto first = writer->EnqueueWriteObject(nullptr, universe, {});
  world.level = 7;
  auto second = writer->EnqueueWriteObject(&world, universe, {});
  auto third = writer->EnqueueWriteObject(nullptr, universe, {});
  EXPECT_TRUE(finish(std::move(third)));
  EXPECT_EQ(levelIn(paths.file), 7);

  world.level = 8;
  EXPECT_TRUE(finish(writer->EnqueueWriteObject(nullptr, universe, {})));
  EXPECT_EQ(levelIn(paths.file), 7) << "nobody asked for the world";

  // The same after a write that was taken back, and one that failed.
  CancelSource cancel;
  auto cancelled = writer->EnqueueWriteObject(&world, universe, cancel.token());
  cancel.cancel();
  EXPECT_FALSE(finish(std::move(cancelled)));
  EXPECT_TRUE(finish(writer->EnqueueWriteObject(nullptr, universe, {})));
  EXPECT_EQ(levelIn(paths.file), 8);

  world.level = 9;
  {
    RefusedFile refused(paths.dummy);
    EXPECT_FALSE(finish(writer->EnqueueWriteObject(&world, universe, {})));
    EXPECT_THAT(log.lines, HasSubstr("W: Exception occurred while saving data to file "));
    EXPECT_EQ(levelIn(paths.file), 9) << "it counts as saved";
    EXPECT_EQ(levelIn(paths.backup()), 8) << "nothing has moved";
  }
  EXPECT_TRUE(finish(writer->EnqueueWriteObject(nullptr, universe, {})));
  EXPECT_EQ(levelIn(paths.file), 9);
}

TEST_F(LocalSaves, WorldsShareTheUniverseInTheOrderOfTheirSaves) {
  loop.setBackground(Loop::Background::Threads);
  auto second = open("JPWorld");
  for (universe.score = 1; universe.score < 50; ++universe.score) {
    auto a = writer->EnqueueWriteObject(&world, universe, {});
    ++universe.score;
    auto b = second->EnqueueWriteObject(&other, universe, {});
    EXPECT_TRUE(finish(std::move(a)) && finish(std::move(b)));
    EXPECT_EQ(scoreOfUniverse(), universe.score);
  }
}

TEST_F(LocalSaves, ASwapWithoutAnythingNewChangesNothing) {
  finish(writer->EnqueueWriteObject(&world, universe, {}));
  finish(writer->EnqueueWriteObject(&world, universe, {}));
  EXPECT_FALSE(BackupAndReplaceSave(paths));
  EXPECT_FALSE(BackupAndReplaceSave(paths));
  EXPECT_EQ(levelIn(paths.file), 1);
  EXPECT_EQ(levelIn(paths.backup()), 1);
}

TEST_F(LocalSaves, WhatWaitsIsWrittenWhenTheWorldEnds) {
  auto first = writer->EnqueueWriteObject(&world, universe, {});
  world.level = 5;
  auto second = writer->EnqueueWriteObject(&world, universe, {});
  writer->Dispose();
  writer = nullptr;
  EXPECT_EQ(levelIn(paths.file), 5);

  writer = open("USWorld");
  writer->Dispose();
  EXPECT_FALSE(finish(writer->EnqueueWriteObject(&world, universe, {})));
}

TEST_F(LocalSaves, TellNothingToWhoeverLooksAtTheFiles) {
  world.persistentCurrencyData = {{{"SoftCoins", 200}}};
  finish(writer->EnqueueWriteObject(&world, universe, {}));
  finish(writer->EnqueueWriteObject(&world, universe, {}));
  std::string now = bytes(paths.file), before = bytes(paths.backup());
  EXPECT_NE(now.substr(0, 16), before.substr(0, 16));
  EXPECT_THAT(now, Not(HasSubstr("SoftCoins")));
  int count = 0;
  for (auto& file : std::filesystem::directory_iterator(folder.path() / "Saves")) {
    ++count;
    EXPECT_THAT(file.path().filename().string(), Not(testing::AnyOf(HasSubstr("ada"), HasSubstr("World"))));
  }
  EXPECT_EQ(count, 4);
}

TEST_F(LocalSaves, AWorldThatWaitsIsWrittenWithTheUniverseThatPaidForIt) {
  auto first = writer->EnqueueWriteObject(&world, universe, {});
  world.level = universe.score = 2;
  auto waiting = writer->EnqueueWriteObject(&world, universe, {});
  auto second = open("JPWorld");
  auto overtaking = second->EnqueueWriteObject(&other, universe, {});
  auto seen = wait(handlers.Read(paths.file));
  EXPECT_THAT(finish(std::move(seen)).json, HasSubstr("\"level\":2"));
}

TEST_F(LocalSaves, WhoTravelsOnAFullDiskFindsEverythingAgainAndHasItWrittenLater) {
  EXPECT_TRUE(finish(writer->EnqueueWriteObject(&world, universe, {})));
  world.level = 2;
  {
    const FullDiskAt full(0);
    EXPECT_FALSE(finish(writer->EnqueueWriteObject(&world, universe, {})));
    world.level = 3;
    writer->Dispose();  // he leaves
    EXPECT_EQ(levelIn(paths.file), 3);
  }
  EXPECT_TRUE(finish(open("JPWorld")->EnqueueWriteObject(&other, universe, {})));
  EXPECT_EQ(levelIn(paths.file), 3);
  EXPECT_GT(levelIn(paths.backup()), 0) << "what was there before";
}

}  // namespace
