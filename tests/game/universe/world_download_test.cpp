// A world that the program does not carry: its data and its bundle come from the cloud.
#include <cstdlib>
#include <fstream>
#include <regex>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/world_bundles_manager.hpp"
#include "support/full_disk.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

using namespace ladle;
using namespace testing;
namespace fs = std::filesystem;

namespace {

/// The game with a second world, packed as the build would. The program has none of that world's data.
struct PackedWorlds : TemporaryFolder {
  PackedWorlds() {
    // Needed only while packing, since the packed folder keeps what is made from it.
    const SecondWorld second;
    std::string command = "'" + (packedFolder().parent_path() / "bin/pack").string() + "'";
    // The first folder receives the result, and the ones after it are the sources. The quotes keep
    // paths with spaces in one piece for the shell.
    std::vector folders{path(), second.path()};
    for (auto& folder : assetFolders()) folders.push_back(folder);
    for (auto& folder : folders) command += " '" + folder.string() + "'";
    if (std::system(command.c_str()) != 0) throw std::runtime_error("cannot pack");
    // Removed after packing, so the cloud still has the data and the program has to fetch it.
    fs::remove_all(path() / "carried/Data/ItalyWorld");
  }
};

struct WorldDownload : Test {
  static const fs::path& Packed() {
    // Packing is slow, so it happens once, at the first use, and the tests share the result. It
    // must therefore stay unchanged: whatever a test spoils or loses is in its own data folder.
    static const PackedWorlds packed;
    return packed.path();
  }
  JsonNode Do(const std::string& command) {
    JsonNode answer = JsonNode::parse(driver.answer(command));
    EXPECT_TRUE(answer["ok"].truth()) << command << ": " << answer["error"].text();
    return answer;
  }
  std::string Text(const std::string& key) { return std::string(Do("text " + key)["text"].text()); }
  std::string Where() { return driver.world().WorldIdentifier(); }
  /// The cloud's files with `part` in their path are cut, or changed if there is a pattern.
  void Spoil(const std::string& part, const char* pattern, const char* replacement) {
    // Reads the packed files and writes the spoilt ones under the same relative path into the data
    // folder. Without a pattern the whole content gives way to a broken piece of JSON.
    for (auto& file : fs::recursive_directory_iterator(Packed() / "cloud")) {
      const std::string address = file.path().lexically_relative(Packed()).string();
      if (!file.is_regular_file() || address.find(part) == std::string::npos) continue;
      std::ifstream stream(file.path());
      const std::string whole(std::istreambuf_iterator(stream), {});
      // The data folder's cloud lies over the packed one.
      data.write(address, pattern ? std::regex_replace(whole, std::regex(pattern), replacement) : "{\"cut");
    }
  }

  // Declared before the driver, so the folder is there when the game starts and outlives it.
  TemporaryFolder data;
  Driver driver{{.data = data.path(),
                 .content = {Packed() / "carried"},
                 .cloud = Packed() / "cloud",
                 .tutorials = Tutorials::Off,
                 .atStart = {"network off"}}};  // so he has only the program's manifest
};

TEST_F(WorldDownload, HappensOnceAndLastsWithoutANetwork) {
  Do("network mobile");
  // The delay keeps the download going at 3 seconds, when the text of the transition is read.
  Do(R"(cloud {"delay": 1})");
  Do("console switch-world ItalyWorld");
  Do("run 3");
  EXPECT_THAT(Text("transition"), AllOf(HasSubstr("Downloading"), HasSubstr("mobile data")));
  Do("run 15");
  EXPECT_EQ(Where(), "ItalyWorld");

  Do("away 10");
  EXPECT_EQ(Where(), "ItalyWorld");
  for (std::string world : {"USWorld", "ItalyWorld"}) {
    Do("console switch-world " + world);
    Do("run 2");
    EXPECT_EQ(Where(), world);
  }
  EXPECT_THAT(driver.takeErrors(), IsEmpty());
}

TEST_F(WorldDownload, LostOfflineLeadsToARestaurantThatIsThere) {
  // Each kind of file is lost on its own, and the second pass has to download again what the first
  // one emptied.
  for (std::string lost : {"bundles", "vrs"}) {
    Do("network wifi");
    Do("console switch-world ItalyWorld");
    Do("run 5");
    ASSERT_EQ(Where(), "ItalyWorld");
    // Opening at the very time of closing means that no absence plays into the result.
    const Utc now = driver.close();
    for (auto& file : fs::recursive_directory_iterator(data.path() / lost))  // as a power cut may leave them
      if (file.is_regular_file() && file.path().string().find("ItalyWorld") != std::string::npos)
        fs::resize_file(file, 0);
    driver.open(now);
    EXPECT_EQ(Where(), "USWorld") << lost;
    Do("run 1");
    EXPECT_THAT(Text("Message"), HasSubstr("Nothing is lost")) << lost;
    Do("tap Body/Button");
    // The emptied files may leave errors, which are taken here so that they do not reach the next
    // pass.
    driver.takeErrors();
  }
}

TEST_F(WorldDownload, IsNotWaitedForAtAStartWhereAnotherRestaurantIsThere) {
  Do("network wifi");
  for (std::string world : {"JapanWorld", "ItalyWorld"}) {
    Do("console switch-world " + world);
    Do("run 5");
    ASSERT_EQ(Where(), world);
  }
  const Utc now = driver.close();
  // Both the last world and the one before it lose their bundles, so what remains is the
  // restaurant he started with.
  for (std::string lost : {"JapanWorld", "ItalyWorld"})
    for (auto& bundle : fs::directory_iterator(data.path() / "bundles"))
      if (bundle.path().filename().string().starts_with(lost)) fs::remove_all(bundle);
  driver.open(now);
  EXPECT_EQ(Where(), "USWorld");
  // The time shown includes the start, so a start that waited for the download would go beyond it.
  EXPECT_LT(Do("run 1")["now"].number(), 10);
}

TEST_F(WorldDownload, OutlastsMomentsWithoutANetwork) {
  Do("network wifi");
  // Slow enough that the download is still under way at both interruptions, one of them almost at
  // once and one after 3 seconds.
  Do(R"(cloud {"bytesPerSecond": 100000})");
  Do("console switch-world ItalyWorld");
  for (const char* later : {"run 0.1", "run 3"}) {
    Do(later);
    Do("network off");
    Do("run 5");
    Do("network mobile");
  }
  // From here the speed no longer matters; the test asks whether the journey survived, not how
  // long it took.
  Do(R"(cloud {"bytesPerSecond": 100000000})");
  Do("run 10");
  EXPECT_EQ(Where(), "ItalyWorld");
  driver.takeErrors();
}

TEST_F(WorldDownload, OutlastsALineThatIsBadNowAndThen) {
  Do("network mobile");
  Do("console trigger-event-world");
  for (const char* wait : {"run 2", "run 5"}) {
    Do(wait);
    Do("console hurry-event-worlds");
  }
  Do("run 5");
  for (const char* journey : {"tap EventWorldPopup/Panel/Body/Go", "console switch-world ItalyWorld"}) {
    Do(journey);
    // A round brings up to 1.5 MB in its 5 good seconds and only 22 KB in the 22 bad ones. The
    // journey must not be given up in a bad stretch, though it is much longer than the good one.
    for (int bad = 0; bad < 4; ++bad) {
      Do(R"(cloud {"bytesPerSecond": 300000})");
      Do("run 5");
      Do(R"(cloud {"bytesPerSecond": 1000})");
      Do("run 22");
    }
    Do(R"(cloud {"bytesPerSecond": 100000000})");
    Do("run 10");
  }
  EXPECT_TRUE(driver.container().get<universe::IWorldBundlesManager>().WorldIsFullyLoaded("PRWorld"));
  EXPECT_EQ(Where(), "ItalyWorld");
  driver.takeErrors();
}

TEST_F(WorldDownload, GoesBeforeWhatComesInTheBackground) {
  Do("network wifi");
  Do("console switch-world ItalyWorld");
  Do("run 5");
  Do(R"(cloud {"bytesPerSecond": 1000000})");
  // This is the download in the background, begun a second before the journey that must overtake
  // it.
  auto ahead = driver.container().get<universe::IWorldBundlesManager>().EnsureBundlesOfWorld("PRWorld", {});
  Do("run 1");
  Do("console switch-world JapanWorld");
  Do("run 15");
  EXPECT_EQ(Where(), "JapanWorld");
  // Japan has arrived while the earlier request is still open, which shows that it had to stand
  // back. The next 15 seconds show that it was only delayed and not dropped.
  EXPECT_FALSE(ahead->IsComplete());
  Do("run 15");
  EXPECT_TRUE(ahead->Success());
}

TEST_F(WorldDownload, OfAnEventComesAlsoOverALineThatIsTooSlowForAJourney) {
  Do("network wifi");
  // In 75 seconds this brings about 600 KB. Nobody stands waiting in front of a screen for an
  // event world, so slowness alone must not end its download.
  Do(R"(cloud {"bytesPerSecond": 8000})");
  Do("console trigger-event-world");
  Do("run 1");
  Do("console hurry-event-worlds");
  Do("run 75");
  Do(R"(cloud {"bytesPerSecond": 100000000})");
  Do("run 5");
  EXPECT_TRUE(driver.container().get<universe::IWorldBundlesManager>().WorldIsFullyLoaded("PRWorld"));
}

TEST_F(WorldDownload, EndsOnlyWithTheLastWhoWaitsForIt) {
  Do("network wifi");
  Do(R"(cloud {"bytesPerSecond": 100000})");
  Do("console switch-world ItalyWorld");
  Do("run 2");
  // Joins the download that the journey has begun, so two now wait for the same bundles.
  auto ahead = driver.container().get<universe::IWorldBundlesManager>().EnsureBundlesOfWorld("ItalyWorld", {});
  // Gives up one of the two shares, and the download goes on for the other. The second call gives
  // up the last share and ends it with the code for a cancelled one.
  ahead->Cancel();
  Do("run 1");
  EXPECT_FALSE(ahead->IsComplete());
  ahead->Cancel();
  Do("run 1");
  EXPECT_EQ(ahead->ErrorCode(), BundleErrorCode::Cancelled);
  driver.takeErrors();
}

TEST_F(WorldDownload, MakesNoFaultOfAnswersThatNobodyWaitsForAnyMore) {
  Do("network wifi");
  Do(R"(cloud {"delay": 5})");
  Do(R"(documents {"delay": 5})");
  Do("console switch-world ItalyWorld");
  Do("run 3");
  // Cut off after 3 seconds, while the answers need 5, so they are still on their way when the
  // journey fails. The long run after it lets them arrive with nobody waiting.
  Do("network off");
  Do("run 25");
  EXPECT_EQ(Text("Body/Code"), "[Error Code 130]");
  EXPECT_THAT(driver.takeErrors(), Each(Not(HasSubstr("while running a task"))));
}

TEST_F(WorldDownload, BlamesAFullDiskAndNotTheNetwork) {
  Do("network wifi");
  // No room for the list of bundles, and none for the bundle.
  const rlim_t list = fs::file_size(Packed() / "carried/bundles/manifest.json");
  // Half the list's size stops the list itself. One byte more than the list lets it through and
  // stops the bundle, which has to be larger than the list for this to work.
  for (rlim_t room : {list / 2, list + 1}) {
    {
      // The limit ends with this block, so the way back and the later journey can write again.
      const FullDiskAt full(room);
      Do("console switch-world ItalyWorld");
      Do("run 5");
    }
    EXPECT_EQ(Text("Body/Code"), "[Error Code 153]") << room;
    Do("network off");
    Do("tap Body/Button");
    Do("run 1");
    Do("network wifi");
  }
  Do("console switch-world ItalyWorld");
  Do("run 3");
  EXPECT_EQ(Where(), "ItalyWorld");
}

TEST_F(WorldDownload, MakesDoWithTheSharedBundlesThatAreThere) {
  // Every bundle whose name does not begin with Italy gets four zeros at the start of its hash, so
  // the cloud's list asks for versions that the cloud does not have. In the replacement $01 is the
  // first group, written with two digits because the zeros follow it directly; $10000 could be
  // read as group 10.
  Spoil("manifest.json", R"re(("name": "(?!Italy)[^"]*",[^{}]*?"hash": ")\w{4})re",
        "$010000");  // newer ones never come
  Do("network wifi");
  Do("console switch-world ItalyWorld");
  Do("run 5");
  EXPECT_EQ(Where(), "ItalyWorld");
  Do("away 10");
  EXPECT_EQ(Where(), "ItalyWorld");
}

// One way for a download to fail, with the code that the player is shown. The commands in before
// run once the network is on. The last three go to Spoil: no spoilt part leaves the files alone,
// and no pattern cuts them.
struct Trouble {
  const char *name, *code;
  std::vector<std::string> before{};
  const char *spoilt = nullptr, *pattern = nullptr, *replacement = "";
};
struct FailedDownload : WorldDownload, WithParamInterface<Trouble> {};

// A list that cannot be read gives 130, like having no network, while a readable list without the
// world's group gives 131. A broken bundle gives 124, and broken data 128, whether its manifest or
// its content is hit. The names become part of the test names, so they may hold letters and digits
// only.
INSTANTIATE_TEST_SUITE_P(
    World, FailedDownload,
    Values(Trouble{"NoNetwork", "130", {"network off"}}, Trouble{"SilentCloud", "130", {R"(cloud {"delay": 1e9})"}},
           Trouble{"AFewBytesASecond", "130", {R"(cloud {"bytesPerSecond": 5})"}},
           Trouble{"BrokenBundleManifest", "130", {}, "manifest.json"},
           Trouble{"NotAmongTheBundles", "131", {}, "manifest.json", R"("group": "Italy)", R"("group": "Other)"},
           Trouble{"BrokenBundle", "124", {}, "ItalyWorld.bundle"},
           Trouble{"BrokenDataManifest", "128", {}, "ItalyWorld-"}, Trouble{"BrokenData", "128", {}, "ItalyWorld/ec/"}),
    [](auto& info) { return info.param.name; });

TEST_P(FailedDownload, ShowsItsCodeAndSucceedsAtTheNextTry) {
  const Trouble& trouble = GetParam();
  if (trouble.spoilt) Spoil(trouble.spoilt, trouble.pattern, trouble.replacement);
  Do("network wifi");
  for (auto& command : trouble.before) Do(command);
  Do("console switch-world ItalyWorld");
  // A spoilt file is noticed as soon as it arrives, but a silent or very slow cloud has to be
  // waited for until the game gives up.
  Do(trouble.spoilt ? "run 3" : "run 25");
  EXPECT_EQ(Text("Body/Code"), "[Error Code " + std::string(trouble.code) + "]");
  EXPECT_EQ(Text("Body/Button"), "Go back");
  EXPECT_EQ(Where(), "USWorld");

  // Takes the spoilt files away, so that the packed ones beneath them count again. Where nothing
  // was spoilt there is nothing to remove, and that is no error.
  fs::remove_all(data.path() / "cloud/eu-store");
  Do("network wifi");
  // Undoes the delay and the slowness that some of the cases have set.
  Do(R"(cloud {"delay": 0, "bytesPerSecond": 1e8})");
  Do("tap Body/Button");
  Do("run 1");
  // The button only closes the message, and the journey has to be asked for again.
  EXPECT_EQ(Where(), "USWorld");
  Do("console switch-world ItalyWorld");
  Do("run 3");
  EXPECT_EQ(Where(), "ItalyWorld");
}

}  // namespace
