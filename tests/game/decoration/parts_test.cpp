/*
 * Checks single decoration components on prefabs that the tests write themselves as JSON. Each
 * test has Make put its prefab into the "Spots" scene of a running game, then drives the component
 * through its methods or the console and reads back meshes, shader values, positions or active
 * flags. Game time is advanced with game.Do("run ..."), so checks before and after such a call
 * tell immediate effects from delayed ones.
 */
#include <gmock/gmock.h>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/call.hpp"
#include "engine/ui/button.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/decoration/skins/quor_game_object_skin_manager.hpp"
#include "game/decoration/skins/quor_shader_skin_managers.hpp"
#include "game/decoration/skins/skin_parts.hpp"
#include "game/decoration/ui/decoration_ui_view.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

/// A running game in which a test makes a prefab of its own.
struct DecorationParts : testing::Test {
  // Each call overwrites the same part.json, so a test that needs two prefabs makes them one after
  // the other. The short run lets the new object take part in the game before the test touches it.
  Object& Make(const std::string& text) {
    content.write("part.json", text);
    Object& made = game.Get<Prefabs>().make("part.json", game.driver().container().get<Scene>("Spots"));
    game.Do("run 0.1");
    return made;
  }
  static void Call(Object& target, const char* method, int index) { ladle::Call{&target, method, index}(); }

  // Must stay above game: its path goes into the game's settings, and members are built in this
  // order and destroyed in reverse, so the folder outlives the game.
  TemporaryFolder content;
  RunningGame game{{.content = {content.path()}}};
};

TEST_F(DecorationParts, ATesterUnlocksAndChangesAPlainSkin) {
  Object& spot = Make(R"({"components": {
    "MeshView": {"mesh": "meshes/dining/lamp.json"}, "SkinTester": {"skinManager": "."},
    "MeshSkinManager": {"meshRenderer": ".", "skinCluster": {"skins": [{"skinID": "palm", "mesh": "meshes/plants/palm.json"}]}}}})");
  // The same Change(0) is sent twice; before the unlock it leaves the lamp mesh as it was.
  Call(spot, "Change", 0);
  EXPECT_EQ(spot.get<MeshView>()->mesh(), "meshes/dining/lamp.json");
  Call(spot, "Unlock", 0);
  Call(spot, "Change", 0);
  EXPECT_EQ(spot.get<MeshView>()->mesh(), "meshes/plants/palm.json");
}

TEST_F(DecorationParts, MeshesThatJoinASpotTakeItsPatternAtTheNextChange) {
  const char* tiles = R"({"components": {
    "MeshView": {"mesh": "meshes/floors/kitchen-tiles.json", "valueNames": ["_UV1", "_UV2", "_Progress"]}}})";
  MeshView *first = Make(tiles).get<MeshView>(), *second = Make(tiles).get<MeshView>();
  auto* floor = first->scene().getAll<QuorShaderGroupSkinManager>().at(0);
  game.Do("console wear-skin kitchenFloor 3");
  floor->AddRenderer({first});
  floor->AddRenderer({second});
  game.Do("run 1.1");
  // Joining alone does not bring the pattern: skin 3 was chosen before the mesh joined, and it
  // still shows 0 after 1.1 seconds.
  EXPECT_EQ(second->values().x, 0);
  floor->Change(3, {}).forget();
  EXPECT_EQ(first->values().x, 3);
  EXPECT_EQ(second->values().x, 3);
}

TEST_F(DecorationParts, ATablesPlacesFollowThoseOfItsSkin) {
  Object& table = Make(R"({
    "components": {"QuorTableTransformSet": {"chair1": "Chair"}},
    "children": {
      "Chair": {"components": {"ListenableTransform": {}}},
      "Skin": {
        "components": {"QuorTableTransformSet": {"chair1": "Stool"}},
        "children": {"Stool": {"position": [2, 0, 1], "rotation": [0, 90, 0], "components": {"ListenableTransform": {}}}}}}})");
  // Places are matched by the key "chair1", not by the children's names, so Chair takes the
  // position and the quarter turn of Stool.
  table.get<QuorTableTransformSet>()->UpdateTransforms(*table.find("Skin")->get<QuorTableTransformSet>());
  EXPECT_EQ(table.find("Chair")->position(), glm::vec3(2, 0, 1));
  EXPECT_NEAR(table.find("Chair")->forward().x, 1, 1e-4);
}

TEST_F(DecorationParts, ThingsComeAndGoWithTheMode) {
  Object& view = Make(R"({
    "components": {
      "DecorationUIView": {"openButton": "Button", "exitButton": "Button", "blockerUI": "Blocker", "objectsActiveInDecorationMode": ["Tools"]},
      "GameObjectDecorationModeVisibilitySwitcher": {"gameObjects": ["Guest"]}},
    "children": {"Button": {"components": {"Rectangle": {}, "Button": {}}}, "Blocker": {"active": false}, "Tools": {"active": false}, "Guest": {}}})");
  view.get<DecorationUIView>()->SwitchDecoration();
  EXPECT_TRUE(view.find("Blocker")->isOn() && view.find("Guest")->isOn());
  // Both the open and the exit button are this one object, so a single check covers the two while
  // the switch is under way.
  EXPECT_FALSE(view.find("Button")->get<Button>()->isInteractable());
  game.Do("run 2");
  EXPECT_TRUE(view.find("Tools")->isOn() && view.find("Button")->get<Button>()->isInteractable());
  EXPECT_FALSE(view.find("Blocker")->isOn() || view.find("Guest")->isOn());
}

}  // namespace
}  // namespace ladle::world
