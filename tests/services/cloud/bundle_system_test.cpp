/*
 * Runs the bundle system against a cloud that is a folder on the disk, over a line whose speed,
 * delay and failures each test sets. pack() writes a version into that folder, open() builds the
 * system anew over the same device folder, as a start of the program does, and initialize() and
 * ensure() fetch the manifest and a group while frames run. What one session leaves on the device
 * is what the next one finds. The price of the soup tells which version is in use.
 */
#include "engine/bundles/bundle_system.hpp"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/device/device.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "support/full_disk.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::Pair;
using Code = BundleErrorCode;

namespace {

struct Dish {
  int price = 0;
  DESCRIBED(Dish);
};
FIELDS(Dish, price)

/// Everything a device and its cloud have, with content of one version packed.
struct Bundles : testing::Test {
  Bundles() {
    console::setEcho(console::Echo::Off);
    // Background work is done within the call, so the outcome depends on frames and not on
    // threads.
    loop.setBackground(Loop::Background::InStep);
    pack("1", 5);
    // Opened but not initialized: tests do that themselves, after they have set up the line, the
    // device or the version.
    open();
  }
  ~Bundles() override { console::setEcho(console::Echo::All); }

  void pack(const std::string& version, int price) {
    authored.write("dishes/soup.json", "{\"price\": " + std::to_string(price) + "}");
    // The same in each version, unlike the soup and the tune.
    authored.write("scenes/Room.json", R"({"children": {"Table": {}}})");
    // 300000 times one digit, '5' for a price of 5. The size sets how long a download takes, and
    // the first character tells the version.
    authored.write("big/tune.wav", std::string(300000, char('0' + price)));
    Content content({authored.path()});
    packBundles(content,
                {{"World", "dishes", "dishes/soup.json", "soup"},
                 {"World", "rooms", "scenes/Room.json", "Room"},
                 {"Big", "big", "big/tune.wav", "tune"}},
                cloud.path() / "eu/packs" / version / "Linux");
  }
  /// The program starts.
  void open() {
    // The system refers to the content, makers and prefabs that are replaced below, so it has to
    // go first.
    system = nullptr;
    content = std::make_unique<Content>();
    makers = std::make_unique<AssetMakers>(*content);
    prefabs = std::make_unique<Prefabs>(*content);
    system = makeOwned<BundleSystem>(
        BundleSystem::Ground{*content, *prefabs, stage, *makers, &storage, &device, cache, data.path() / "carried"});
    // Reads the fixture's member when asked, so a test can move on to another version without
    // opening anew.
    system->setVersion([this] { return version; });
    system->setHosting(
        [this](std::string target, std::string, std::string version, std::string file, std::string bucket) {
          // Has to match the folder that pack() writes to, as in eu/packs/1/Linux/big.bundle.
          return storage.downloadAddress(bucket, bucket + "/packs/" + version + "/" + target + "/" + file);
        });
  }
  // Gives up after 1000 frames, almost 17 seconds of the clock. Whatever takes longer needs
  // loop.run() instead.
  std::shared_ptr<BundleOperation> finish(std::shared_ptr<BundleOperation> operation) {
    for (int i = 0; i < 1000 && !operation->isDone; ++i) loop.frame();
    EXPECT_TRUE(operation->isDone);
    return operation;
  }
  Code initialize() { return finish(system->initialize({}, "eu", BundleSystem::Reload::Yes))->error; }
  Code ensure(const char* group) { return finish(system->ensure({group}, {}))->error; }
  // Looks only at what can be loaded at once; -1 means that there is no soup yet.
  int price() {
    auto soup = system->loadNow(assetKind<Dish>(), "soup");
    return soup.empty() ? -1 : static_cast<const Dish*>(soup.front().get())->price;
  }

  // The order of these members matters: `cache` and `storage` are built from the folders and the
  // device above them, and the system comes last so that it is destroyed first.
  TemporaryFolder authored, cloud, data;
  std::filesystem::path cache = data.path();
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  HeadlessDevice device;
  CloudStorage storage{{cloud.path()}, device};
  std::string version = "1";
  std::unique_ptr<Content> content;
  std::unique_ptr<AssetMakers> makers;
  std::unique_ptr<Prefabs> prefabs;
  Owned<BundleSystem> system;
};

TEST_F(Bundles, AGroupIsFetchedOnceAndLoaded) {
  EXPECT_EQ(ensure("World"), Code::NotInitialized);
  EXPECT_EQ(initialize(), Code::Success);
  EXPECT_EQ(system->manifest(), BundleSystem::Manifest::Remote);
  EXPECT_EQ(system->ensure({"Nowhere"}, {})->error, Code::GroupNotExistInManifest) << "at once";
  EXPECT_EQ(price(), -1) << "not on the device yet";

  storage.line().delay = 0.1;
  std::vector<std::string> fetched;
  auto tell = [&](int result, float time, const std::string& bundle, const std::string& group) {
    EXPECT_GE(time, 0.1f);
    fetched.push_back(std::to_string(result) + bundle + group);
  };
  EXPECT_EQ(finish(system->ensure({"World"}, tell))->error, Code::Success);
  EXPECT_EQ(finish(system->ensure({"World"}, tell))->error, Code::Success);
  // Each bundle is told once, with result 0: the second call found the group there and fetched
  // nothing.
  EXPECT_THAT(fetched, ElementsAre("0dishesWorld", "0roomsWorld"));
  EXPECT_TRUE(system->isLoaded("World"));
  EXPECT_EQ(price(), 5);

  // From here on there is no network. The kept manifest and the fetched group still serve, while
  // "Big" was never fetched and cannot be.
  device.setReachability(Reachability::None);
  open();
  EXPECT_EQ(initialize(), Code::Success);
  EXPECT_EQ(system->manifest(), BundleSystem::Manifest::Kept);
  EXPECT_TRUE(system->isOnlyDownloaded("World"));
  EXPECT_EQ(ensure("World"), Code::Success);
  EXPECT_EQ(price(), 5);
  EXPECT_EQ(ensure("Big"), Code::CantAccessToURL);
}

TEST_F(Bundles, WhatIsCutOffGoesOnWhereItWas) {
  initialize();
  storage.line().bytesPerSecond = 300000;
  storage.line().bytesUntilCut = 200000;
  auto cut = system->ensure({"Big"}, {});
  // 0.4 seconds at 300000 bytes a second bring about 120000 of some 300000 bytes, a progress near
  // 0.4.
  loop.run(0.4);
  EXPECT_GT(cut->progress, 0.2f);
  EXPECT_LT(cut->progress, 0.5f);
  EXPECT_EQ(finish(cut)->error, Code::NetworkError);
  EXPECT_EQ(system->amounts("Big").fetchedBytes, 200000);
  EXPECT_EQ(system->amounts("Big").fetchedBundles, 0);

  double start = loop.clock().time();
  EXPECT_EQ(ensure("Big"), Code::Success);
  // The missing 100000 bytes take a third of a second; a download from the start would take a
  // whole one.
  EXPECT_LT(loop.clock().time() - start, 0.5);
  EXPECT_EQ(std::filesystem::file_size(content->file("big/tune.wav")), 300000u);
}

TEST_F(Bundles, ALineThatIsAsGoodAsDeadEndsADownloadAndASlowOneDoesNot) {
  initialize();
  storage.line().bytesPerSecond = 100;
  auto dead = system->ensure({"Big"}, {});
  // 22 seconds at this pace bring about 2200 bytes, and by then the download has been given up.
  // What has come is kept for the next try.
  loop.run(22);
  EXPECT_EQ(dead->error, Code::NetworkError);
  EXPECT_GT(system->amounts("Big").fetchedBytes, 1000);
  storage.line().bytesPerSecond = 1000;
  auto slow = system->ensure({"Big"}, {});
  // 300000 bytes at 1000 a second take 300 seconds, less the few that were there already: not done
  // after 290, done after 310.
  loop.run(290);
  EXPECT_FALSE(slow->isDone);
  loop.run(20);
  EXPECT_EQ(slow->error, Code::Success);
}

TEST_F(Bundles, WhatThePlayerWaitsForGoesFirst) {
  initialize();
  storage.line().bytesPerSecond = 10'000;  // half a minute for the big one
  std::vector<int> results;
  auto big = system->ensure({"Big"}, [&](int result, auto...) { results.push_back(result); });
  loop.run(10);
  auto world = system->ensure({"World"}, {});
  // After 15 seconds the big one is only half done, and "World" stands behind it in the queue.
  loop.run(5);
  EXPECT_FALSE(world->isDone) << "nobody waits for it";
  system->putFirst("World");
  loop.run(0.5);
  EXPECT_EQ(world->error, Code::Success);

  // Takes the manifest along with the bundles, which is why initialize() has to follow.
  system->clearCache();
  results.clear();
  EXPECT_EQ(initialize(), Code::Success);
  big = system->ensure({"Big"}, [&](int result, auto...) { results.push_back(result); });
  loop.run(10);
  system->putFirst("Big");  // he travels to the very restaurant that is on its way
  world = system->ensure({"World"}, {});
  // 29 seconds in all, just short of the 30 that the big one needs. Had putFirst() begun it anew,
  // the 3 seconds after this would not be enough.
  loop.run(19);
  EXPECT_FALSE(big->isDone || world->isDone);
  loop.run(3);
  EXPECT_EQ(big->error, Code::Success);
  EXPECT_EQ(world->error, Code::Success);
  EXPECT_THAT(results, ElementsAre(0)) << "an interruption is no failure";
}

TEST_F(Bundles, SavesKeepTheRoomThatTheyNeed) {
  // 8 MiB stay free for saves, the tune counts twice, packed and unpacked, and 1000 bytes are to
  // spare: 8989608 in all.
  constexpr std::int64_t size = 300000, enough = (8 << 20) + 2 * size + 1000;
  auto left = [this] {
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::directory_iterator(data.path() / "bundles"))
      names.push_back(entry.path().extension());
    return names;
  };
  initialize();
  // left() walks this folder and would throw if it were not there, as the first call fetches
  // nothing.
  std::filesystem::create_directories(data.path() / "bundles");
  device.setFreeRoom(enough - size);
  EXPECT_EQ(ensure("Big"), Code::BundleNotFound) << "it would fit packed, but not unpacked";
  EXPECT_THAT(left(), ElementsAre());

  device.setFreeRoom(enough);
  storage.line().bytesPerSecond = 300000;
  auto overtaken = system->ensure({"Big"}, {});
  // Half a second brings half of the tune, so there is a part on the disk when the room runs out.
  loop.run(0.5);
  EXPECT_THAT(left(), ElementsAre(".part"));
  device.setFreeRoom(enough - size);  // somebody else fills the disk
  EXPECT_EQ(finish(overtaken)->error, Code::BundleNotFound);
  EXPECT_THAT(left(), ElementsAre());

  // What a run has left that was cut off, or an older program.
  for (bool hasRoom : {true, false}) {
    // Opening alone has to tidy up. A folder that is half unpacked goes in either case; a half
    // download stays to be continued, unless the disk has no room.
    data.write("bundles/big-1.new/tune.wav", "half");
    data.write("bundles/big-1.part", "half");
    device.setFreeRoom(hasRoom ? enough : 0);
    open();
    EXPECT_EQ(left(), hasRoom ? std::vector<std::string>{".part"} : std::vector<std::string>()) << hasRoom;
  }
}

TEST_F(Bundles, ADiskThatIsFullAllTheSameKeepsNoHalfDownload) {
  initialize();
  {
    // The limit lies below the 300000 bytes of the tune, so the writing breaks off on the way. The
    // end of the scope lifts it for the second try.
    const FullDiskAt full(200000);
    EXPECT_EQ(ensure("Big"), Code::BundleNotFound);
  }
  EXPECT_TRUE(std::filesystem::is_empty(data.path() / "bundles"));
  EXPECT_EQ(ensure("Big"), Code::Success);
}

TEST_F(Bundles, FailuresAreCleanAndCanBeTriedAgain) {
  storage.line().isDown = true;
  EXPECT_EQ(initialize(), Code::CantAccessToURL);
  storage.line().isDown = false;
  EXPECT_EQ(initialize(), Code::Success);

  auto file = cloud.path() / "eu/packs/1/Linux/big.bundle";
  // Changes one byte and leaves the size as it was, so only a check of the content can notice.
  // Writing "5" there, further down, restores the digit of the tune.
  std::fstream(file, std::ios::binary | std::ios::in | std::ios::out).seekp(5000) << "?";
  EXPECT_EQ(ensure("Big"), Code::NetworkError) << "damaged";
  std::fstream(file, std::ios::binary | std::ios::in | std::ios::out).seekp(5000) << "5";
  // The tune now takes about 0.3 seconds, so the download is still under way when it is cancelled.
  storage.line().bytesPerSecond = 1e6;
  auto stopped = system->ensure({"Big"}, {});
  stopped->stop.cancel();
  EXPECT_EQ(finish(stopped)->error, Code::Cancelled);
  EXPECT_EQ(ensure("Big"), Code::Success);

  std::ofstream(cloud.path() / "eu/packs/1/Linux/manifest.json") << "{";
  // With the kept manifest gone there is nothing to fall back on, and the broken one has to be
  // reported.
  std::filesystem::remove(data.path() / "bundles-1.json");
  open();
  EXPECT_EQ(initialize(), Code::ManifestParseError);
}

TEST_F(Bundles, ANewVersionTakesThePlaceOfTheOld) {
  initialize();
  ensure("World");
  EXPECT_EQ(price(), 5);
  pack("2", 7);
  version = "2";
  // There is no open() in between: the same system takes up the new version.
  EXPECT_EQ(initialize(), Code::Success);
  EXPECT_EQ(price(), 7);
  system->reset();
  EXPECT_EQ(content->text("dishes/soup.json"), std::nullopt);
  EXPECT_EQ(initialize(), Code::Success);
  int kept = 0;
  // After reset() and another start, only one folder for the dishes may be left of the two
  // versions.
  for (auto& entry : std::filesystem::directory_iterator(data.path() / "bundles"))
    kept += entry.path().filename().string().starts_with("dishes");
  EXPECT_EQ(kept, 1);
}

TEST_F(Bundles, AForerunnerServesUntilItsSuccessorHasCome) {
  // The forerunner is either what an earlier session fetched or what was carried along with the
  // program.
  for (bool isCarried : {false, true}) {
    version = "1";
    open();
    if (isCarried) {  // a device that has nothing of its own yet
      system->clearCache();
      std::filesystem::copy(cloud.path() / "eu/packs/1/Linux", data.path() / "carried");
    } else {
      initialize();
      ensure("World");
    }
    pack("2", 7);
    version = "2";
    // First the new manifest arrives but none of its bundles, then not even the manifest. The old
    // soup at 5 has to serve both times.
    for (bool isManifestNew : {true, false}) {
      open();
      storage.line().isDown = !isManifestNew;
      EXPECT_EQ(initialize(), Code::Success);
      storage.line().isDown = true;
      EXPECT_TRUE(system->isOnlyDownloaded("World"));
      EXPECT_EQ(ensure("World"), Code::Success);
      EXPECT_TRUE(system->isLoaded("World"));
      EXPECT_EQ(price(), 5);
    }
    // With the line back, the same calls bring the new version.
    storage.line().isDown = false;
    open();
    initialize();
    EXPECT_EQ(ensure("World"), Code::Success);
    EXPECT_EQ(price(), 7);
  }
}

TEST_F(Bundles, ASlowLineKeepsNobodyWaitingForWhatIsThereInAnOlderVersion) {
  auto tune = [this] { return content->text("big/tune.wav").value_or("?").front(); };
  auto start = [&](const char* newest) {
    version = newest;
    open();
    const double begin = loop.clock().time();
    EXPECT_EQ(initialize(), Code::Success);
    EXPECT_EQ(ensure("Big"), Code::Success);
    // Fetching the tune at the slow pace takes 30 seconds, so staying below 16 shows that nobody
    // waited for it.
    EXPECT_LT(loop.clock().time() - begin, 16);
  };
  pack("1/a", 5);
  pack("1/b", 7);
  start("1/a");
  storage.line().bytesPerSecond = 10'000;
  // The first start serves the old tune and fetches the new one meanwhile, 40 seconds for the 30
  // that it needs. The second start finds it there.
  for (char expected : {'5', '7'}) {
    start("1/b");
    EXPECT_EQ(tune(), expected);
    loop.run(10);  // the rest comes in the background, and gives way to whoever waits
    EXPECT_EQ(ensure("World"), Code::Success);
    loop.run(30);
    EXPECT_EQ(tune(), expected) << "nothing changes in the midst of a session";
  }
  pack("1/c", 9);
  storage.line().bytesPerSecond = 10;  // the manifest alone takes too long
  start("1/c");
  // The kept manifest is that of 1/b, whose tune has come in full, hence the 7.
  EXPECT_EQ(system->manifest(), BundleSystem::Manifest::Kept);
  EXPECT_EQ(tune(), '7');
}

TEST_F(Bundles, AFileOnTheServerTakesNoMoreThanWasAnnounced) {
  auto largest = [this] {
    std::uintmax_t size = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(data.path()))
      if (entry.is_regular_file()) size = std::max(size, entry.file_size());
    return size;
  };
  initialize();
  // Far more than the manifest announced for this bundle. The download has to stop there and not
  // fill the device.
  std::filesystem::resize_file(cloud.path() / "eu/packs/1/Linux/big.bundle", 50'000'000);
  EXPECT_EQ(ensure("Big"), Code::NetworkError);
  std::filesystem::resize_file(cloud.path() / "eu/packs/1/Linux/manifest.json", 50'000'000);
  open();
  EXPECT_EQ(initialize(), Code::Success) << "with the one that it has kept";
  // Neither of the two swollen files may have left anything large behind, not even in part.
  EXPECT_LT(largest(), 10'000u);
}

TEST_F(Bundles, AnOlderVersionStaysWhileTheNewOneIsDamaged) {
  initialize();
  ensure("World");
  pack("2", 7);
  version = "2";
  open();
  initialize();
  ensure("World");
  // The emptied file has to be noticed at the next start, and version 1 must not have been deleted
  // when version 2 came.
  std::filesystem::resize_file(content->file("dishes/soup.json"), 0);  // as a power cut may leave it
  open();
  initialize();
  storage.line().isDown = true;
  EXPECT_EQ(ensure("World"), Code::Success);
  EXPECT_EQ(price(), 5);
}

TEST_F(Bundles, AGroupThatAReleaseHasLostStaysWithThoseWhoHaveIt) {
  // Sets the fixture's version and packs it in one go.
  pack(version = "1/a", 5);
  open();
  initialize();
  ensure("World");
  for (const char* released :
       {"1/a", "1/b", "1/b"}) {  // in the same version, in a new one, and at the start after that
    version = released;
    std::filesystem::create_directories(cloud.path() / "eu/packs" / version / "Linux");
    // A release that knows neither "World" nor "Big". The device has fetched the first and goes on
    // with it; the second it never had.
    std::ofstream(cloud.path() / "eu/packs" / version / "Linux/manifest.json")
        << R"({"bundles": [{"name": "new", "group": "New", "file": "new.bundle", "size": 1, "hash": "0"}]})";
    open();
    initialize();
    EXPECT_EQ(ensure("World"), Code::Success);
    EXPECT_EQ(price(), 5);
    EXPECT_EQ(ensure("Big"), Code::GroupNotExistInManifest) << "he has never had it";
  }
}

TEST_F(Bundles, OnlyWhatLiesNowhereElseIsLostToARelease) {
  struct Case {
    const char* slip;
    std::vector<BundledFile> files;
    int price;
  };
  const BundledFile dishes{"World", "dishes", "dishes/soup.json", "soup"},
      rooms{"World", "rooms", "scenes/Room.json", "Room"};
  // `price` tells who serves the soup: 7 is the new release, 5 the old group, which stays because
  // no group in the new one has its name.
  const Case cases[] = {
      {"a part of a group", {dishes}, 7},
      {"a group that is called otherwise",
       {{"Wrold", "dishes", dishes.file, "soup"}, {"Wrold", "rooms", rooms.file, "Room"}},
       5},
      {"none: one bundle has another group now", {{"Big", "dishes", dishes.file, "soup"}, rooms}, 7},
      {"none: one bundle has another name now", {{"World", "food", dishes.file, "soup"}, rooms}, 7},
  };
  for (bool isCarried : {false, true})
    for (const Case& c : cases) {
      SCOPED_TRACE(std::string(c.slip) + (isCarried ? ", carried" : ", fetched"));
      pack(version = "1/a", 5);
      open();
      system->clearCache();
      std::filesystem::remove_all(data.path() / "carried");
      if (isCarried) std::filesystem::copy(cloud.path() / "eu/packs/1/a/Linux", data.path() / "carried");
      open();
      initialize();
      ensure("World");
      EXPECT_EQ(price(), 5);

      // Packs the whole release only to give the authored files their new price; the folder is
      // then replaced by one with the slip in it.
      pack(version = "1/b", 7);
      std::filesystem::remove_all(cloud.path() / "eu/packs/1/b");
      packBundles(Content({authored.path()}), c.files, cloud.path() / "eu/packs/1/b/Linux");
      open();
      initialize();
      EXPECT_EQ(ensure("World"), Code::Success);
      EXPECT_TRUE(system->exists("Room"));
      // The soup may now lie in a group that ensure("World") did not fetch. load() fetches it,
      // which price() alone would not do.
      system->load(assetKind<Dish>(), "soup");
      loop.run(1);
      EXPECT_EQ(price(), c.price);
    }
}

TEST_F(Bundles, AGroupThatAReleaseHasLostIsTheProgramsOwn) {
  std::filesystem::copy(cloud.path() / "eu/packs/1/Linux", data.path() / "carried");
  // The carried manifest still lists this bundle, but without its file the program does not have
  // the group.
  std::filesystem::remove(data.path() / "carried/big.bundle");
  std::ofstream(cloud.path() / "eu/packs/1/Linux/manifest.json")
      << R"({"bundles": [{"name": "new", "group": "New", "file": "new.bundle", "size": 1, "hash": "0"}]})";
  for (auto manifest : {BundleSystem::Manifest::Remote, BundleSystem::Manifest::Kept}) {
    open();
    EXPECT_EQ(initialize(), Code::Success);
    EXPECT_EQ(system->manifest(), manifest);
    EXPECT_EQ(ensure("World"), Code::Success);
    EXPECT_EQ(price(), 5);
    EXPECT_EQ(ensure("Big"), Code::GroupNotExistInManifest) << "the program has it not";
    // Takes effect in the second round, which then has to work from the manifest that the first
    // one kept.
    device.setReachability(Reachability::None);
  }

  device.setReachability(Reachability::Wifi);
  // Now the release has "World" again but without its rooms, so the Room can only come from the
  // carried files.
  packBundles(Content({authored.path()}), {{"World", "dishes", "dishes/soup.json", "soup"}},
              cloud.path() / "eu/packs/1/Linux");
  open();
  initialize();
  EXPECT_EQ(ensure("World"), Code::Success);
  EXPECT_TRUE(system->exists("Room")) << "the rest of a group that has lost a part";
}

TEST_F(Bundles, AnUpdateLeavesSavesTheRoomOfWhatItReplaces) {
  initialize();
  ensure("World");
  pack("2", 7);
  version = "2";
  std::filesystem::copy(cloud.path() / "eu/packs/2/Linux", data.path() / "carried");
  // No room at all, yet the carried version 2 has to take over. What it replaces must go, or more
  // than two folders would be left.
  device.setFreeRoom(0);
  open();
  initialize();
  EXPECT_EQ(ensure("World"), Code::Success);
  EXPECT_EQ(price(), 7);
  using Folder = std::filesystem::directory_iterator;
  EXPECT_EQ(std::distance(Folder(data.path() / "bundles"), Folder()), 2) << "one of the dishes, one of the rooms";
}

TEST_F(Bundles, ADeviceThatKeepsNothingUsesWhatItHas) {
  std::filesystem::copy(cloud.path() / "eu/packs/1/Linux", data.path() / "carried");
  // A plain file stands where the folder should be, so nothing can be kept below it, although the
  // line itself works.
  cache = data.write("no folder", "");
  open();
  EXPECT_EQ(initialize(), Code::Success);
  EXPECT_EQ(system->manifest(), BundleSystem::Manifest::Carried);
}

TEST_F(Bundles, AssetsAreCountedAndFetchedWhenAskedFor) {
  initialize();
  auto first = system->load(assetKind<Dish>(), "soup"), second = system->load(assetKind<Dish>(), "soup");
  auto dropped = system->load(assetKind<Dish>(), "soup"), lost = system->load(assetKind<Dish>(), "no such");
  system->release("soup");
  // Three loads less one release; the count does not wait for the loads to finish.
  EXPECT_EQ(system->references("soup"), 2);
  while (!first->isDone || !second->isDone || !lost->isDone) loop.frame();
  EXPECT_EQ(first->assets, second->assets) << "one object for all";
  EXPECT_TRUE(lost->assets.empty());
  // Even the name that was not found is counted until somebody releases it.
  EXPECT_THAT(system->held().all(), ElementsAre(Pair("no such", 1), Pair("soup", 2)));

  system->release("soup");
  system->release("soup");
  // One release more than there are references; the count stays at 0.
  system->release("soup");
  EXPECT_EQ(system->references("soup"), 0);
  // Overdue means that the count is 0 while somebody still holds the object, here through the
  // finished operations.
  EXPECT_THAT(system->held().overdue(), ElementsAre("soup")) << "the test still has it";
  first = second = dropped = nullptr;
  EXPECT_THAT(system->held().overdue(), ElementsAre());

  auto gone = system->load(assetKind<Dish>(), "soup");
  // Released while it is still loading: once it has come, nothing of it may remain in the count.
  system->release("soup");
  while (!gone->isDone) loop.frame();
  EXPECT_THAT(system->held().all(), ElementsAre(Pair("no such", 1)));
}

TEST_F(Bundles, ScenesOpenWithTheirGroup) {
  initialize();
  // A scene that no manifest lists gives no operation at all, so callers have to check for null.
  EXPECT_EQ(system->loadScene("Cellar", SceneLoadMode::Single, "World"), nullptr);
  Scene& boot = stage.open("Boot");
  Ref<Scene> old = boot;
  auto one = system->loadScene("Room", SceneLoadMode::Single, "World");
  // Asked for before the first has opened. Single closes "Boot" but must not take this one with
  // it, and both get a name or number of their own.
  auto other = system->loadScene("Room", SceneLoadMode::Additive, "World");
  while (!one->isDone || !other->isDone) loop.frame();
  EXPECT_FALSE(old);
  ASSERT_TRUE(stage.find(one->scene) && stage.find(other->scene));
  EXPECT_NE(one->scene, other->scene);
  EXPECT_TRUE(stage.find(one->scene)->find("Room/Table"));
  EXPECT_TRUE(system->isLoaded("World"));
}

}  // namespace
