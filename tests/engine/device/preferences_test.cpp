#include "engine/device/preferences.hpp"

#include <cstdio>
#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "kernel/console.hpp"
#include "support/full_disk.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
namespace fs = std::filesystem;

static int diskWaits = 0;

/// Stands before the C library's, so that a test can tell whether a change waited for the disk.
extern "C" int fdatasync(int file) {
  ++diskWaits;
  return int(syscall(SYS_fdatasync, file));
}

namespace {

class PreferencesTest : public testing::Test {
 protected:
  void SetUp() override { console::setEcho(console::Echo::Off); }
  void TearDown() override { console::setEcho(console::Echo::All); }

  TemporaryFolder folder;
  std::string file = (folder.path() / "of the game/preferences.db").string();
  std::string logged;
  Subscription log = console::listen([this](auto, std::string_view text) { logged += text; });
};

TEST_F(PreferencesTest, KeepWhatTheyAreTold) {
  {
    Preferences first(file);
    first.set("Music Enabled", 0);
    first.set("InitialVolume", -12.345f);
    first.set("latestVersion", "1.2b3");
    first.set("gone", 1);
    first.remove("gone");
    first.remove("never there");
    diskWaits = 0;
    first.set("Music Enabled", 0);
    EXPECT_EQ(diskWaits, 0) << "nothing changed";
    first.set("Music Enabled", 1);
    EXPECT_EQ(diskWaits, 1) << "without it a power cut would lose the change, and each one holds up a frame";
    EXPECT_FALSE(fs::exists(file + "-shm")) << "on a full disk, memory in a file can end the game";
  }
  {
    Preferences second(file);
    EXPECT_EQ(second.integer("Music Enabled"), 1);
    EXPECT_EQ(second.real("InitialVolume"), -12.345f);
    EXPECT_EQ(second.text("latestVersion"), "1.2b3");
    EXPECT_FALSE(second.has("gone"));
    EXPECT_EQ(second.integer("gone", 7), 7);
    EXPECT_EQ(second.text("Music Enabled", "another kind"), "another kind");
    second.clear();
  }
  EXPECT_FALSE(Preferences(file).has("latestVersion"));
  EXPECT_EQ(logged, "");
}

TEST_F(PreferencesTest, LoseNoFinishedChangeWhenTheGameIsKilled) {
  for (int round = 0; round < 8; ++round) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t game = fork();
    if (game == 0) {
      Preferences preferences(file);
      for (int n = preferences.integer("n") + 1;; ++n) {
        preferences.set("n", n);
        preferences.set("text", std::string(size_t(n % 3000) + 1, 'x') + std::to_string(n));
        if (write(pipes[1], &n, sizeof n) < 0) _exit(1);
      }
    }
    close(pipes[1]);
    int finished = 0;
    for (int n = 0; n < 20 + round * 7; ++n) ASSERT_EQ(read(pipes[0], &finished, sizeof finished), sizeof finished);
    kill(game, SIGKILL);
    while (read(pipes[0], &finished, sizeof finished) > 0) continue;
    close(pipes[0]);
    waitpid(game, nullptr, 0);

    Preferences after(file);
    int n = after.integer("n");
    EXPECT_TRUE(n == finished || n == finished + 1) << n << " after " << finished;
    std::string text = after.text("text");
    EXPECT_TRUE(text.ends_with("x" + std::to_string(finished)) || text.ends_with("x" + std::to_string(n))) << text;
  }
  EXPECT_EQ(logged, "");
}

TEST_F(PreferencesTest, PutADamagedFileAside) {
  for (auto* damage : {"head", "middle"}) {
    {
      Preferences preferences(file);
      for (int n = 0; n < 300; ++n) preferences.set("key" + std::to_string(n), std::string(100, 'v'));
    }
    std::fstream bytes(file, std::ios::in | std::ios::out | std::ios::binary);
    bytes.seekp(damage == std::string("head") ? 0 : 4096);
    bytes << std::string(8192, '#');
    bytes.close();

    logged.clear();
    {
      Preferences fresh(file);
      EXPECT_FALSE(fresh.has("key1")) << damage;
      EXPECT_NE(logged.find(file + " are damaged"), std::string::npos) << logged;
      fresh.set("key1", 1);
    }
    EXPECT_EQ(Preferences(file).integer("key1"), 1) << damage;
    EXPECT_TRUE(fs::exists(file + ".damaged"));
  }
}

TEST_F(PreferencesTest, CatchUpWhenAFullDiskHasRoomAgain) {
  std::optional<Preferences> preferences(file);
  preferences->set("a", 1);
  std::optional<FullDiskAt> full(std::in_place, 4096);
  preferences->set("b", 2);
  preferences->set("a", 3);
  EXPECT_FALSE(preferences->isDurable());
  EXPECT_EQ(preferences->integer("b"), 2);
  full.reset();
  EXPECT_EQ(logged.find("could not be written"), logged.rfind("could not be written")) << "told once: " << logged;
  EXPECT_NE(logged, "");

  preferences->set("c", 4);
  EXPECT_TRUE(preferences->isDurable());
  preferences.reset();
  Preferences after(file);
  EXPECT_EQ(after.integer("a") * 100 + after.integer("b") * 10 + after.integer("c"), 324);
}

/// Nothing holds back the administrator, so the game runs as somebody else here.
TEST_F(PreferencesTest, AreReadWhereNothingCanBeWritten) {
  Preferences(file).set("n", 5);
  fs::permissions(folder.path(), fs::perms(0555));
  fs::permissions(fs::path(file).parent_path(), fs::perms(0555));
  fs::permissions(file, fs::perms(0444));
  pid_t game = fork();
  if (game == 0) {
    if (getuid() == 0 && setuid(65534) != 0) _exit(1);
    Preferences preferences(file);
    int read = preferences.integer("n");
    preferences.set("n", 6);
    bool told = logged.find("changes last until the game ends") != std::string::npos;
    Preferences elsewhere("/dev/null/preferences.db");
    elsewhere.set("n", 7);
    bool asExpected = read == 5 && preferences.integer("n") == 6 && !preferences.isDurable() && told &&
                      elsewhere.integer("n") == 7 && !elsewhere.isDurable();
    if (!asExpected) std::printf("read %d, now %d, log: %s\n", read, preferences.integer("n"), logged.c_str());
    std::fflush(stdout);
    _exit(asExpected ? 0 : 1);
  }
  int result = -1;
  waitpid(game, &result, 0);
  EXPECT_EQ(result, 0);
  fs::permissions(folder.path(), fs::perms(0755));
  fs::permissions(fs::path(file).parent_path(), fs::perms(0755));
  EXPECT_EQ(Preferences(file).integer("n"), 5);
}

}  // namespace
