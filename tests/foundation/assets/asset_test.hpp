/*
 * Fixture for the asset tests: it writes a small set of icons, dishes and a scene into a temporary
 * folder and builds the loader system on top. Tests start loads, advance them with frames or
 * finish, and then look at the results and at the errors in the log.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/bundles/addressable_assets.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/sprite_atlas.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/assets/addressable_asset_loader_system.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "kernel/text.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

namespace ladle::zeph {

struct Dish {
  int price = 0;
  DESCRIBED(Dish);
};

/// A little content, a back-end that counts what is held of it, and everything these stand on.
struct AssetTest : testing::Test {
  AssetTest() {
    console::setEcho(console::Echo::Off);
    loop.setBackground(Loop::Background::InStep);
    folder.write("bundles.json", R"({"groups": {"World": {"all": {"icons/": "", "dishes/": "", "scenes/": ""}}}})");
    folder.write("icons/ShopIcons.json", R"({"Gem": "💎", "Coin": "🪙"})");
    // Not valid JSON, so document yields nothing for it and the atlas maker below throws. That is
    // the fixture's failing load.
    folder.write("icons/Broken.json", "{");
    for (auto dish : {"0", "1", "2", "3", "4"})
      folder.write(std::string("dishes/") + dish + ".json", R"({"price": 5})");
    folder.write("scenes/Room.json", R"({"children": {"Table": {}}})");
    makers.add<SpriteAtlas>("icons", [this](const AssetPlace& place) {
      // Counted before the list is read, so failed attempts count as well.
      ++atlasLoads;
      const JsonNode* list = content.document(place.file);
      if (!list) throw std::runtime_error("no list of icons");
      return std::vector{std::make_shared<const SpriteAtlas>(icons, place.address, *list)};
    });
    makers.addRecords<Dish>("dishes");
    // Built in the body because the files and makers above have to be there first.
    system = makeOwned<AddressableAssets>(content, makers, prefabs, stage);
    backEnd = makeOwned<AddressableAssetLoaderSystem>(*system, stage, log);
  }
  ~AssetTest() override { console::setEcho(console::Echo::All); }

  // Runs 20 frames even if the task ends sooner, so time moves on for the caller. A task that is
  // not done by then fails the test and yields a default T. The result is declared before the
  // waiter and so outlives the coroutine's owner, which writes through the pointer.
  template <class T>
  T finish(Task<T> task) {
    struct Waiter final : Lifetime {
      Task<> wait(Task<T> task, T* result) { *result = co_await std::move(task); }
    };
    T result{};
    auto waiter = makeOwned<Waiter>();
    auto waiting = waiter->wait(std::move(task), &result);
    frames(20);
    EXPECT_TRUE(waiting.isDone());
    return result;
  }
  std::vector<std::string> errors() const {
    std::vector<std::string> all;
    for (std::string_view line : split(log.lines, '\n'))
      if (line.starts_with("E: ")) all.emplace_back(line.substr(3));
    return all;
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) loop.frame();
  }

  // The order of the members matters: each is built from ones above it, and destruction runs
  // backwards, so the back-end goes first and the folder last.
  TemporaryFolder folder;
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  Fonts fonts;
  Atlas atlas{fonts};
  Icons icons{atlas, folder.write("icons.json", "{}")};
  int atlasLoads = 0;
  AssetMakers makers{content};
  RecordingLogger log;
  Owned<AddressableAssets> system;
  Owned<AddressableAssetLoaderSystem> backEnd;
};

}  // namespace ladle::zeph
