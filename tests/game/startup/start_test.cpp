// The whole start, with everything that can go wrong on its way.
#include <fstream>
#include <sstream>

#include <gmock/gmock.h>

#include "app/host/cannot_start.hpp"
#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/sound/mixer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "game/startup/logs/cloud_log_sender.hpp"
#include "kernel/console.hpp"
#include "services/config/remote_config.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/player_id.hpp"
#include "support/finish.hpp"
#include "support/memory.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace testing;
namespace fs = std::filesystem;

namespace {

const fs::path cloud = packedFolder() / "cloud";

// A file that does not exist reads like an empty one, as "". Tests that need the file must check
// for that, as FetchesADamagedBundleAgain does.
std::string textOf(const fs::path& file) {
  std::stringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

// Looks in the project's container, which is there before a world is and outlasts a reload.
template <class T>
T& ofProject(RunningGame& game) {
  return game.driver().host().container().get<T>();
}

bool isPlaying(RunningGame& game) {
  return game.driver().host().isPlaying();
}

TEST(Start, AsksForTheVersionAndOnceForTheTerms) {
  // With watchesStart the constructor returns while the game is still loading. Without it the game
  // is already playing, as BadLine asserts right after its own.
  RunningGame game({.tutorials = Tutorials::Off, .watchesStart = true});
  EXPECT_EQ(game.Text("loading/Status"), "Warming up the stoves…");
  EXPECT_TRUE(game.Shows("Splash/Sky"));
  game.Do("run 2");
  EXPECT_FALSE(game.Shows("Splash/Sky"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Region/Previous");
  game.Tap("Confirm");
  // The terms hold the start up: five seconds after the version was confirmed there is still no
  // world, and no fault either.
  game.Do("run 5");
  EXPECT_FALSE(game.driver().host().activeWorld());
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Terms/Panel/Body/Terms");
  game.Tap("Terms/Panel/Body/Privacy");
  EXPECT_THAT(dynamic_cast<HeadlessDevice&>(ofProject<Device>(game)).opened(),
              ElementsAre(EndsWith("/terms"), EndsWith("/privacy")));
  game.Tap("Terms/Panel/Body/Continue");
  game.Do("run 3");
  EXPECT_TRUE(isPlaying(game));
  EXPECT_EQ(ofProject<zeph::BucketRegionProvider>(game).Get(), "asia-store/");

  // The second start asks for the version again but goes on without the terms, which were accepted
  // in the first.
  game.Restart();
  game.Do("run 2");
  game.Tap("Confirm");
  game.Do("run 3");
  EXPECT_TRUE(isPlaying(game));
}

TEST(Start, AsksNothingOnOtherPlatforms) {
  RunningGame game({.build = BuildType::CustomerRelease, .platform = Platform::Iphone, .watchesStart = true});
  game.Do("run 4");
  EXPECT_TRUE(isPlaying(game));
  EXPECT_EQ(ofProject<Preferences>(game).integer("Terms"), 0);
}

TEST(Start, KeepsTheDevelopersChatterOutOfAPlayersLog) {
  for (BuildType build : {BuildType::Development, BuildType::CustomerRelease}) {
    RunningGame game({.build = build, .watchesStart = true});
    std::string said;
    Subscription hearing = console::listen([&](auto, std::string_view text) { said += text; });
    // Console logs are switched on for both builds, so the silence of the customers' build comes
    // from the develop logger and not from this switch.
    ofProject<zeph::IZephLogger>(game).EnableConsoleLogs(true);
    ofProject<zeph::IZephDevelopLogger>(game).DevelopLog(zeph::LogType::INFO, "chatter");
    EXPECT_EQ(said.find("chatter") != said.npos, build == BuildType::Development);
  }
}

TEST(Start, GivesANewPlayerHisGroupsOnce) {
  RunningGame game;
  const std::string flags = ofProject<Preferences>(game).text("zephGroupFlags");
  EXPECT_THAT(flags, MatchesRegex("[01]{6}"));
  game.Restart(1000);
  EXPECT_EQ(ofProject<Preferences>(game).text("zephGroupFlags"), flags);
  // The document keeps the flags as a list and the preferences as one text. Joined in their order,
  // the items must give the same six digits.
  std::string inCloud;
  DocumentSnapshot document = finish(game.Get<DocumentStore>().get("user-data-develop", "headless"));
  for (auto& flag : document.fields["groupFlags"].items()) inCloud += flag.written();
  EXPECT_EQ(inCloud, flags);
}

TEST(Start, TakesRemoteValuesThatComeInTimeAndKeepsThem) {
  RunningGame game;
  auto tip = [&] { return game.Get<IRemoteConfig>().value("limit_tip").truth(); };
  game.Do("remote limit_tip true");
  // The answer comes too late for the start that follows, so the tip keeps its default. The bare
  // "at-start" below takes the delay away again.
  game.Do(R"(at-start remote-config {"delay": 1.6})");
  game.Restart();
  EXPECT_FALSE(tip());
  game.Do("at-start");
  game.Restart();
  EXPECT_TRUE(tip());
  // No new value can come now, so a true tip must have been kept from the start before.
  game.Do("at-start network off");
  game.Restart();
  EXPECT_TRUE(tip());
}

struct BadLine : TestWithParam<const char*> {};

TEST_P(BadLine, KeepsNoNewPlayerOutAndLosesNothingWhenItHeals) {
  RunningGame game({.cloud = cloud, .atStart = {GetParam()}});
  ASSERT_TRUE(isPlaying(game));
  // Earned while the line is bad. The restart after it has healed must not put an older save from
  // the cloud in its place. More gold is fine, as the game may go on earning.
  game.Do("console add-gold 1000");
  const zeph::BigNum gold = game.Balance("SC");
  game.Do("at-start");
  game.Restart();
  EXPECT_GE(game.Balance("SC"), gold);
  // A bad line may raise faults, which are no matter of this test, so they are taken without a
  // look.
  game.TakeFaults();
}

// The ways in which a line can be bad: it is off, it gives no answer, its answer is too late for
// any test to see, or it is open and carries nothing.
INSTANTIATE_TEST_SUITE_P(Start, BadLine,
                         Values("network off", R"(sign-in {"isSilent": true})", R"(documents {"isSilent": true})",
                                R"(remote-config {"isSilent": true})", R"(geolocation {"delay": 1e9})",
                                R"(cloud {"delay": 1e9})", R"(cloud {"bytesPerSecond": 0})"));

TEST(Start, EndsQuietlyAtAnyMoment) {
  bool hasArrived = false;
  // Stops a fresh start after 0, 5, 10 and more frames, until one gets as far as a world. The
  // limit of 300 keeps a start that hangs from looping for ever, and hasArrived is checked at the
  // end so that such a start does not pass.
  for (int frames = 0; !hasArrived && frames < 300; frames += 5) {
    TemporaryFolder folder;
    {
      Host host(std::make_unique<VirtualClock>(),
                {folder.path(), assetFolders(), 1, {}, {}, {}, Loop::Background::InStep});
      for (int frame = 0; frame < frames; ++frame) host.loop().frame();
      hasArrived = host.activeWorld();
      // Leaves inside the block, so that the host is destroyed and has written what it will write
      // before its files are read.
      host.leave();
    }
    EXPECT_EQ(textOf(folder.path() / "crashes.jsonl"), "") << frames;
    EXPECT_THAT(textOf(folder.path() / "archive/zeph1.log"), Not(HasSubstr("ERROR"))) << frames;
  }
  EXPECT_TRUE(hasArrived);
}

TEST(Start, FindsTheSavesOfVersionsThatStoredNoIdAlsoWithoutANetwork) {
  RunningGame game;
  game.Do("console add-gold 1000");
  const zeph::BigNum gold = game.Balance("SC");
  ASSERT_EQ(game.Get<zeph::IZephIDManager>().ZephID(), "headless");
  // Neither the file with the id nor its digest in the preferences is left, and without a network
  // the cloud cannot help. The gold proves that the old saves were found, and no new game begun.
  fs::remove(game.Get<zeph::ZephIDStore>().GetZephIDStorePath());
  game.Get<Preferences>().clear();
  game.Do("at-start network off");
  game.Restart();
  EXPECT_GE(game.Balance("SC"), gold);
}

TEST(Start, SendsItsLogsAfterTwoMinutesInTheForeground) {
  TemporaryFolder folder;
  RunningGame game({.data = folder.path(), .build = BuildType::CustomerRelease, .watchesStart = true});
  // The sender waits until it knows a region. The test names one, so that nothing but the time in
  // the foreground holds the logs back.
  ofProject<CloudLogSender>(game).ProvideRegionExternally("eu-store/");
  game.Do("run 100");
  game.driver().host().pause(true);
  game.Do("run 100");
  game.driver().host().pause(false);
  const fs::path sent = folder.path() / "cloud/eu-store/auto-log-files/2026.01.05/1.0001";
  // 200 seconds have passed, but only 100 of them in the foreground. With 35 more it is 135,
  // beyond the two minutes.
  EXPECT_FALSE(fs::exists(sent));
  game.Do("run 35");
  EXPECT_TRUE(fs::exists(sent));
  EXPECT_EQ(ofProject<Preferences>(game).integer("sentAutoLog"), 1);
}

TEST(Start, SendsTheLogsThatAFailedDownloadHasLeft) {
  TemporaryFolder folder;
  RunningGame game({.data = folder.path()});
  // The mark that a failed download leaves. The next start sends the logs and sets it back to 0,
  // so that they go out once.
  game.Get<Preferences>().set("should-send-logs", 1);
  game.Restart();
  game.Do("run 1");
  EXPECT_TRUE(fs::exists(folder.path() / "cloud/eu-store/manifest-fail-logs/05.01.2026"));
  EXPECT_EQ(game.Get<Preferences>().integer("should-send-logs"), 0);
}

// Damaged and missing content

TEST(Start, FetchesADamagedBundleAgain) {
  TemporaryFolder folder;
  RunningGame game({.data = folder.path(), .cloud = cloud});
  fs::path scene;
  for (auto& file : fs::recursive_directory_iterator(folder.path() / "bundles"))
    if (file.path().string().ends_with("USWorld/scene.json")) scene = file.path();
  const std::string whole = textOf(scene);
  // Fails here if no scene was found, since textOf gives "" for an empty path as well.
  ASSERT_NE(whole, "");
  // Damages the file twice: emptied, and filled with blanks to its old length. The second would
  // pass a check that compares sizes alone.
  for (std::size_t blanks : {std::size_t(0), whole.size()}) {
    std::ofstream(scene) << std::string(blanks, ' ');
    game.Restart();
    EXPECT_TRUE(isPlaying(game));
    EXPECT_EQ(textOf(scene), whole);
  }
}

TEST(Start, FallsBackOnTheProgramsManifest) {
  TemporaryFolder folder;
  RunningGame game({.data = folder.path(), .cloud = cloud});
  for (auto& file : fs::directory_iterator(folder.path()))
    if (file.path().filename().string().starts_with("bundles-")) fs::resize_file(file.path(), 100);
  // Valid JSON with nothing in it. With the local files cut to 100 bytes too, neither the disk nor
  // the cloud has a usable manifest.
  folder.write("cloud/eu-store/packs/1.0001/c1/Linux/manifest.json", "{}");
  game.Restart();
  EXPECT_TRUE(isPlaying(game));
}

TEST(Start, SaysThatTheContentIsMissing) {
  TemporaryFolder folder;
  auto start = [&] {
    // The constructor itself throws, before a frame has run, as its one content folder does not
    // exist.
    Host host(std::make_unique<VirtualClock>(), {folder.path(), {folder.path() / "none"}, 1, {}, {}});
  };
  EXPECT_THAT(start, ThrowsMessage<CannotStart>(HasSubstr("files are not complete")));
}

TEST(Start, RefusesASecondGameOnOneDataFolder) {
  TemporaryFolder folder;
  RunningGame first({.data = folder.path()});
  auto second = [&] { DataFolderLock lock(folder.path()); };
  try {
    second();
    ADD_FAILURE() << "both would write there";
  } catch (const CannotStart& failure) {
    const auto& texts = ofProject<StringTables>(first);
    EXPECT_THAT(failure.told(texts), AllOf(HasSubstr("in its window"), HasSubstr(folder.path().string())));
  }
  // Quitting gives the folder free although the object first still lives, so the lock hangs on the
  // running game and not on the test's variable.
  first.Do("quit");
  EXPECT_NO_THROW(second());
}

// Reloads

TEST(Reload, FindsWhatStaysAsAtTheProgramsStartButWhatThePlayerHasMutedIsMute) {
  RunningGame game({.build = BuildType::CustomerRelease, .platform = Platform::Iphone, .watchesStart = true});
  game.Do("run 4");
  Mixer& mixer = ofProject<Mixer>(game);
  // Changes the stored setting and not the mixer. That the effects are mute afterwards shows that
  // the reload reads the setting anew, while the volume, the snapshot and the clock's scale go
  // back to their initial values.
  ofProject<Preferences>(game).set("SFX Enabled", 0);
  mixer.setParameter("WorldVolume", -80);
  mixer.fadeToSnapshot("ShowMusicOpen", 0);
  ofProject<Clock>(game).setScale(0.5);
  ofProject<zeph::SessionReloader>(game).ReloadSession().forget();
  game.Do("run 0.2");
  // The checks below belong to the middle of the reload. Once a world plays, it may have set the
  // mixer and the clock for itself.
  ASSERT_FALSE(isPlaying(game));
  EXPECT_EQ(mixer.parameter("EffectsVolume"), -80) << "also for the dialogs of the start";
  EXPECT_EQ(mixer.parameter("WorldVolume"), mixer.initialParameter("WorldVolume"));
  EXPECT_EQ(mixer.group("Show")->factor(), 0);
  EXPECT_EQ(ofProject<Clock>(game).scale(), 1);
}

TEST(Reload, TryAgainKeepsWhatWasNotSavedYet) {
  RunningGame game({.cloud = cloud});
  game.Do("run 3.8");
  game.Do("console add-gold 1000");
  const zeph::BigNum gold = game.Balance("SC");
  // Raises the error whose dialog offers the button. The reload behind it must carry over the gold
  // that was added just before.
  game.Do("error 1");
  game.Do("run 0.5");
  game.Tap("crash/Panel/Body/Button");
  EXPECT_TRUE(isPlaying(game));
  EXPECT_GE(game.Balance("SC"), gold);
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("[1]")));
}

TEST(Reload, LeavesNothingBehind) {
  RunningGame game({.cloud = cloud});
  // Reloads once and returns the list of loaded assets as text, so that two rounds can be compared
  // as a whole.
  auto reload = [&] {
    ofProject<zeph::SessionReloader>(game).ReloadSession().forget();
    game.Do("run 0");
    game.Do("signals");
    game.Do("sounds");
    return toJson(game.Do("assets"));
  };
  // Fills the pool before anything is measured, or its growth would look like memory that a reload
  // has left behind.
  fillTheLogsPool(ofProject<zeph::IZephLogger>(game));
  // The first reload sets the measure, since it may still fill what is then kept. The 49 after it
  // must show the same assets and stay within memoryNoise of its bytes.
  const std::string assets = reload();
  const std::size_t bytes = bytesInUse();
  for (int again = 1; again < 50; ++again) ASSERT_EQ(reload(), assets) << again;
  EXPECT_TRUE(isPlaying(game));
  RecordProperty("grown", int(bytesInUse() - bytes));
  EXPECT_LE(bytesInUse(), bytes + memoryNoise) << "after the first: " << bytes;
}

}  // namespace
