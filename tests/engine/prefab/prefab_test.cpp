/*
 * Writes small JSON files into a temporary folder, makes objects from them and checks the trees
 * and the messages. The fixture links folder, content, prefabs and scene, and collects what is
 * logged in one list that grows over a test. Faults are expected to be reported with file and line
 * while the rest is still built.
 */
#include <filesystem>
#include <fstream>

#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Bell {
  virtual ~Bell() = default;
  virtual int rings() const = 0;
};

}  // namespace

namespace ladle {

struct BrassBell : Component, Bell {
  int tone = 3;
  int rings() const override { return tone; }
  DESCRIBED(BrassBell);
};
FIELDS(BrassBell, tone)

struct Waitress : Component {
  float speed = 3;
  Ref<Bell> bell;
  Ref<Object> tray;
  int toneAtStart = 0;
  // Keeps what the bell rang at this moment, or -1 without one, which shows whether references
  // were set before the hook.
  void created() override { toneAtStart = bell ? bell->rings() : -1; }
  DESCRIBED(Waitress);
};
FIELDS(Waitress, speed, bell, tray)

}  // namespace ladle

namespace {

struct PrefabTest : testing::Test {
  // The process id keeps test programs that run at the same time out of each other's files.
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("ladle-prefabs-" + std::to_string(getpid()));
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{{folder}};
  Prefabs prefabs{content};
  Scene scene{"Room"};
  std::vector<std::string> logged;
  // Declared after the list it writes to, so listening ends before the list is destroyed.
  Subscription log = console::listen([this](auto, std::string_view text) { logged.emplace_back(text); });

  PrefabTest() {
    std::filesystem::create_directories(folder);
    console::setEcho(console::Echo::Off);
  }
  ~PrefabTest() {
    std::filesystem::remove_all(folder);
    console::setEcho(console::Echo::All);
  }
  void write(const char* name, const char* text) { std::ofstream(folder / name) << text; }
};

TEST_F(PrefabTest, BuildsTreesWithReferencesAndVariants) {
  write("waitress.json", R"({
    "tag": "Staff", "scale": 2, "position": [1, 0, 0],
    "components": {"Waitress": {"bell": "../waitress/Hand/Bell", "tray": "Hand", "speed": 4}},
    "children": {"Hand": {"position": [0, 1, 0], "children": {"Bell": {"components": {"BrassBell": {}}}}}, "Hat": {}}
  })");
  write("head.json", R"({
    "extends": "waitress.json", "position": [5, 0, 0],
    "components": {"Waitress": {"speed": 9, "bell": "/Hand/Bell"}},
    "children": {"Hat": null, "Hand": {"children": {"Bell": {"components": {"BrassBell": {"tone": 8}}}}}}
  })");
  // The variant is laid over its base: tag, scale and tray stay, speed and tone are replaced, and
  // null takes Hat away. The base's path to the bell goes by the name waitress, but the root is
  // now called head, so the variant gives a path from the root.
  Object& head = prefabs.make("head.json", scene);
  EXPECT_THAT(logged, ElementsAre());
  EXPECT_EQ(head.name(), "head");
  EXPECT_EQ(head.tag(), "Staff");
  // Hand's height of 1 is doubled by the root's scale and added to its place at (5, 0, 0).
  EXPECT_EQ(head.find("Hand")->position(), glm::vec3(5, 2, 0));
  EXPECT_EQ(head.find("Hat"), nullptr);
  Waitress& waitress = *head.get<Waitress>();
  EXPECT_EQ(waitress.speed, 9);
  EXPECT_EQ(waitress.tray, head.find("Hand"));
  EXPECT_EQ(waitress.toneAtStart, 8);  // references are there before the first hook
}

TEST_F(PrefabTest, TakesTheFilesOfAFolderAsChildren) {
  std::filesystem::create_directories(folder / "bar/within");
  write("bar.json", R"({"childrenFrom": "bar/", "children": {"Tap": {}, "Stool": {"tag": "Red"}, "Piano": null}})");
  write("pub.json", R"({"extends": "bar.json", "children": {"Shelf": {"tag": "Oak"}, "Darts": {}}})");
  for (auto name : {"bar/Clock.json", "bar/20-Lamp.json", "bar/10-Shelf.json", "bar/Stool.json", "bar/Piano.json"})
    write(name, R"({"tag": "Plain", "scale": 2})");
  write("bar/within/Mouse.json", "{}");
  write("bar/30-Lamp.json", "{}");
  std::vector<std::string> children;
  // Children named in bar.json come first, then the folder's others by file name, then what the
  // variant adds. The number in 10-Shelf only sorts and is dropped from the name. Stool takes its
  // scale from the file and its tag from the entry, null keeps Piano out in spite of its file, and
  // files in subfolders are not taken.
  for (auto& child : prefabs.make("pub.json", scene).children())
    children.push_back(child->name() + " " + child->tag() + (child->localPose().scale.x == 2 ? " big" : ""));
  EXPECT_THAT(children,
              ElementsAre("Tap ", "Stool Red big", "Shelf Oak big", "Lamp Plain big", "Clock Plain big", "Darts "));
  EXPECT_THAT(logged, ElementsAre(HasSubstr("bar/30-Lamp.json: its folder has another child")));
}

TEST_F(PrefabTest, FaultsAreNamedAndLeftOut) {
  write("bad.json", R"({
    "colour": "red",
    "components": {
      "Waiter": {},
      "Waitress": {"speed": "fast",
                   "bell": "Nowhere", "hat": 1}
    },
    "children": {"Loop": {"extends": "bad.json"}}
  })");
  write("broken.json", "{ \"tag\": ");
  write("box.json", R"({"tag": "Placeholder"})");
  prefabs.setPlaceholder("box.json");
  Object& bad = prefabs.make("bad.json", scene);
  EXPECT_EQ(bad.get<Waitress>()->speed, 3);
  EXPECT_THAT(logged, testing::UnorderedElementsAre(
                          HasSubstr("bad.json:8"), HasSubstr("bad.json:2: objects have no \"colour\""),
                          HasSubstr("bad.json:4: there is no component \"Waiter\""), HasSubstr("bad.json:5: speed"),
                          HasSubstr("bad.json:6: bell: there is no"), HasSubstr("bad.json:6: hat")));
  // Incomplete JSON, a missing file and a path that leads out of the content folder all end in the
  // placeholder.
  EXPECT_EQ(prefabs.make("broken.json", scene).tag(), "Placeholder");
  EXPECT_EQ(prefabs.make("missing.json", scene).tag(), "Placeholder");
  EXPECT_EQ(prefabs.make("../../etc/passwd", scene).tag(), "Placeholder");
}

TEST_F(PrefabTest, ChildrenInAListAreNone) {
  write("list.json", R"({"tag": "Shelf", "children": [{}, {"tag": "Jar"}, {}], "components": [{}]})");
  Object& shelf = prefabs.make("list.json", scene);
  EXPECT_EQ(shelf.tag(), "Shelf");
  EXPECT_TRUE(shelf.children().empty());
  // Other messages may come too, as the components are a list as well.
  EXPECT_THAT(logged, testing::Contains(HasSubstr("list.json:1: children are described by")));
}

}  // namespace
