/*
 * Runs the two asset back-ends through loading, counting, releasing and scenes. Addressable works
 * straight on the fixture's folder. Packs first turns that folder into bundles in a make-believe
 * cloud, then fetches them through the bundle system, which asks the hosting for addresses. Its
 * tests call initialize and run frames before they ask for groups or assets.
 */
#include "engine/bundles/bundle_plan.hpp"
#include "engine/bundles/bundle_system.hpp"
#include "engine/device/device.hpp"
#include "foundation/assets/asset_test.hpp"
#include "foundation/assets/cloud_storage_bundle_hosting.hpp"
#include "foundation/assets/packs_asset_provider.hpp"
#include "foundation/assets/trackable_asset_provider.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/online/authentication.hpp"
#include "services/online/local_player.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;

namespace {

struct Addressable : AssetTest {};

TEST_F(Addressable, CallersShareALoadAndItsCount) {
  auto first = backEnd->LoadAsync<Dish>("1"), second = backEnd->LoadAsync<Dish>("1");
  frames(3);
  EXPECT_TRUE(first->Result());
  EXPECT_EQ(first->Result(), second->Result());
  backEnd->LoadAsync<Dish>("1");
  EXPECT_EQ(backEnd->GetDependencyCount("1"), 3);
  // The address is already loaded as a Dish, so asking for another type throws, and it must not
  // raise the count.
  EXPECT_THROW(backEnd->LoadAsync<SpriteAtlas>("1"), std::invalid_argument);
  // Three loads were counted, so the fourth release finds nothing to give back: it logs one error,
  // and the count stays at 0 instead of going negative.
  for (int i = 0; i < 4; ++i) backEnd->ReleaseAsset("1");
  EXPECT_THAT(errors(), ElementsAre("Dependency has already been released! => 1"));
  EXPECT_EQ(backEnd->GetDependencyCount("1"), 0);
}

TEST_F(Addressable, FailedAndForsakenLoadsLeaveNothingBehind) {
  auto broken = backEnd->LoadAsync<SpriteAtlas>("Broken");
  frames(3);
  EXPECT_TRUE(broken->IsComplete());
  EXPECT_FALSE(broken->Success());
  EXPECT_THAT(errors(), ElementsAre("Dependency couldnt be loaded for address: Broken !!"));
  // An unknown address throws at once, whereas a known one with bad content, like "Broken", gives
  // a tracker that completes without success.
  EXPECT_THROW(backEnd->LoadAsync<Dish>("nowhere"), std::runtime_error);
  backEnd->ReleaseAsset("Broken");
  EXPECT_EQ(backEnd->GetDependencyCount("Broken"), 0);

  backEnd->LoadAsync<Dish>("1");
  // Released while still loading: the load that ends later must not bring the count back.
  backEnd->ReleaseAsset("1");
  frames(3);
  EXPECT_EQ(backEnd->GetDependencyCount("1"), 0);
}

TEST_F(Addressable, ScenesComeAndGo) {
  auto loading = backEnd->LoadSceneAsync("Room", SceneLoadMode::Additive, true, "");
  frames(3);
  ASSERT_TRUE(loading->Success());
  Scene* scene = stage.find(loading->Result().SceneHandle);
  ASSERT_TRUE(scene && scene->find("Room/Table"));
  // The handle belongs to a different scene than the address, so the call is refused and Room
  // stays loaded.
  EXPECT_THROW(backEnd->UnloadSceneAsync({"Room", stage.open("other").id()}), std::invalid_argument);
  backEnd->UnloadSceneAsync(loading->Result());
  EXPECT_EQ(stage.find(loading->Result().SceneHandle), nullptr);
  EXPECT_THROW(backEnd->UnloadSceneAsync(loading->Result()), std::invalid_argument);
}

struct Packs : AssetTest {
  // The folder is put together from the bucket, the version with its hash, and the platform. It
  // has to match what initialize passes, or the bundles are not found.
  Packs() {
    packBundles(content, planBundles(content, content.get<BundleRelease>("bundles.json")->groups),
                cloud.path() / "eu-store/packs/1.000123/c7/Linux");
    bundles->setHosting([this](auto... question) { return hosting->ConvertUrl(question...); });
  }
  SharedTracker<> initialize() { return packs->Initialize("1.000123/c7", {}, true, "eu-store/packs/"); }

  TemporaryFolder cloud, data;
  HeadlessDevice device;
  LocalAuthentication player{AuthUserInfo{"player"}};
  CloudStorage storage{{cloud.path()}, device};
  // Starts empty and apart from the fixture's content, so whatever the packs find has come out of
  // the bundles.
  Content game;
  Prefabs gamePrefabs{game};
  AssetMakers gameMakers{game};
  Owned<BundleSystem> bundles = makeOwned<BundleSystem>(
      BundleSystem::Ground{game, gamePrefabs, stage, gameMakers, &storage, &device, data.path(), ""});
  Owned<CloudStorageBundleHosting> hosting = makeOwned<CloudStorageBundleHosting>(storage, player, device);
  Owned<PacksAssetProvider> packs = makeOwned<PacksAssetProvider>(*bundles, stage);
};

TEST_F(Packs, OneInitialisationAtATime) {
  auto first = initialize();
  // Null means that an initialisation is already running. Once it is over, a new one is accepted
  // again.
  EXPECT_EQ(initialize(), nullptr);
  auto waiting = packs->WaitForInitializationComplete({});
  frames(60);
  EXPECT_TRUE(first->Success() && waiting.isDone());
  EXPECT_FALSE(packs->IsUsingLocalManifest());
  EXPECT_NE(initialize(), nullptr);
}

TEST_F(Packs, GroupsScenesAndAssetsComeFromTheCloud) {
  initialize();
  frames(10);
  EXPECT_EQ(packs->EnsureBundleGroupIsLoaded("Moon", {})->ErrorCode(), BundleErrorCode::GroupNotExistInManifest);
  auto group = packs->EnsureBundleGroupIsLoaded("World", {});
  frames(10);
  EXPECT_TRUE(group->Success() && packs->BundleGroupIsFullyLoaded("World"));
  // The plan puts icons, dishes and scenes of "World" into the single bundle "all", hence 1.
  EXPECT_EQ(packs->GetDownloadInformationOfBundleGroup("World").downloadedBundles, 1);
  EXPECT_EQ(packs->Load<Dish>("3")->price, 5);
  EXPECT_EQ(packs->GetDependencyCount("3"), 1);

  stage.open("another");
  auto scene = packs->LoadSceneAsync("Room", SceneLoadMode::Additive, true, "World");
  auto twin = packs->LoadSceneAsync("Room", SceneLoadMode::Additive, true, "World");
  frames(3);
  EXPECT_TRUE(stage.find(scene->Result().SceneHandle)->find("Room/Table"));
  EXPECT_TRUE(stage.find(twin->Result().SceneHandle)->find("Room/Table"));
  EXPECT_NE(scene->Result().SceneHandle, twin->Result().SceneHandle) << "each load names its own scene";
  packs->UnloadSceneAsync(scene->Result());
  // The twin is still loaded, but a handle that has been given back is refused even though the
  // address is the same.
  EXPECT_THROW(packs->UnloadSceneAsync(scene->Result()), std::runtime_error);
  EXPECT_THROW(packs->LoadSceneAsync("Moon", SceneLoadMode::Single, true, ""), std::runtime_error);
}

TEST_F(Packs, IconsOutliveTheirVersion) {
  // gameMakers is separate from the fixture's makers, so it needs its own way to make an atlas,
  // reading from the content that the bundles fill.
  gameMakers.add<SpriteAtlas>("icons", [this](const AssetPlace& place) {
    return std::vector{std::make_shared<const SpriteAtlas>(icons, place.address, *game.document(place.file))};
  });
  initialize();
  frames(10);
  auto provider = makeOwned<TrackableAssetProvider>(log, *packs);
  EXPECT_TRUE(finish(provider->LoadIcon("ShopIcons[Gem]", {})));
  // The provider still holds the atlas of the old version. The next icon comes from that same
  // atlas, so the provider has to load it again, which it reports as an error while still
  // returning the icon.
  bundles->reset();
  initialize();
  frames(10);
  EXPECT_TRUE(finish(provider->LoadIcon("ShopIcons[Coin]", {})));
  EXPECT_THAT(errors(), ElementsAre(testing::HasSubstr("before Catch() reloading: ShopIcons[Coin]")));
  // Gives back what the provider took, including the reloaded atlas, so the count ends at 0.
  provider->ReleaseRemaining();
  EXPECT_EQ(packs->GetDependencyCount("ShopIcons"), 0);
}

TEST_F(Packs, AddressesNeedAPlayerAndALine) {
  auto ask = [&](std::string file, std::string bucket) {
    return finish(hosting->ConvertUrl("Linux", "1.000123", "c7", file, bucket));
  };
  std::string address = "cloud://eu-store/packs/1.000123/c7/Linux/all.bundle";
  // Names the bucket first, because the calls after it leave it empty and rely on this one being
  // remembered.
  EXPECT_EQ(ask("all.bundle", "eu-store/packs/"), address);
  EXPECT_EQ(ask("all.bundle", ""), address) << "the same bucket";
  // The platform may also be part of the file name, and backslashes become slashes.
  EXPECT_EQ(finish(hosting->ConvertUrl("", "1.000123", "c7", "Linux\\all.bundle", "")), address);
  // Refused although the path would lead back to an existing file: a step upwards is enough to get
  // an empty answer.
  EXPECT_EQ(ask("..\\Linux\\all.bundle", ""), "") << "no way out";
  EXPECT_EQ(ask("nothing", ""), "");

  player.setUser({});
  double start = loop.clock().time();
  auto patient = hosting->ConvertUrl("Linux", "1.000123", "c7", "all.bundle", "");
  while (!patient.isDone()) loop.frame();
  // Without a player the hosting waits about 3 seconds before it gives up. The time is taken
  // before finish, which would add its own 20 frames.
  EXPECT_NEAR(loop.clock().time() - start, 3, 0.1);
  EXPECT_EQ(finish(std::move(patient)), "");
}

}  // namespace
