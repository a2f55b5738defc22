/*
 * Checks how blocks of versioned data are fetched, cached, indexed and cleaned up. A block first
 * needs its manifest, which names a version for each unit, and then the units' texts; both are
 * sought in the cache, then the local build, then the remote source, and what is found elsewhere
 * is written to the cache. Three in-memory shelves play these sources and count how often they are
 * asked. The index of cached manifests and the last test's manifests are real encrypted files.
 */
#include <map>

#include <gmock/gmock.h>

#include "foundation/files/file_util.hpp"
#include "foundation/manifests/cache_manager.hpp"
#include "foundation/manifests/encrypted_file.hpp"
#include "foundation/manifests/local_store.hpp"
#include "foundation/manifests/manifest_installer.hpp"
#include "foundation/manifests/manifested_versioning_manager.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"
#include "support/finish.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

namespace ladle::zeph {
namespace {

using namespace testing;

const std::string key = "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8=";

/// Texts by their versions, which take a frame to come.
struct Shelf final : Lifetime,
                     ILocalManifestLoader,
                     IRemoteManifestLoader,
                     IManifestWriter,
                     ILocalUnitDataLoader,
                     IRemoteUnitDataLoader,
                     IUnitDataWriter {
  // Manifests and unit data share this map and are told apart only by version, so a test must not
  // use one version for both.
  std::map<std::string, std::string> texts;
  // Counts loads only, not the questions whether something exists.
  int asked = 0;

  Task<StringProgress> Load(std::string version) {
    ++asked;
    // The pause leaves a load unfinished when the call returns, which gives a test the chance to
    // cancel it.
    co_await nextFrame();
    if (!texts.contains(version)) co_return Progress::Error("no " + version);
    co_return texts[version];
  }
  Task<GenericProgress> Write(std::string version, std::string text) {
    texts[version] = text;
    co_return Progress::Success();
  }

  bool ManifestExists(const ManifestBlockInfo& info) override { return texts.contains(info.ManifestBlockVersion); }
  Task<StringProgress> LoadManifest(ManifestBlockInfo info, CancelToken) override {
    return Load(info.ManifestBlockVersion);
  }
  Task<GenericProgress> WriteManifest(ManifestBlockInfo info, std::string text, CancelToken) override {
    return Write(info.ManifestBlockVersion, text);
  }
  void DeleteManifest(const ManifestBlockInfo& info) override { texts.erase(info.ManifestBlockVersion); }
  bool UnitDataExists(const UnitDataInfo& info) override { return texts.contains(info.DataVersion); }
  Task<StringProgress> LoadUnitData(UnitDataInfo info, CancelToken) override { return Load(info.DataVersion); }
  Task<GenericProgress> WriteUnitData(UnitDataInfo info, std::string text, CancelToken) override {
    return Write(info.DataVersion, text);
  }
  void DeleteUnitData(const UnitDataInfo& info) override { texts.erase(info.DataVersion); }
};

/// "a1,b1": the versions of the units a and b.
struct TwoUnits final : IExternalManifestConverter {
  CachedManifestBlock Convert(const std::string& text) const override {
    auto versions = split(text, ',');
    // "a1,b1" gives unit a the version a1 and unit b the version b1. A text with one version, such
    // as "a1", does not match the two units.
    return CachedManifestBlock::CreateInstance("Block", "any", {"a", "b"}, {versions.begin(), versions.end()});
  }
};

struct Manifests : Test {
  Manifests() {
    loop.setBackground(Loop::Background::InStep);
    container.bindInstance<IZephLogger>(logger);
    container.install<ZephManifestedVersioningInstaller>(folder.path().string(), key);
    container.start();
  }
  ManifestedVersioningManager& blocks() { return container.get<ManifestedVersioningManager>(); }
  std::shared_ptr<ManifestBlockManager> define(const std::string& version) {
    // A block that is already defined must be released first, since defining it again throws.
    blocks().ReleaseManifestType("Block");
    blocks().DefineManifest({"Block", version},
                            {cache, build, cache, cloud, std::make_shared<TwoUnits>(), cache, build, cloud, cache});
    return blocks().GetManagerForManifestBlock("Block");
  }
  // Decrypts the index file with a reader of its own, so the test sees what is on the disk and not
  // what the manager remembers.
  std::string index() { return EncryptedFileReader{folder.path() / "cache", key}.Read(); }

  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  RecordingLogger logger;
  std::shared_ptr<Shelf> cache = makeOwned<Shelf>(), build = makeOwned<Shelf>(), cloud = makeOwned<Shelf>();
  Container container;
};

TEST_F(Manifests, ComeFromTheNearestSourceAndAreCached) {
  // The empty b1 in the build counts as missing: it is logged as an error and "bean" comes from
  // the cloud. The cloud's other texts differ, so a wrong choice of source would show.
  build->texts = {{"m1", "a1,b1"}, {"a1", "apple"}, {"b1", ""}};
  cloud->texts = {{"m1", "a9,b9"}, {"a1", "wrong"}, {"b1", "bean"}};
  auto block = define("m1");
  EXPECT_EQ(finish(block->FetchUnitData({}, "a")).ErrorMessage, "Can't fetch unit data without a manifest");
  EXPECT_EQ(finish(block->FetchManifest({})).Result.Source, LoadSource::LocalBuild);
  // A manifest is fetched once per definition; a second fetch is an error and not a reload.
  EXPECT_EQ(finish(block->FetchManifest({})).ErrorMessage, "Manifest is already loaded");
  EXPECT_TRUE(finish(block->FetchAllUnitData({})).Successful());
  EXPECT_EQ(*block->GetLoadedUnitData("a") + *block->GetLoadedUnitData("b"), "applebean");
  EXPECT_EQ(block->GetLoadSourceForUnitData("b"), LoadSource::Remote);
  EXPECT_THAT(logger.lines, HasSubstr("E: Loaded unit data is null!"));
  EXPECT_EQ(cache->texts["m1"],
            R"({"blockIdentifier":"Block","blockVersion":"m1","dataIdentities":["a","b"],"dataVersions":["a1","b1"]})");
  EXPECT_EQ(index(), R"({"caches":[{"id":"Block","version":"m1"}]})");

  build->asked = cloud->asked = 0;
  auto again = define("m1");
  // The test still holds the released block, but its manifest and data have been let go.
  EXPECT_FALSE(block->IsManifestLoaded() || block->GetLoadedUnitData("a"));
  EXPECT_EQ(finish(again->FetchManifest({})).Result.Source, LoadSource::Local);
  EXPECT_TRUE(finish(again->FetchAllUnitData({})).Successful());
  // The second round is served by the cache alone, unit data included.
  EXPECT_EQ(build->asked + cloud->asked, 0);
  EXPECT_THROW(blocks().DefineManifest({"Block", "m2"}, again->Schema()), ManifestVersioningException);
}

TEST_F(Manifests, ThatAreDamagedGiveWayToTheNextSource) {
  // The build's manifest has one version for two units and is refused, so the cloud is the first
  // usable source.
  build->texts["m1"] = "a1";
  cloud->texts["m1"] = "a1,b1";
  // In turn: nothing, JSON that breaks off, JSON without fields, another block's manifest, and
  // units without versions.
  for (const char* damaged : {"", "{\"blockIden", "{}", R"({"blockIdentifier":"Other","blockVersion":"m1"})",
                              R"({"blockIdentifier":"Block","blockVersion":"m1","dataIdentities":["a"]})"}) {
    cache->texts["m1"] = damaged;
    EXPECT_EQ(finish(define("m1")->FetchManifest({})).Result.Source, LoadSource::Remote) << damaged;
    // The good manifest has replaced the damaged one in the cache, so the same version now loads
    // locally.
    EXPECT_EQ(finish(define("m1")->FetchManifest({})).Result.Source, LoadSource::Local);
  }
  // When each source fails, the caller gets the last one's message.
  EXPECT_EQ(finish(define("m2")->FetchManifest({})).ErrorMessage, "no m2");
  auto block = define("m1");
  finish(block->FetchManifest({}));
  EXPECT_EQ(finish(block->FetchAllUnitData({})).ErrorMessage, "no a1");
}

TEST_F(Manifests, TryNoFurtherSourceWhenCancelled) {
  cache->texts["m1"] = build->texts["m1"] = "a1,b1";
  CancelSource source;
  auto block = define("m1");
  auto fetch = block->FetchManifest(source.token());
  // The cache has been asked but has not answered yet. The cancelled load must end the search and
  // not count as a failure that leads on to the build.
  source.cancel();
  EXPECT_TRUE(finish(std::move(fetch)).IsCancelled());
  EXPECT_EQ(build->asked + cloud->asked, 0);
}

TEST_F(Manifests, OfOtherVersionsAreCleanedUpWhileTheBlockIsInUse) {
  cloud->texts = {{"m1", "a1,b1"}, {"m2", "a2,b1"}, {"a1", "1"}, {"a2", "2"}, {"b1", "3"}};
  // This entry stands in the index without a manifest on the cache shelf; the clean-up must cope
  // with it and drop it.
  finish(container.get<CacheManager>().AddManifest("Block", "lost"));
  for (const char* version : {"m1", "m2"}) {
    auto block = define(version);
    finish(block->FetchManifest({}));
    finish(block->FetchAllUnitData({}));
  }
  finish(blocks().CleanUpOtherVersionsOfManifest("Block", {}));
  // b1 belongs to both versions and must stay; only a1 and m1, which m2 does not use, are removed.
  EXPECT_THAT(cache->texts, ElementsAre(Key("a2"), Key("b1"), Key("m2")));
  EXPECT_EQ(index(), R"({"caches":[{"id":"Block","version":"m2"}]})");
}

TEST_F(Manifests, HaveAnIndexThatTakesWhatItCanRead) {
  auto& manager = container.get<CacheManager>();
  // The index is written after the manager was obtained and is still found by the first question.
  EncryptedFileWriter{folder.path() / "cache", key}.Write(
      R"({"caches":[{"id":"A","version":"1"},{"id":"A","version":""},{"id":"A","version":"1"},{"id":"a","version":"2"}]})");
  // The entry without a version and the duplicate are dropped, and "a" is a different block from
  // "A".
  EXPECT_THAT(manager.GetManifestCacheData("A"), ElementsAre(ManifestCacheData{"A", "1"}));
  folder.write("cache", "nonsense");
  // An unreadable index counts as empty instead of raising an error.
  manager.LoadCache();
  EXPECT_THAT(manager.GetManifestCacheData("A"), IsEmpty());
  finish(manager.ClearCache());
  EXPECT_EQ(index(), R"({"caches":[]})");
  // The empty index has 13 characters, padded to 16, with 16 bytes of IV in front.
  EXPECT_EQ(std::filesystem::file_size(folder.path() / "cache"), 32u);
}

TEST_F(Manifests, LieInEncryptedFiles) {
  auto handler = makeOwned<LocalManifestHandler>(folder.path(), key);
  const ManifestBlockInfo info{"Universe", "7"};
  const auto file = folder.path() / "manifests/VW5pdmVyc2VfNw==_Universe_7.manifest";
  EXPECT_TRUE(finish(handler->WriteManifest(info, "sixteen bytes...", {})).Successful());
  const Bytes first = FileUtil::Read(file);
  // A text of exactly 16 bytes gets a whole block of padding: 16 of IV and 32 of ciphertext.
  EXPECT_EQ(first.size(), 48u);
  finish(handler->WriteManifest(info, "sixteen bytes...", {}));
  // The same text gives other bytes, because each write has its own IV.
  EXPECT_NE(FileUtil::Read(file), first);
  EXPECT_EQ(finish(handler->LoadManifest(info, {})).Result, "sixteen bytes...");

  // Behind the IV 24 bytes remain, one and a half blocks. The failure comes back as a state in the
  // result and is not thrown.
  std::filesystem::resize_file(file, 40);
  EXPECT_EQ(finish(handler->LoadManifest(info, {})).State, LoadState::Exception);
  handler->DeleteManifest(info);
  // Deleting a manifest that is already gone is no error.
  handler->DeleteManifest(info);
  EXPECT_FALSE(handler->ManifestExists(info));
}

}  // namespace
}  // namespace ladle::zeph
