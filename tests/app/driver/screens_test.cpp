/*
 * Writes small screens as JSON, opens them in a running game and compares the faults that the game
 * reports with those expected. The helpers child, button, label and list nest into one another to
 * make the text, and Open puts it into a file of the content folder and makes an object from it.
 * TakeFaults hands over the faults and forgets them, so a loop over many screens takes those of
 * one before it destroys it and opens the next. Other tests steer the game by text commands, where
 * Refused gives the message of a command that failed.
 */
#include <sstream>

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "app/host/host.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/scene_pictures.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A member of "children", its bottom left corner at x and y.
std::string child(const std::string& name, glm::ivec4 at, const std::string& components, std::string children = "") {
  std::ostringstream json;
  // The last two of the four numbers are width and height. Every member ends with a comma, even
  // the last, so that members join with a plain +; the reader of these files has to put up with a
  // comma before a closing brace.
  json << '"' << name << R"(": {"components": {"Rectangle": {"anchor": [0, 0], "position": [)" << at.x << ", " << at.y
       << R"(], "size": [)" << at.z << ", " << at.w << "]}, " << components << R"(}, "children": {)" << children
       << "}},";
  return json.str();
}
std::string button(const std::string& name, glm::ivec4 at, const std::string& children = "") {
  return child(name, at, R"("Button": {})", children);
}
// The member is called "Text" whatever it shows, so its path on a bare screen is s/Text and a
// neighbour can name it, as "mark": "Text" does below.
std::string label(const std::string& fields, glm::ivec4 at = {100, 100, 600, 60}) {
  return child("Text", at, R"("Label": {)" + fields + "}");
}
/// It scrolls up and down over rows that are twice as high as itself, and begins at their top.
std::string list(const std::string& children) {
  // The rows reach from -900 to 900 while the view reaches from 0 to 900, so their upper half
  // shows first. The list begins at x -1000, so a child's x in the rows is 1000 more than its x on
  // the screen.
  return child("List", {-1000, 0, 3000, 900}, R"("ScrollView": {}, "Mask": {})",
               child("Rows", {0, -900, 3000, 1800}, R"("Box": {})", children));
}
// Its place among its siblings decides what it hides: after them it covers the whole screen of
// 1080 x 1920, before them it lies beneath.
const std::string blocker = button("Blocker", {0, 0, 1080, 1920});

struct Screens : testing::Test {
  /// A screen called "s" that covers the game.
  Object& Open(const std::string& children) {
    // The count gives each screen a folder of its own, "1/s.json" and then "2/s.json", so none is
    // made from the text of an earlier one. Paths in the faults still begin with "s".
    std::string address = std::to_string(++count) + "/s.json";
    // Ground comes first and so lies under the other children. A smaller button that lies wholly
    // on it does not count as overlapping it.
    content.write(address, R"({"components": {"Canvas": {"order": 5000}}, "children": {)" +
                               button("Ground", {0, 0, 1080, 1920}) + children + "}}");
    Host& host = game.driver().host();
    return host.prefabs().make(address, host.stage().lasting());
  }

  int count = 0;
  // This stands before the game because the game's initializer asks for its path, and because
  // members are destroyed in reverse order, so the folder outlives the game that reads from it.
  TemporaryFolder content;
  RunningGame game{{.content = {content.path()}}};
};

TEST_F(Screens, FaultsNameWhatIsWrongAndWhere) {
  // Contains and HasSubstr let a case name a part of one fault and ignore further ones. In the
  // first overlap A ends at 100 + 100 = 200 and B begins at 180, so they share 20 pixels, and the
  // later of the two is blamed.
  const std::pair<std::string, const char*> cases[] = {
      {button("A", {100, 100, 200, 80}), "s/A: the touch area is 200 x 80, under 96"},
      {button("A", {1000, 100, 100, 100}), "s/A: the touch area lies outside the screen"},
      {button("A", {2000, 100, 100, 100}), "s/A: the touch area lies outside the screen"},
      {button("A", {100, 100, 100, 100}) + button("B", {180, 100, 100, 100}),
       "s/B: the touch area overlaps that of s/A"},
      {button("A", {100, 100, 100, 100}) + button("B", {100, 100, 100, 100}),
       "s/B: the touch area overlaps that of s/A"},
      {list(button("Beside", {100, 1000, 100, 100})), "s/List/Rows/Beside: no scrolling brings"},
      {list(button("Below", {1100, -200, 100, 100})), "s/List/Rows/Below: no scrolling brings"},
      {label(R"("fixed": "Far too long for it")", {100, 100, 90, 60}),
       "s/Text: the text \"Far too long for it\" is cut"},
      {label(R"("fixed": "Flat")", {100, 100, 300, 12}), "and has 300 x 12"},
      {label(R"("fixed": "Over the edge")", {900, 100, 400, 60}), "runs out of the screen"},
      {label(R"("key": "Common/moon")"), "s/Text: the text \"[moon]\" is missing"},
      {label(R"("fixed": "Level {0}")"), "has a place that nobody filled"},
      {label(R"("sample": "Soup")"), "is its prefab's sample"},
      {label(R"("text": "<sprite name=Unheard>")"), "s/Text: the icon \"Unheard\" is missing"},
      {child("I", {0, 0, 90, 90}, R"("ImageView": {"icon": "Unheard"})"), "s/I: the icon \"Unheard\" is missing"},
      {child("I", {0, 0, 90, 90}, R"("ImageView": {"picture": "none.png"})"), "s/I: its picture is missing"},
      {R"("P": {"tag": "Placeholder"})", "s/P: a placeholder stands in for it"},
  };
  for (auto& [children, fault] : cases) {
    Object& screen = Open(children);
    EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr(fault)));
    // Otherwise this screen would still be open beneath that of the next case.
    screen.destroy();
  }
}

TEST_F(Screens, APictureThatIsReadAsideComesLaterAndGoesWithItsLastView) {
  auto& pictures = Open(button("A", {100, 100, 96, 96})).scene().part<ScenePictures>();
  pictures.readAside();
  const std::string house = "boot/street/trattoria-locked.png";
  // Ready means that the reading is over, not that it went well: the missing none.png becomes
  // ready too, and get then throws.
  EXPECT_FALSE(pictures.isReady(house) || pictures.isReady("none.png"));
  game.Do("run 0.5");
  ASSERT_TRUE(pictures.isReady(house) && pictures.isReady("none.png"));
  EXPECT_ANY_THROW(pictures.get("none.png"));
  // The pointer that get returns dies with this statement. The sheet has to go with it, which
  // shows that the pictures keep no owning pointer of their own.
  std::weak_ptr<Sheet> sheet = pictures.get(house);
  EXPECT_TRUE(sheet.expired());
}

TEST_F(Screens, WhatIsMeantSoIsNoFault) {
  const std::string small = button("Small", {0, 0, 50, 50});
  // Each case comes close to a fault. A ends at 100 + 96 = 196, where B begins, and 96 is just
  // large enough. Buy sticks 50 out of Card but is its child. Panel hides A, so what B shares with
  // A does not count. Half out would reach down to 50, but the mask cuts it at 100, where Footer
  // ends. Last starts at -900 and can be scrolled into view.
  const std::string cases[] = {
      button("A", {100, 100, 96, 96}) + button("B", {196, 100, 96, 96}),
      button("Card", {100, 100, 400, 400}, button("Buy", {350, 0, 100, 100})),
      button("Card", {100, 100, 400, 400}) + button("Buy", {120, 120, 100, 100}),
      button("A", {100, 100, 100, 100}) + child("Panel", {0, 0, 500, 500}, R"("Box": {})") +
          button("B", {150, 100, 100, 100}),
      small + label(R"("sample": "Soup")") + blocker,
      child("Faded", {0, 0, 500, 500}, R"("CanvasGroup": {"alpha": 0})", small),
      button("Footer", {0, 0, 500, 100}) +
          child("List", {0, 100, 500, 500}, R"("Mask": {})",
                button("Half out", {0, -50, 500, 100}) + button("Out", {0, -900, 500, 100})),
      list(button("Last", {1100, 0, 100, 100}) + button("Half out", {2000, 1000, 100, 100})),
      child("Sign", {0, 0, 100, 100}, R"("Box": {})", label(R"("fixed": "{ } [Guild]")")),
  };
  for (auto& children : cases) {
    Object& screen = Open(children);
    EXPECT_THAT(game.TakeFaults(), IsEmpty()) << children;
    screen.destroy();
  }
}

TEST_F(Screens, WhatOnlyJustPopsUpIsNoFault) {
  // The variable hides the function of the same name even within its own initializer, hence the
  // leading colons.
  Object& button = *Open(::button("New", {100, 100, 200, 100})).find("New");
  // At this scale the button measures 180 x 90, which is under 96, but the tween is on its way to
  // the full 200 x 100.
  button.setLocalScale({0.9f, 0.9f, 1});
  scaleTo(button, {1, 1, 1}, 0.2);
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
}

TEST_F(Screens, WhatNoScrollingBringsIntoViewCannotBeTapped) {
  // Both are at a height that shows; only x differs. Beside lands at 100 - 1000 = -900, off the
  // screen, and Near at 1100 - 1000 = 100.
  Object& screen = Open(list(button("Beside", {100, 1000, 100, 100}) + button("Near", {1100, 1000, 100, 100})));
  EXPECT_THAT(game.Refused("tap Beside"), HasSubstr("nothing to touch"));
  game.Do("tap Near");
  screen.destroy();
}

TEST_F(Screens, ErrorsOfBothLogsAreToldOnceAlsoAfterARestart) {
  game.Get<zeph::IZephLogger>().E("No {0} left", {"leek"});
  game.Get<zeph::IZephLogger>().W("Few leeks");
  console::error("the oven is cold");
  // Taking the faults only after the restart shows that they outlive the game that logged them.
  // The warning is not among them.
  game.Restart();
  EXPECT_THAT(game.TakeFaults(), ElementsAre("logged: No leek left", "logged: the oven is cold"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
}

TEST(RunningGame, FailsTheTestForAFaultThatNobodyTook) {
  // The temporary game is destroyed within the macro with its fault still untaken, and the failure
  // this raises is the one the macro catches.
  EXPECT_NONFATAL_FAILURE(RunningGame().Get<zeph::IZephLogger>().E("No leek left"), "No leek left");
}

TEST_F(Screens, TheEndOfAKeyWillDoWhereOnlyOneFits) {
  auto card = [](const char* name, int x) {
    return child(
        name, {x, 0, 300, 300}, R"("Box": {})",
        child("Switch 2", {0, 0, 200, 100}, R"("Toggle": {"mark": "Text"})", label(R"("text": "1")", {0, 0, 90, 90})));
  };
  Open(card("Left", 0) + card("Right", 500));
  EXPECT_THAT(game.Refused("tap Switch 2"), AllOf(HasSubstr("s/Left/Switch 2"), HasSubstr("s/Right/Switch 2")));
  // The end of a key has to begin at a whole name: "ft/Switch 2" ends the text of "s/Left/Switch
  // 2" and still finds nothing.
  EXPECT_THAT(game.Refused("tap ft/Switch 2"), HasSubstr("nothing to touch"));
  game.Do("tap Left/Switch 2");
  EXPECT_EQ(game.Text("s/Left"), "1");
  // The mark shows while its toggle is on, so this tells that the tap reached the left one alone.
  EXPECT_FALSE(game.Shows("Right/Switch 2/Text"));
  game.Do("hold Right/Switch 2 0.5");
  EXPECT_TRUE(game.Shows("Right/Switch 2/Text"));
}

TEST_F(Screens, WhatIsShownHasTheWorldAndLeavesNothingBehind) {
  content.write("s.json", R"({"components": {"Canvas": {"order": 5000}}, "children": {)" + blocker +
                              button("Small", {0, 0, 50, 50}) +
                              child("Gems", {100, 100, 300, 100},
                                    R"("EconomyViewUI": {"currencyIdentifier": "HC", "currencyText": "Text"})",
                                    label(R"("sample": "12")")) +
                              "}}");
  game.Do("run 1");
  ASSERT_TRUE(game.Sees("Pantry"));
  // Small is the only fault. The sample "12" would be one as well if the economy view had not
  // found the world and replaced the text.
  JsonNode shown = game.Do("show s.json " + (content.path() / "s.png").string());
  EXPECT_EQ(toJson(shown["faults"]), R"(["s/Small: the touch area is 50 x 50, under 96"])");
  EXPECT_TRUE(std::filesystem::exists(content.path() / "s.png"));
  EXPECT_FALSE(game.Shows("s"));
  EXPECT_TRUE(game.Sees("Pantry"));
  // A command that fails has to tidy up as well, whether the picture cannot be written or the
  // scene cannot be made.
  game.Refused("show s.json " + (content.path() / "no folder/s.png").string());
  EXPECT_THAT(game.Refused("show scenes/restaurant/25-Flights.json " + (content.path() / "s.png").string()),
              HasSubstr("FlightInstaller"));
  EXPECT_FALSE(game.Shows("s"));
  EXPECT_TRUE(game.Sees("Pantry"));
}

}  // namespace
