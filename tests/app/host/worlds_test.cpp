/*
 * Checks what becomes of a world when its game ends or cannot begin. Game starts a Host on a given
 * folder and runs frames until a world is active, so two of them in turn on one folder act as a
 * restart. The other tests read the cloud's documents after the Host is gone, or put broken
 * content in the way.
 */
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "kernel/clock.hpp"
#include "kernel/signals.hpp"
#include "services/documents/document_store.hpp"
#include "support/finish.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Game {
  explicit Game(const std::filesystem::path& data)
      : host(std::make_unique<VirtualClock>(), {data, assetFolders(), 1, {}, {}, {}, Loop::Background::InStep}) {
    // The limit of 600 frames keeps a world that fails to open from hanging the test. After that
    // activeWorld is null and world() must not be called.
    for (int i = 0; i < 600 && !host.activeWorld(); ++i) host.loop().frame();
  }
  Container& world() { return host.activeWorld()->World(); }
  Host host;
};

TEST(Worlds, AreThereAgainAfterARestart) {
  TemporaryFolder folder;
  {
    Game game(folder.path());
    game.world().get<ICurrencyController>().ChangeCurrency({"SC", -150});
    game.host.loop().run(0.1);
  }
  Game game(folder.path());
  float kept = game.world().get<EconomyContextAccessor>().Get("SC").CurrentAmount().ToFloat();
  // Had the change of -150 been lost, about 200 would be left.
  EXPECT_NEAR(kept, 50, 1) << "and what the truck earned meanwhile";
}

TEST(Worlds, AreInTheCloudTooWhenThePlayerHasLeft) {
  TemporaryFolder folder;
  {
    Game game(folder.path());
    // Nobody waits for this save, so leave has to see it through.
    game.host.activeWorld()->DataSaver().AsyncSaveData({.forceToServer = true}).forget();
    game.host.leave();
  }
  Loop loop{std::make_unique<VirtualClock>()};
  HeadlessDevice device;
  auto documents = makeOwned<DocumentStore>(folder.path() / "cloud/documents", device);
  auto player = finish(documents->get("user-data-develop", device.id()));
  EXPECT_THAT(player.fields["USWorld"].text(), testing::HasSubstr(R"("level":1)"));
}

TEST(Worlds, ThatCannotBeOpenedSaySo) {
  TemporaryFolder folder;
  folder.write("broken/data/USWorld/ec.json", R"({"currencies": []})");
  std::vector content = assetFolders();
  // The broken folder goes first so that its file is found before the proper one.
  content.insert(content.begin(), folder.path() / "broken");
  Host host(std::make_unique<VirtualClock>(),
            {folder.path() / "data", content, 1, {}, {}, {}, Loop::Background::InStep});
  host.loop().run(2);
  EXPECT_EQ(host.activeWorld(), nullptr);
  std::string seen;
  for (auto& touchable : host.interface().touchables()) seen += touchable.object->path() + " ";
  EXPECT_THAT(seen, testing::HasSubstr("crash/Panel/Body/Button"));
}

}  // namespace
