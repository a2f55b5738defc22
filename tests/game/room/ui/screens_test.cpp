#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/content/spread.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/input/input.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/painter.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/container.hpp"
#include "kernel/loop.hpp"
#include "support/loose_assets.hpp"

using namespace ladle;

namespace {

/// Plays the real screens, by touches alone.
struct Screens : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  StringTables texts{std::make_unique<ContentTexts>(content), "en"};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  Container container;
  Atlas atlas{Fonts::shared()};
  Icons icons{atlas, iconList(content)};
  Painter painter{atlas, icons};
  std::vector<std::string> logged;
  Subscription log = console::listen([this](auto, std::string_view text) { logged.emplace_back(text); });

  Screens() {
    icons.setFiles([this](std::string_view address) { return content.file(address); });
  }
  ~Screens() override {  // components go before what they were given
    stage.closeAll();
    loop.frame();
  }
  Object* find(std::string_view ending) {
    for (auto& touchable : interface.touchables())
      if (touchable.object->path().ends_with(ending)) return touchable.object;
    return nullptr;
  }
  void tap(std::string_view ending) {
    for (auto& touchable : interface.touchables()) {
      if (!touchable.object->path().ends_with(ending)) continue;
      glm::vec2 middle = touchable.corner + touchable.size / 2.f;
      input.press(0, middle);
      input.release(0, middle);
      loop.run(0.5);
      return;
    }
    ADD_FAILURE() << "nothing to tap called " << ending;
  }
};

TEST_F(Screens, ProductsSlideInAreBoughtAndSlideOut) {
  container.bindInstance(content);
  container.bindInstance(prefabs);
  container.bindInstance(stage);
  container.bindInstance(icons);
  container.bindInstance(texts);
  installLooseAssets(container);
  container.start();
  Scene& scene = stage.open("Screens");
  scene.setInjector([this](Component& component) { container.inject(component); });
  prefabs.make("screens/hud.json", scene);
  loop.run(0.1);
  tap("Missions/2");
  EXPECT_EQ(find("Missions/2")->find("Bar/Text")->get<Label>()->text(), "0/40");
  EXPECT_EQ(find("Panel/Close"), nullptr);

  tap("Buttons/Menu");
  interface.paint(painter);
  EXPECT_GT(painter.quads(), 300);
  EXPECT_EQ(painter.drawCalls(), 1);
  EXPECT_EQ(find("Buttons/Menu"), nullptr) << "the panel covers it";
  auto* list = scene.get<RecyclingList>();
  ASSERT_TRUE(list);
  EXPECT_GT(list->count(), 50);
  EXPECT_LT(list->itemsInSight().size(), 7u);
  std::string level = list->row(0)->find("Level")->get<Label>()->text();
  tap("List/0/Buy");
  EXPECT_EQ(level, "Lv 3");
  EXPECT_EQ(list->row(0)->find("Level")->get<Label>()->text(), "Lv 4");
  tap("Panel/Close");
  EXPECT_EQ(find("Panel/Close"), nullptr);
  EXPECT_TRUE(find("Offers/Gift"));
  EXPECT_THAT(logged, testing::ElementsAre());
}

TEST_F(Screens, TellWhyNothingWasBought) {
  container.bindInstance(texts);
  container.start();
  Scene& scene = stage.open("Screens");
  scene.setInjector([this](Component& component) { container.inject(component); });
  Object& prompt = *prefabs.make("screens/prompts.json", scene).find("Refusal");
  console::report(std::make_exception_ptr(std::runtime_error("a fault")), "testing");
  EXPECT_FALSE(prompt.isActive());
  console::report(std::make_exception_ptr(world::Refusal(*this, world::Refusal::Reason::TooExpensive)), "testing");
  EXPECT_TRUE(prompt.isActive());
  EXPECT_EQ(prompt.find("Text")->get<Label>()->text(), "Not enough coins");
  loop.run(2);
  EXPECT_FALSE(prompt.isActive());
}

}  // namespace
