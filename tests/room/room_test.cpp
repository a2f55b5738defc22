/*
 * Sets up the room with the game's content on a virtual clock, then checks that each prefab can be
 * made without a complaint and that people can walk to the places meant for them. The fixture
 * gathers what the console reports above Info, binds the engine's parts into a container, installs
 * the room and starts it. The tests look at the scene that was opened last.
 */
#include "room/room.hpp"

#include <string>
#include <vector>

#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/input/input.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/world_touches.hpp"
#include "engine/world/path_walker.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"

using namespace ladle;
using testing::IsEmpty;

namespace {

/// The room as it stands in the game, without a screen or speakers.
struct RoomTest : testing::Test {
  std::vector<std::string> complaints;
  // Subscribed before the members below are built, so that their complaints are heard too.
  Subscription log = console::listen([this](auto severity, std::string_view text) {
    if (severity != console::Severity::Info) complaints.emplace_back(text);
  });
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  WorldTouches touches{stage, input, interface};
  Mixer mixer{loop.clock(), content};
  Random random{1};
  Container container;

  RoomTest() {
    // Has to be in place before start(), since components that are made from then on get their
    // dependencies through it.
    stage.setInjector([this](Component& component) { container.inject(component); });
    container.bindInstance(content);
    container.bindInstance(prefabs);
    container.bindInstance(stage);
    container.bindInstance(touches);
    container.bindInstance(mixer);
    container.bindInstance(random);
    container.install<room::Installer>();
    container.start();
  }
  ~RoomTest() override {
    // The components were injected from the container, so their scenes close while it still
    // stands.
    stage.closeAll();
    container.dispose();
  }
  Scene& room() { return *stage.scenes().back(); }
};

void collect(Object& object, std::vector<Object*>& found) {
  // Objects that only group others are passed over, except those called a Point, which count even
  // with children.
  if (object.children().empty() || object.name().ends_with("Point")) found.push_back(&object);
  for (auto& child : object.children()) collect(*child, found);
}

TEST_F(RoomTest, EveryPrefabIsSound) {
  Scene& scene = stage.open("Store room");
  for (auto& address : content.list("prefabs")) prefabs.make(address, scene).destroy();
  EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(RoomTest, PeopleReachEveryPlaceMadeForThem) {
  const PathGrid& ground = room().part<Ground>().grid();
  std::vector<Object*> all, places;
  for (auto& root : room().roots()) collect(*root, all);
  for (Object* object : all) {
    bool isForPeople = object->path().find("/Places/") != std::string::npos || object->name().starts_with("Chair") ||
                       object->name().ends_with("Point");
    // Only what stands on the floor is tested; anything at a height of 0.1 or more is left out.
    if (isForPeople && object->position().y < 0.1f) places.push_back(object);
  }
  // Without this, a renamed folder could leave the list empty and the loop below would pass
  // untried.
  EXPECT_GT(places.size(), 60u);
  std::vector<glm::vec3> way;
  for (Object* place : places) {
    ASSERT_TRUE(ground.findPath({-22, 0, -24}, place->position(), way));
    // A way may be found and still end beside the place, so its last point is compared as well.
    EXPECT_LT(glm::distance(way.back(), place->position()), 0.001f) << place->path() << "\n" << ground.text();
  }
}

}  // namespace
