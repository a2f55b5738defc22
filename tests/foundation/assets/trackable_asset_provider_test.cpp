/*
 * Checks that what a consumer loads through its own provider is counted there and given back to
 * the shared back end. The tests compare two counts: what the provider holds (Held,
 * GetDependencyCount) and what the back end holds. Loads arrive over several frames, so the tests
 * run frames, directly or by finish, and many cases release, cancel or destroy something between a
 * request and its arrival. The later tests bind providers in containers, move a window of loads
 * along a sequence and show an icon on an image.
 */
#include "foundation/assets/trackable_asset_provider.hpp"

#include "engine/ui/graphics/image_view.hpp"
#include "foundation/assets/addressables_installer.hpp"
#include "foundation/assets/asset_consumers.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/assets/asset_provider_installer.hpp"
#include "foundation/assets/asset_test.hpp"
#include "foundation/assets/sequential_asset_loader.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::_;
using testing::ElementsAre;
using testing::Pair;
using testing::StartsWith;

namespace ladle::zeph {
FIELDS(Dish, price)
}

namespace {

struct Tracked : AssetTest {
  // Owned, so that a test can destroy it or move it into a container; it must not be used after
  // that.
  Owned<TrackableAssetProvider> provider = makeOwned<TrackableAssetProvider>(log, *backEnd);
};

TEST_F(Tracked, IconsOfOneAtlasAreOneLoad) {
  auto gem = provider->LoadIcon("ShopIcons[Gem]", {}), coin = provider->LoadIcon("ShopIcons[Coin]", {});
  EXPECT_EQ(finish(std::move(gem))->name, "ShopIcons[Gem]");
  EXPECT_EQ(finish(std::move(coin))->name, "ShopIcons[Coin]");
  EXPECT_EQ(icons.names().size(), 2u) << "and can be shown by these names";
  // A sprite the atlas lacks gives null, without an error in the log and without a second load of
  // the atlas.
  EXPECT_EQ(finish(provider->LoadIcon("ShopIcons[Egg]", {})), nullptr);
  EXPECT_EQ(atlasLoads, 1);
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 1);

  // The back end counts the atlas once for all its icons. Giving back Coin and the missing Egg
  // therefore leaves its count at 1, and Gem, the last one, takes it to 0.
  provider->ReleaseIcon("ShopIcons[Coin]");
  provider->ReleaseIcon("ShopIcons[Egg]");
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 1);
  provider->ReleaseIcon("ShopIcons[Gem]");
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  EXPECT_THAT(errors(), ElementsAre());
}

TEST_F(Tracked, ReleasingOneIconLeavesTheLoadToTheOthers) {
  auto gem = provider->LoadIcon("ShopIcons[Gem]", {}), coin = provider->LoadIcon("ShopIcons[Coin]", {});
  // Released before it arrives: the waiting task still ends, but with null, while Coin shares the
  // same atlas load and must get its icon.
  provider->ReleaseIcon("ShopIcons[Gem]");
  EXPECT_EQ(finish(std::move(gem)), nullptr);
  EXPECT_EQ(finish(std::move(coin))->name, "ShopIcons[Coin]");
  provider->ReleaseRemaining();

  CancelSource cancel;
  auto cancelled = provider->LoadIcon("ShopIcons[Gem]", cancel.token());
  cancel.cancel();
  // Cancelling ends the task at once, without a frame. The count is checked again five frames
  // later because a load that arrives late must not take hold of the atlas after all.
  EXPECT_TRUE(cancelled.isDone());
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  frames(5);
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
}

TEST_F(Tracked, AnAtlasThatCannotBeReadHoldsNobodyUp) {
  // The second round shows that a failed load leaves nothing behind that would block or change the
  // next attempt. Each round logs two errors, of which the second names the icon, hence the four
  // matchers below.
  for (int again = 0; again < 2; ++again) EXPECT_EQ(finish(provider->LoadIcon("Broken[Gem]", {})), nullptr);
  auto told = StartsWith("Loading Icon Failed Caught At Catch(): Broken[Gem]: ");
  EXPECT_THAT(errors(), ElementsAre(_, told, _, told));
}

TEST_F(Tracked, NamesAreSplitAtTheLastBrackets) {
  // The last pair of brackets decides: "A[b]c[d]" gives "A[b]c" and "d". Text behind the closing
  // bracket is dropped, and if there is no pair in the right order, as in "A]b[", both parts are
  // empty. The first row spells out the tuple type, which the other rows are converted to.
  for (auto [name, atlas, sprite] : {std::tuple{"A[b]c[d]", "A[b]c", "d"},
                                     {"A[b] and more", "A", "b"},
                                     {"[b]", "", "b"},
                                     {"A]b[", "", ""},
                                     {"A", "", ""}})
    EXPECT_THAT(IconProvider::Split(name), Pair(atlas, sprite)) << name;
}

TEST_F(Tracked, WhateverIsLoadedIsGivenBack) {
  for (int i = 0; i < 3; ++i) provider->LoadAsync<Dish>("1");
  auto other = makeOwned<TrackableAssetProvider>(log, *backEnd);
  other->LoadAsync<Dish>("1");
  finish(provider->LoadIcon("ShopIcons[Gem]", {}));
  finish(provider->LoadIcon("ShopIcons[Gem]", {}));
  // Held counts requests per address, so three loads of "1" need three releases, and an icon is
  // listed by its full name, not by its atlas.
  EXPECT_THAT(provider->Held(), ElementsAre(Pair("1", 3), Pair("ShopIcons[Gem]", 2)));
  provider->ReleaseAsset("1");
  // Nothing was loaded from "2", so this release must change no count and log no error.
  provider->ReleaseAsset("2");
  EXPECT_EQ(provider->GetDependencyCount("1"), 2);

  provider->ReleaseRemaining();
  EXPECT_THAT(provider->Held(), ElementsAre());
  EXPECT_EQ(backEnd->GetDependencyCount("1"), 1) << "the other consumer's";
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  provider->LoadAsync<Dish>("2");
  provider->LoadIcon("ShopIcons[Gem]", {}).forget();
  // Destroys the provider while both loads are still on their way. The frames that follow let them
  // arrive, and the back end must end up holding neither.
  provider = nullptr;
  frames(5);
  EXPECT_EQ(backEnd->GetDependencyCount("2"), 0);
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  EXPECT_THAT(errors(), ElementsAre());
}

TEST_F(Tracked, RefusesWhatIsNotForSingleConsumers) {
  try {
    provider->LoadAll<Sprite>("any");
    // Reached only if LoadAll returns, which would mean that the call was not refused.
    ADD_FAILURE();
  } catch (const UnsupportedAssetProviderMethodException& refusal) {
    EXPECT_STREQ(
        refusal.what(),
        "The method 'LoadAll<Sprite>' is not supported for the asset provider system 'TrackableAssetProvider'");
  }
  // One frame is enough for the group to report success, since the provider has no bundles to wait
  // for here.
  auto group = provider->EnsureBundleGroupIsLoaded("none", {});
  loop.frame();
  EXPECT_TRUE(group->Success());
  EXPECT_STREQ(AssetProviderException("Universe Scene Failed to Load", 135).what(),
               "<b>[135] AssetProivder has encountered an issue:</b> Universe Scene Failed to Load");
}

// Takes two providers of the same type, so the container has to make a separate one for each
// parameter; a shared one would show the load of second in first as well.
struct Menu {
  Owned<ITrackableAssetProvider> first, second;
  INJECTED(Menu, (Owned<ITrackableAssetProvider> first, Owned<ITrackableAssetProvider> second))
      : first(std::move(first)), second(std::move(second)) {}
};

TEST_F(Tracked, EachConsumerGetsItsOwnProvider) {
  Container container;
  container.bindInstance(*system);
  container.bindInstance(stage);
  container.bindInstance(log).as<IZephLogger>();
  container.install<ZephAssetProviderInstaller>("ZephPlugins.ZephAddressables.AddressableAssetLoaderSystem");
  container.bind<Menu>();
  container.start();
  auto& menu = container.get<Menu>();
  menu.second->LoadAsync<Dish>("1");
  EXPECT_EQ(menu.first->GetDependencyCount("1"), 0);
  EXPECT_EQ(container.get<IAssetProvider>().GetDependencyCount("1"), 1);
  auto holdings = container.get<AssetConsumers>().Holdings();
  // Menu owns two providers, yet there is one entry, with the single load made through the second.
  ASSERT_EQ(holdings.size(), 1u);
  EXPECT_EQ(holdings[0].consumer, "Menu");
  EXPECT_THAT(holdings[0].addresses, ElementsAre(Pair("1", 1)));

  int told = 0;
  // The listener lives as long as heard does. The comparison adds 1 for a line that matches
  // exactly and 0 for others.
  auto heard =
      console::listen([&](auto, std::string_view line) { told += line == "Failed to bind an asset provider"; });
  Container without;
  // No system goes by this name: the installer reports it once and leaves IAssetProvider unbound,
  // but still binds ITrackableAssetProvider.
  without.install<ZephAssetProviderInstaller>("Nobody");
  without.start();
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(without.has<IAssetProvider>());
  EXPECT_TRUE(without.has<ITrackableAssetProvider>());
}

TEST_F(Tracked, AWindowMovesAlongTheSequence) {
  // The 2 is the width of the window: index 1 holds elements 1 and 2, index 2 holds 2 and 3.
  auto loader = makeOwned<SequentialAssetLoader>(*provider, 2);
  loader->AppendAssets({"0", "1", "2", "3", "4"});
  loader->Activate(1);
  // Appended after Activate, the icon does not join the sequence. At index 5, its place behind the
  // five assets, nothing is held at the end of the test.
  loader->AppendIcons({"ShopIcons[Gem]"});
  auto alive = [&] {
    std::string all;
    // Writes the held addresses in one string and marks a count other than 1 with "!", so an
    // element loaded twice would show up.
    for (auto& [address, count] : provider->Held()) all += address + (count == 1 ? "" : "!");
    return all;
  };
  EXPECT_EQ(alive(), "12");
  frames(3);
  loader->SetIndex(2);
  EXPECT_EQ(alive(), "23");
  loader->SetIndex(0);
  // No frame has run since index 2, so 3 is still loading and stays when the window goes to 0 and
  // 1, whereas 2 has arrived and is released. Moving on to 3 adds 4. Elements 0 and 1 are released
  // only once they have arrived, which leaves "34".
  loader->SetIndex(3);
  EXPECT_EQ(alive(), "0134") << "what is on its way arrives first";
  auto waiting = loader->WaitUntilLoadingComplete();
  frames(5);
  EXPECT_TRUE(waiting.isDone());
  EXPECT_EQ(alive(), "34");
  Asset<Dish> dish;
  EXPECT_TRUE(loader->Get(3, dish));
  EXPECT_EQ(dish->price, 5);
  // Element 0 has left the window. Get returns false and also clears dish, which still held
  // element 3.
  EXPECT_FALSE(loader->Get("0", dish));
  EXPECT_EQ(dish, nullptr);
  Asset<Sprite> icon;
  // Element 4 is held as a Dish, so asking for it as a Sprite throws instead of returning false.
  EXPECT_THROW(loader->Get(4, icon), std::bad_cast);
  loader->SetIndex(5);
  EXPECT_EQ(alive(), "");
}

TEST_F(Tracked, AnElementThatReturnsWhileItLoadsStays) {
  auto loader = makeOwned<SequentialAssetLoader>(*provider, 1);
  loader->AppendIcons({"ShopIcons[Gem]", "ShopIcons[Coin]"});
  loader->Activate(0);
  // No frame runs between these moves, so Gem is left and wanted again within one load. The
  // earlier wish to drop it must be forgotten, or it would be released on arrival.
  loader->SetIndex(1);
  loader->SetIndex(0);
  auto waiting = loader->WaitUntilLoadingComplete();
  frames(5);
  EXPECT_TRUE(waiting.isDone());
  Asset<Sprite> icon;
  EXPECT_TRUE(loader->Get(0, icon));
  EXPECT_EQ(icon->name, "ShopIcons[Gem]");
}

TEST_F(Tracked, OneOfTwoWaitersMayGiveEverythingBack) {
  struct Hasty final : Lifetime {
    Task<> show(ITrackableAssetProvider* assets) {
      co_await assets->LoadIcon("ShopIcons[Gem]", {});
      assets->ReleaseRemaining();
    }
  };
  auto hasty = makeOwned<Hasty>();
  // The second waiter asks once for another sprite of the atlas and once for the same icon. Hasty
  // asked first and gives everything back as soon as it resumes, so the other waiter must get null
  // and not an icon that is no longer held.
  for (const char* second : {"ShopIcons[Coin]", "ShopIcons[Gem]"}) {
    hasty->show(provider.get()).forget();
    EXPECT_EQ(finish(provider->LoadIcon(second, {})), nullptr);
    EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  }
}

TEST_F(Tracked, AnIconWithoutANameShowsNothing) {
  Object& object = stage.open("Shop").add("price");
  auto& image = object.add<ImageView>();
  auto& icon = object.add<AssetIcon>();
  Container container;
  // Gives away the fixture's own provider, so this binding can serve one request, the one made by
  // injecting the icon.
  container.bind<ITrackableAssetProvider>().from([&](Container&) { return std::move(provider); }).anew();
  container.start();
  container.inject(icon);
  icon.SetIcon("ShopIcons[Gem]");
  frames(5);
  EXPECT_EQ(image.icon(), "ShopIcons[Gem]");
  // An empty name clears the image and also releases the icon shown before.
  icon.SetIcon("");
  EXPECT_EQ(image.icon(), "");
  EXPECT_EQ(backEnd->GetDependencyCount("ShopIcons"), 0);
  // The stage belongs to the fixture and outlives the container declared here, so the icon is
  // destroyed while that container still exists.
  object.destroy();
  frames(1);
}

TEST_F(Tracked, TheBackEndWithoutBundlesHasAnInstallerOfItsOwn) {
  Container container;
  container.bindInstance(*system);
  container.bindInstance(stage);
  container.bindInstance(log).as<IZephLogger>();
  container.install<ZephAddressablesInstaller>();
  container.start();
  // Starts at 0 so that a callback that never runs fails the check below.
  int price = 0;
  container.get<IAssetProvider>().LoadAsync<Dish>("1")->AddOnCompleteCallback(
      [&](const Asset<Dish>& dish) { price = dish->price; });
  frames(5);
  EXPECT_EQ(price, 5);
}

}  // namespace
