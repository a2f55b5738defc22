/*
 * Runs the restaurant room with a virtual clock and checks that its prefabs load, its places can
 * be reached, its guests flow through and it can be closed at any time. Game builds the engine
 * parts, binds them in a container and opens the room; each test then moves time on with loop.run.
 * Whatever is logged above Info is gathered in complaints, which several tests expect to be empty
 * at the end. The seed of the random numbers makes a run repeatable.
 */
#include <algorithm>
#include <map>
#include <string>
#include <utility>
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
#include "game/room/guest.hpp"
#include "game/room/restaurant.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "support/loose_assets.hpp"

using namespace ladle;
using testing::IsEmpty;

namespace {

/// The room as it stands in the game, without a screen or speakers.
struct Game {
  // Stands before log, whose callback writes to it, so it is built first and destroyed last.
  std::vector<std::string> complaints;
  Subscription log = console::listen([this](auto severity, std::string_view text) {
    if (severity != console::Severity::Info) complaints.emplace_back(text);
  });
  // From here on the order matters: members are built from top to bottom, and the later ones are
  // handed references to earlier ones.
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  WorldTouches touches{stage, input, interface};
  Mixer mixer{loop.clock(), content};
  Random random;
  Container container;

  explicit Game(std::uint64_t seed = 1) : random(seed) {
    // The injector and the bindings must be in place before open(), as the components of the room
    // get what they need from the container.
    stage.setInjector([this](Component& component) { container.inject(component); });
    container.bindInstance(content);
    container.bindInstance(prefabs);
    container.bindInstance(stage);
    container.bindInstance(touches);
    container.bindInstance(mixer);
    container.bindInstance(random);
    installLooseAssets(container);
    container.start();
    open();
  }
  ~Game() {
    // The container is declared after the stage and would be destroyed before it, so the scenes
    // have to be closed here while the container can still be used.
    stage.closeAll();
    loop.frame();  // components go before what they were given
    container.dispose();
  }
  void open() {
    Scene& scene = stage.open("Room");
    Object& room = prefabs.make("prefabs/room.json", scene);
    prefabs.make("worlds/USWorld/prefabs/outside.json", scene, room.find("Outside"));
    // The scan comes last because the grid has to take in both the room and what lies outside it.
    scene.part<Ground>().grid().scan();
  }
  // This is the scene opened last. After another one is opened, as in EveryPrefabIsSound, it no
  // longer means the restaurant, and with no scene open it must not be called.
  Scene& room() { return *stage.scenes().back(); }
};

struct RoomTest : testing::Test, Game {};

// Gathers leaves, and objects named as points even if they have children, parents before children.
// The search goes on below a point, so its leaves are gathered as well.
void collect(Object& object, std::vector<Object*>& found) {
  if (object.children().empty() || object.name().ends_with("Point")) found.push_back(&object);
  for (auto& child : object.children()) collect(*child, found);
}

TEST_F(RoomTest, EveryPrefabIsSound) {
  Scene& scene = stage.open("Store room");
  // An empty prefix lists every address, so prefabs of the worlds, such as
  // worlds/USWorld/prefabs/outside.json, are made as well. Faults show up only as complaints.
  for (auto& address : content.list(""))
    if (address.find("prefabs/") != std::string::npos) prefabs.make(address, scene).destroy();
  EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(RoomTest, PeopleReachEveryPlaceMadeForThem) {
  const PathGrid& ground = room().part<Ground>().grid();
  std::vector<Object*> all, places;
  for (auto& root : room().roots()) collect(*root, all);
  for (Object* object : all) {
    bool isForPeople = object->path().find("/Places/") != std::string::npos || object->name().starts_with("Chair") ||
                       object->name().ends_with("Point");
    // Places above the floor are left out, since the grid can only lead to points on the ground.
    if (isForPeople && object->position().y < 0.1f) places.push_back(object);
  }
  // Guards against a renamed folder or object: with an empty list the loop below would pass
  // without checking anything.
  EXPECT_GT(places.size(), 60u);
  std::vector<glm::vec3> way;
  for (Object* place : places) {
    ASSERT_TRUE(ground.findPath({-22, 0, -24}, place->position(), way));
    // A path can be found and still end short of the place, so its last point is compared too. The
    // grid is printed to show where the way is blocked.
    EXPECT_LT(glm::distance(way.back(), place->position()), 0.001f) << place->path() << "\n" << ground.text();
  }
}

/// Who stands where, and how many have eaten: two runs that agree on this are the same.
std::string snapshot(Scene& scene) {
  // Height is left out, and the rest is written with six decimals, so even a small drift between
  // two runs changes the text.
  std::string text = std::to_string(scene.get<room::Restaurant>()->guestsServed());
  for (auto* person : scene.getAll<room::Person>()) {
    glm::vec3 place = person->object().position();
    text += " " + std::to_string(place.x) + "," + std::to_string(place.z);
  }
  return text;
}

TEST(SameSeed, GivesTheSameRun) {
  std::vector<std::string> runs;
  // The third run has another seed and must differ; otherwise equal texts could just mean that the
  // seed has no effect.
  for (std::uint64_t seed : {1, 1, 2}) {
    Game game(seed);
    game.loop.run(90);
    runs.push_back(snapshot(game.room()));
  }
  EXPECT_EQ(runs[0], runs[1]);
  EXPECT_NE(runs[0], runs[2]);
}

TEST_F(RoomTest, SixtyGuestsComeEatAndLeaveForTenMinutes) {
  auto& restaurant = *room().get<room::Restaurant>();
  restaurant.SetPace(60, 0.5f);
  // For each guest, the last position and the number of seconds in a row without moving.
  std::map<room::Guest*, std::pair<glm::vec3, int>> last;
  int longest = 0, most = 0;
  for (int second = 0; second < 600; ++second) {
    loop.run(1);
    most = std::max(most, restaurant.guestsHere());
    for (auto* guest : room().getAll<room::Guest>()) {
      auto& [place, still] = last[guest];
      bool isHere = guest->object().isActive();
      // Moving 0.01 or more within a second, or being inactive, sets the count back to 0. A guest
      // who sits for 40 s reaches 40, which is allowed; 60 counts as stuck.
      still = isHere && glm::distance(place, guest->object().position()) < 0.01f ? still + 1 : 0;
      place = guest->object().position();
      longest = std::max(longest, still);
    }
  }
  // Shows that the room was really crowded, without which the check for stuck guests would mean
  // little.
  EXPECT_GE(most, 50);
  EXPECT_LT(longest, 60) << "somebody is stuck";
  EXPECT_GT(restaurant.guestsServed(), 200);
  // With a pace of 0 nobody new comes, and three minutes must be enough for those inside to finish
  // and leave.
  restaurant.SetPace(0, 1);
  loop.run(180);
  EXPECT_EQ(restaurant.guestsHere(), 0) << "everybody is served and gone";
  EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(RoomTest, ClosesAtAnyMomentOfItsLife) {
  for (int i = 0; i < 100; ++i) {
    stage.close(room());
    // As in the destructor, a frame follows the closing, here before the new room opens.
    loop.frame();
    open();
    // Every tenth round, starting with the first, runs for 25 s so that guests are about; the
    // others close the room after 0.1 s, while it is still starting.
    loop.run(i % 10 ? 0.1 : 25);
  }
  EXPECT_THAT(complaints, IsEmpty());
}

}  // namespace
