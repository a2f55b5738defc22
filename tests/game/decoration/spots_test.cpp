/*
 * Drives the decoration spots of a whole running game through console commands and skin managers,
 * and checks what is worn, previewed, paid for and kept over a restart. All finds the managers of
 * one cluster and Look tells which mesh a player would see there. Two tests stand apart from the
 * fixture: one feeds the dirty-spot inspection with hand-made data in a TestWorld, the other
 * switches the decoration mode on and off.
 */
#include <gmock/gmock.h>

#include "engine/scene/scene.hpp"
#include "engine/view/material.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/skins/quor_game_object_skin_manager.hpp"
#include "game/decoration/skins/quor_shader_skin_managers.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "support/running_game.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Spots : Test {
  template <class Manager = QuorGameObjectSkinManager>
  std::vector<Manager*> All(const std::string& clusterID) {
    // The scene is fetched anew on each call, so a test can ask again after game.Restart() instead
    // of keeping pointers from before it.
    auto spots = game.driver().container().get<Scene>("Spots").getAll<Manager>();
    std::erase_if(spots, [&](Manager* spot) { return spot->Cluster().clusterID != clusterID; });
    return spots;
  }
  /// The first mesh that is seen of a spot.
  static std::string Look(SkinManager* spot) {
    // Inactive children are skipped, because a spot may hold meshes that are not shown; with no
    // active mesh the answer is an empty string.
    auto* view = spot->object().getBelow<MeshView>(Object::Inactive::Skip);
    return view ? view->mesh() : "";
  }
  RunningGame game;
};

TEST_F(Spots, ASkinIsPaidOnceAndWornAfterARestart) {
  EXPECT_THAT(Look(All("walls").at(0)), HasSubstr("shabby"));
  EXPECT_THAT(game.Refused("console buy-skin walls 2"), HasSubstr("too dear"));
  game.TakeFaults();
  game.Do("console add-currency DT 40");
  // Skin 2 is bought, left for skin 0 and asked for again, so a second charge for it would show in
  // the balance checked below.
  for (int skin : {2, 0, 2}) {
    game.Do("console buy-skin walls " + std::to_string(skin));
    game.Do("run 0.5");
  }
  game.Do("console buy-skin kitchenFloor 1");
  EXPECT_EQ(game.Balance("DT"), 20);

  game.Restart();
  EXPECT_THAT(Look(All("walls").at(0)), HasSubstr("diner"));
  EXPECT_EQ(Material(*All<QuorShaderGroupSkinManager>("kitchenFloor").at(0)->object().get<MeshView>()).number("_UV1"),
            1);
  EXPECT_THAT(Look(All("diningFloor").at(0)), HasSubstr("planks")) << "a new game has it already";
  // Nothing in this test touches the lamps, and a spot without a stored choice answers -1.
  EXPECT_EQ(game.Get<DecorationAccessor>().GetDecorationPref("lamps"), -1);
}

TEST_F(Spots, AllTablesWearTheSameAlsoThoseThatComeLater) {
  auto looks = [&] {
    std::vector<std::string> meshes;
    for (auto* table : All("tables")) meshes.push_back(Look(table));
    return meshes;
  };
  game.Do("console wear-skin tables 2");
  game.Do("run 1");
  // The size is checked as well because Each also passes on an empty list.
  EXPECT_THAT(looks(), AllOf(SizeIs(Ge(8)), Each(HasSubstr("diner"))));
  game.Restart();
  EXPECT_THAT(looks(), Each(HasSubstr("diner")));
}

TEST_F(Spots, ASkinIsTriedOnWhileTheSpotHasTheFocus) {
  auto* lamps = All("lamps").at(0);
  EXPECT_FALSE(lamps->Preview(3, nullptr));
  lamps->ChangeFocus(true);
  game.Do("run 0.2");
  // Preview answers whether it took effect: false without the focus, as above, and true once the
  // focus has been given.
  EXPECT_TRUE(lamps->Preview(3, nullptr));
  EXPECT_THAT(Look(lamps), HasSubstr("copper"));
  lamps->StopPreview(false);
  EXPECT_THAT(Look(lamps), HasSubstr("shabby"));
  lamps->ChangeFocus(false);
  EXPECT_FALSE(lamps->Preview(3, nullptr));
}

TEST_F(Spots, AllTablesTryASkinOnAndTakeItOffAgain) {
  auto tables = All("tables");
  auto looks = [&] {
    std::vector<std::string> meshes;
    for (auto* table : tables) meshes.push_back(Look(table));
    return meshes;
  };
  tables.at(0)->ChangeFocus(true);
  game.Do("run 0.2");
  tables[0]->Preview(2, nullptr);
  // A second preview replaces the first without a stop in between, and the single StopPreview
  // below leads back to the worn skin, not to skin 2. Only the first table has been given the
  // focus, yet all tables follow it.
  tables[0]->Preview(3, nullptr);
  EXPECT_THAT(looks(), AllOf(SizeIs(Ge(8)), Each(HasSubstr("copper"))));
  EXPECT_THAT(Look(All("lamps").at(0)), HasSubstr("shabby"));
  tables[0]->StopPreview(false);
  EXPECT_THAT(looks(), Each(HasSubstr("shabby")));
}

TEST_F(Spots, OneChangeRunsAtATime) {
  auto* plants = All("plants").at(0);
  game.Get<SkinShop>().Grant(plants->Cluster().skins[3]);
  plants->Change(3, {}).forget();
  // The change to skin 3 is still running, so this one is done at once without effect: half a
  // second later the spot wears skin 3.
  EXPECT_TRUE(plants->Change(0, {}).isDone());
  game.Do("run 0.5");
  EXPECT_THAT(Look(All("plants").at(0)), HasSubstr("copper"));
}

TEST_F(Spots, APatternFadesIntoTheNext) {
  game.Do("run 1");
  game.Do("console wear-skin kitchenFloor 3");
  auto* floor = All<QuorShaderGroupSkinManager>("kitchenFloor").at(0);
  auto values = [&] { return glm::vec3(floor->object().get<MeshView>()->values()); };
  game.Do("run 0.5");
  // x holds the pattern being left, y the one being entered and z the progress between them. Half
  // a second into the change from 0 to 3 they read 0, 3 and about 0.5; at the end x and y are both
  // 3 and z is back at 0.
  EXPECT_EQ(glm::vec2(values()), glm::vec2(0, 3));
  EXPECT_NEAR(values().z, 0.5, 0.04);
  floor->Preview(2, nullptr);
  EXPECT_EQ(values().x, 2);
  floor->StopPreview(false);
  game.Do("run 1");
  EXPECT_EQ(values(), glm::vec3(3, 3, 0));
}

TEST(DirtySpots, TheInspectorKnowsThoseThatThePlayerCouldMend) {
  TestWorld world;
  world.economy.decorationSpotEconomicData = {{"floor", 0}, {"hidden", 0}, {"later", 9}, {"clean", 0}};
  world.universeState.persistentDecorationUnlockData = {"old", "new"};
  world.Start();
  auto& holder = world.Get<DecorationsDataHolder>();
  auto& decorations = world.Get<DecorationAccessor>();
  SkinCluster cluster{""};
  for (auto* id : {"old", "new", "locked"}) cluster.skins.emplace_back().skinID = id;
  cluster.skins[0].isDirty = true;
  for (auto& spot : world.economy.decorationSpotEconomicData) {
    cluster.clusterID = spot.clusterID;
    cluster.excludeFromInspection = spot.clusterID == "hidden";
    holder.RegisterClusterData(cluster, nullptr);
  }
  decorations.SetDecorationPref("clean", 1);
  // With three skins in the cluster, 0 is the dirty one, 2 is not unlocked and 7 is out of range;
  // all three make "floor" count as dirty. "clean" wears skin 1, which is unlocked and not dirty,
  // and "hidden" is excluded from the inspection.
  for (int dirtyChoice : {0, 2, 7}) {
    decorations.SetDecorationPref("floor", dirtyChoice);
    holder.SetDirtyDecors();
    EXPECT_THAT(holder.GetDirtyDecors(), ElementsAre(testing::Field(&SkinCluster::clusterID, "floor")));
  }
  // The floor now has a clean choice, but SetDirtyDecors is not called again before the questions
  // below.
  decorations.SetDecorationPref("floor", 1);
  EXPECT_TRUE(holder.CheckForDirtyDecors());
  EXPECT_EQ(holder.GetDirtyToCleanClustersPercentage(), 0.5f);
}

TEST(DecorationMode, EachRequestSwitchesOnce) {
  RunningGame game;
  auto& mode = game.Get<DecorationModeUIManager>();
  game.Do("console switch-decoration-mode");
  EXPECT_FALSE(mode.Visibility());
  game.Do("run 2");
  EXPECT_TRUE(mode.Visibility());
  // Two requests in a row cancel out: the mode is visible before them and visible again after the
  // run.
  for (int i = 0; i < 2; ++i) game.Do("console switch-decoration-mode");
  game.Do("run 2");
  EXPECT_TRUE(mode.Visibility());
  mode.SetFocus(false);
  game.Do("console switch-decoration-mode");
  game.Do("run 2");
  // Leaving the mode also gives back the focus that was taken away above.
  EXPECT_TRUE(!mode.Visibility() && mode.Focus());
}

}  // namespace
}  // namespace ladle::world
