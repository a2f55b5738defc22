/*
 * Tests a pool that lends views of a prefab by its address. CreatePool loads over some frames,
 * after which Spawn lends an item and Despawn takes it back under the parent given at creation.
 * The settings start with one item and keep at most one, so a second loan shows what happens to
 * the surplus.
 */
#include "foundation/assets/addressable_di_pool.hpp"

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "support/loose_assets.hpp"

namespace ladle::zeph {
namespace {

using testing::HasSubstr;

struct Pools : testing::Test {
  const std::string chair = "prefabs/furniture/chair.json";
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Object& shelf = stage.open("Store room").add("Shelf");
  // Declared after the content, prefabs and stage bound into it, so it is destroyed before them.
  Container container;

  Pools() {
    container.bindInstance(content);
    container.bindInstance(prefabs);
    container.bindInstance(stage);
    installLooseAssets(container);
    container.bind<AddressableDiPool<MeshView>>().given(MemoryPoolSettings{.InitialSize = 1, .MaxSize = 1});
    container.start();
  }
  AddressableDiPool<MeshView>& pool() { return container.get<AddressableDiPool<MeshView>>(); }
  // The cast holds only while installLooseAssets binds a RecordingLogger. The reference lets a
  // test clear the lines.
  std::string& log() { return static_cast<RecordingLogger&>(container.get<IZephLogger>()).lines; }
};

TEST_F(Pools, LendsTheSameAgainAndKeepsNoMoreThanItMay) {
  for (int i = 0; i < 2; ++i) pool().CreatePool(chair, shelf).forget();
  bool isCalled = false;
  // The pool is still loading, so Spawn returns null and calls back once it is ready. Creating the
  // pool twice must still leave one child on the shelf.
  EXPECT_EQ(pool().Spawn(chair, [&] { isCalled = true; }), nullptr);
  loop.run(0.5);
  ASSERT_TRUE(isCalled && pool().PoolReady(chair));
  EXPECT_EQ(shelf.children().size(), 1u);

  Ref<MeshView> first = pool().Spawn(chair), second = pool().Spawn(chair);
  first->object().setParent(nullptr);
  // Both items come back but only one may be kept: the first is switched off and returns to the
  // shelf, the second is destroyed, which empties its Ref.
  for (auto& item : {first, second}) pool().Despawn(chair, item.get());
  EXPECT_FALSE(second);
  EXPECT_FALSE(first->isActive());
  EXPECT_EQ(first->object().parent(), &shelf);

  pool().Despawn(chair, first.get());
  EXPECT_THAT(log(), HasSubstr("is not valid"));
  EXPECT_EQ(pool().Spawn(chair), first.get());
  EXPECT_TRUE(first->isActive());
}

TEST_F(Pools, AnAddressThatFailedIsToldOnce) {
  pool().CreatePool("scenes/restaurant/Nothing.json", shelf).forget();
  loop.run(0.5);
  EXPECT_THAT(log(), HasSubstr("Couldnt create pool"));
  EXPECT_FALSE(pool().PoolReady("scenes/restaurant/Nothing.json"));
  // Cleared so that the next line proves that asking about the failed address again logs nothing.
  log().clear();
  EXPECT_FALSE(pool().PoolReady("scenes/restaurant/Nothing.json"));
  EXPECT_EQ(log(), "");
}

TEST_F(Pools, NothingIsMadeAfterItsEnd) {
  pool().CreatePool(chair, shelf).forget();
  // Disposed while the prefab is still loading; the load must not put an item on the shelf
  // afterwards.
  pool().Dispose();
  loop.run(0.5);
  EXPECT_TRUE(shelf.children().empty());
}

}  // namespace
}  // namespace ladle::zeph
