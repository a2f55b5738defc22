// Small components that only prefabs name.
#include <gtest/gtest.h>

#include "engine/device/string_tables.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/models/localized_string_finder.hpp"
#include "support/running_game.hpp"

using namespace ladle;

namespace {

struct PrefabHelpers : testing::Test {
  // The prefab must be written before the game starts, because the game takes the temporary folder
  // as its content and loads the prefab from there by name.
  Object& Make(std::string_view prefab) {
    content.write("made.json", prefab);
    game.emplace(Driver::Settings{.content = {content.path()}});
    return game->Get<Prefabs>().make("made.json", game->driver().world().WorldScene());
  }
  // Declared before the game so that the folder outlives it.
  TemporaryFolder content;
  std::optional<RunningGame> game;
};

TEST_F(PrefabHelpers, APatternIsChosenForOneModelAlone) {
  Object& models = Make(R"({"components": {"UVShaderInitializer": {"meshRenderer": "One", "UVs": 3}}, "children": {
      "One": {"components": {"MeshView": {"mesh": "meshes/food/plate.json", "values": [0, 0, 5, 6]}}},
      "Other": {"components": {"MeshView": {"mesh": "meshes/food/plate.json"}}}}})");
  // The pattern 3 replaces the first two values and leaves 5 and 6 alone. The other model has the
  // same mesh and must keep its 0, so the change may not reach what the two share.
  EXPECT_EQ(models.children()[0]->get<MeshView>()->values(), glm::vec4(3, 3, 5, 6));
  EXPECT_EQ(models.children()[1]->get<MeshView>()->values().x, 0);
}

TEST_F(PrefabHelpers, TextsAreLookedUpAgainAtAnyDepth) {
  Object& sign = Make(R"({"components": {"LocalizedStringFinder": {}}})");
  auto& texts = game->Get<StringTables>();
  auto& label = sign.addChild("Board").addChild("Text").add<Label>();
  std::string before, after;
  // This listener hears of the new language before the label does, so the label still shows
  // English at first. Its text can turn German within the callback only if FindLocalizedStrings
  // reaches it, two levels below the sign.
  auto beforeTheLabelHears = texts.localeChanged().add([&](const Locale&) {
    before = label.text();
    sign.get<world::LocalizedStringFinder>()->FindLocalizedStrings();
    after = label.text();
  });
  label.setKey("Common/saveTroubleTitle");
  texts.select("de");
  EXPECT_EQ(before, texts.text("Common", "saveTroubleTitle", "en"));
  EXPECT_EQ(after, texts.text("Common", "saveTroubleTitle", "de"));
}

}  // namespace
