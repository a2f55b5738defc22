/*
 * Builds small screens from prefab text and checks what layouts, labels, pictures, buttons and
 * scrolling views make of them. The base fixture writes the text to a temporary folder, loads it
 * into a scene and feeds touches to the input, which take effect as the loop runs on a virtual
 * clock. Console text is gathered as it comes, so a test can demand a certain warning or none. A
 * second fixture adds a recycling list whose callbacks write down which rows come and go.
 */
#include <filesystem>

#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/input/input.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/markup.hpp"
#include "engine/paint/painter.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/recycling_list.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;

namespace ladle {

// Stands in for the game code that buttons call. The methods append to one string, so a test sees
// the calls, their arguments and their order in a single comparison.
struct Till : Component {
  std::string told;
  void open() { told += "open "; }
  void sell(int count) { told += "sell " + std::to_string(count) + " "; }
  void mute(bool on) { told += on ? "muted " : "loud "; }
  DESCRIBED(Till);
};
FIELDS(Till, told)
METHODS(Till, open, sell, mute)

}  // namespace ladle

namespace {

// The order of the members matters, as they are built from the top and torn down from the bottom.
// Content reads from the folder, prefabs read from the content, and the console subscription goes
// before the vector it writes to.
struct Controls : testing::Test {
  TemporaryFolder folder;
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  Scene& scene = stage.open("Screens");
  std::vector<std::string> logged;
  Subscription log = console::listen([this](auto, std::string_view text) { logged.emplace_back(text); });

  // Numbers the prefab files from screen1.json on, so that no two screens of a test share a file.
  // The name turns up in warnings, and one test compares it.
  int screens = 0;

  // Some tests provoke warnings on purpose, so the echo is off while they run; listeners still get
  // the text. The destructor sets the echo to All, whatever it was before.
  Controls() { console::setEcho(console::Echo::Off); }
  ~Controls() { console::setEcho(console::Echo::All); }
  Object& make(std::string_view text) {
    std::string name = "screen" + std::to_string(++screens) + ".json";
    folder.write(name, text);
    return prefabs.make(name, scene);
  }
  void tap(glm::vec2 at) {
    // Both events are handed in before a frame has run, so no time passes between them. What they
    // bring about shows once the loop has run.
    input.press(0, at);
    input.release(0, at);
    loop.run(0.1);
  }
  /// Moves a finger up, a step each frame, and rests before letting go if asked to.
  void drag(glm::vec2 from, float up, int frames, double rest = 0) {
    input.press(0, from);
    loop.frame();
    // The last step lands on the full distance. With up = 400 and 10 frames the finger moves 40 a
    // frame, and as a list takes its speed from these steps, the number of frames matters as much
    // as the distance.
    for (int i = 1; i <= frames; ++i) {
      input.move(0, from + glm::vec2(0, up * float(i) / float(frames)));
      loop.frame();
    }
    // Frames without a move let the measured speed sink, so a release after a rest does not fling
    // the list.
    if (rest > 0) loop.run(rest);
    input.release(0, from + glm::vec2(0, up));
    loop.frame();
  }
};

// Layouts

TEST_F(Controls, LayoutsPlaceWhatIsSwitchedOn) {
  struct Case {
    const char *name, *components;
    std::vector<Rect> places;  // seen from the upper left corner, y down
  };
  // The items are 40, 60 and 20 wide. In the first case b starts at 10 + 40 + 5 = 55 and c at 55 +
  // 60 + 5 = 120. Aligned to the right, 400 - 120 = 280 is left before a. Shared, (400 - 2 * 20) /
  // 3 = 120 goes to each item. The first grid has two columns, since three cells would need 470
  // with their gaps.
  const Case cases[] = {
      {"a row keeps the items' own sizes and order",
       R"("Row": {"padding": [10, 0, 0, 20], "spacing": [5, 0]})",
       {{{10, 20}, {40, 30}}, {{55, 20}, {60, 50}}, {{120, 20}, {20, 20}}}},
      {"aligned in the room that is left",
       R"("Row": {"align": [1, 0.5]})",
       {{{280, 85}, {40, 30}}, {{320, 75}, {60, 50}}, {{380, 90}, {20, 20}}}},
      {"sharing the room",
       R"("Row": {"spacing": [20, 0], "widths": "Share", "heights": "Share"})",
       {{{0, 0}, {120, 200}}, {{140, 0}, {120, 200}}, {{280, 0}, {120, 200}}}},
      {"a column from the top, reversed",
       R"("Column": {"reversed": true})",
       {{{0, 70}, {40, 30}}, {{0, 20}, {60, 50}}, {{0, 0}, {20, 20}}}},
      {"a grid as wide as there is room",
       R"("Grid": {"cell": [150, 50], "spacing": [10, 10]})",
       {{{0, 0}, {150, 50}}, {{160, 0}, {150, 50}}, {{0, 60}, {150, 50}}}},
      {"a grid that fills the room",
       R"("Grid": {"cell": [0, 0], "columns": 2})",
       {{{0, 0}, {200, 100}}, {{200, 0}, {200, 100}}, {{0, 100}, {200, 100}}}},
  };
  for (const Case& c : cases) {
    // The box is switched off and laid out all the same. "off" and "free" stand between b and c
    // and must take neither room nor a gap. The pivot of b sits in a corner, so the places also
    // show that it makes no difference.
    Object& box = make(R"({"active": false, "components": {)" + std::string(c.components) + R"(,
                            "Rectangle": {"size": [400, 200]}},
        "children": {
          "a": {"components": {"Rectangle": {"size": [40, 30]}}},
          "b": {"components": {"Rectangle": {"size": [60, 50], "pivot": [1, 0]}}},
          "off": {"active": false, "components": {"Rectangle": {}}},
          "free": {"components": {"Rectangle": {}, "LayoutItem": {"ignored": true}}},
          "c": {"components": {"Rectangle": {"size": [20, 20]}}}}})");
    std::vector<Rect> places;
    for (const char* name : {"a", "b", "c"}) {
      // rectIn measures from the middle of the box, with y up. An item in the upper left corner
      // has corner.x = -200 and end().y = 100, which turns into 0, 0.
      Rect area = Rectangle::of(*box.find(name))->rectIn(box);
      places.push_back({{area.corner.x + 200, 100 - area.end().y}, area.size});
    }
    EXPECT_EQ(places, c.places) << c.name;
  }
  EXPECT_THAT(logged, ElementsAre());
}

TEST_F(Controls, LayoutsFollowWhatChangesLater) {
  Object& box = make(R"({"components": {"Row": {}, "Rectangle": {"size": [400, 200]}}, "children": {
      "a": {"components": {"Rectangle": {"size": [40, 30]}}}, "b": {"components": {"Rectangle": {"size": [60, 30]}}}}})");
  Object &a = *box.find("a"), &b = *box.find("b");
  float before = b.localPosition().x;
  Rectangle::of(a)->setSize({100, 30});
  EXPECT_EQ(b.localPosition().x, before + 60);
  // Without a its 40 units are free as well. The position in before was taken while a was 40 wide,
  // hence 40 to the left and not 100.
  a.setActive(false);
  EXPECT_EQ(b.localPosition().x, before - 40);
}

TEST_F(Controls, TextsOfASnugRowGiveWayToItsIcons) {
  Object& row = make(R"({
    "components": {"Rectangle": {"size": [300, 60]}, "Row": {"widths": "Snug", "spacing": [10, 0]}},
    "children": {"icon": {"components": {"Rectangle": {"size": [50, 50]}}},
                 "text": {"components": {"Rectangle": {}, "Label": {"text": "12"}}}}})");
  auto width = [&](const char* name) { return Rectangle::of(*row.find(name))->size().x; };
  EXPECT_LT(width("text"), 60);
  row.find("text")->get<Label>()->setText("123 456 789 000 000");
  // The icon takes 50 and the gap 10, which leaves 300 - 60 = 240. The short text took just what
  // it needed; the long one is held to what is left.
  EXPECT_NEAR(width("text"), 240, 0.01);
  EXPECT_EQ(width("icon"), 50);
}

TEST_F(Controls, RectanglesFitTheirContent) {
  Object& card = make(R"({
    "components": {"Rectangle": {"size": [300, 10]}, "Fit": {"height": true},
                   "Column": {"padding": [20, 20, 20, 20], "widths": "Share", "heights": "Content"}},
    "children": {
      "text": {"components": {"Rectangle": {}, "Label": {"text": "Soup", "wraps": true}}},
      "icon": {"components": {"Rectangle": {"size": [50, 50]}, "AspectRatio": {"ratio": 2, "keeps": "Height"}}}}})");
  const Rectangle& room = *Rectangle::of(card);
  Label& text = *card.find("text")->get<Label>();
  // Takes the card's height apart to find that of one line: 20 of padding above, 20 below and 50
  // for the icon are not text. So the test does not depend on the measures of the font.
  float line = room.size().y - 40 - 50;
  EXPECT_NEAR(Rectangle::of(*card.find("text"))->size().y, line, 0.1f);
  EXPECT_EQ(Rectangle::of(*card.find("icon"))->size(), glm::vec2(100, 50));
  text.setText("Soup of the day with bread, and a glass of water");
  // The text has 300 - 2 * 20 = 260 units of width, where the longer one breaks into four lines,
  // and the card grows with it.
  EXPECT_NEAR(room.size().y, 40 + 50 + 4 * line, 0.1f);
  card.get<Column>()->setEnabled(false);
  text.setText("Soup");
  EXPECT_NEAR(Rectangle::of(*card.find("text"))->size().y, 4 * line, 0.1f) << "switched off, it leaves all as it is";
}

TEST_F(Controls, TextsThatAreTooLongShrink) {
  Object& plate = make(R"({"components": {"Rectangle": {"size": [200, 50]}, "Label": {"text": "Tomatoes"}}})");
  Label& label = *plate.get<Label>();
  EXPECT_EQ(label.fontSize(), 36);
  // Shrinking comes before cutting. This text still fits whole at a size between 20 and 30, while
  // the next one is too long even for that and is cut.
  label.setText("Tomatoes on toast");
  EXPECT_LT(label.fontSize(), 30);
  EXPECT_GT(label.fontSize(), 20);
  EXPECT_FALSE(label.isCut());
  label.setText("Tomatoes on toast, with cheese");
  EXPECT_TRUE(label.isCut());
}

TEST_F(Controls, LabelsWithAKeyFollowTheLanguage) {
  folder.write("texts/locales.json", R"({"en": "English", "de": "Deutsch"})");
  folder.write("texts/en/Shop.json", R"({"title": "Shop", "buy": "Buy {0} {what}"})");
  folder.write("texts/de/Shop.json", R"({"title": "Laden", "buy": "{0} {what} kaufen"})");
  folder.write("texts/en/Diner Table.json", R"({"egg": "eggs"})");
  folder.write("texts/de/Diner Table.json", R"({"egg": "Eier"})");
  auto tables = makeOwned<StringTables>(std::make_unique<ContentTexts>(content), "en");
  // Keys that begin with World are looked up in the table of this world, here "Diner Table.json",
  // so "World/egg" gives "eggs" or "Eier".
  const WorldTable world = WorldTable::of("Diner");
  Object& shop = make(R"({"children": {
    "title": {"components": {"Label": {"key": "Shop/title", "sample": "Title"}}},
    "offer": {"components": {"Label": {"sample": "Buy this"}}}}})");
  Label &title = *shop.find("title")->get<Label>(), &offer = *shop.find("offer")->get<Label>();
  for (Label* label : {&title, &offer}) label->Inject(tables.get(), &world);
  EXPECT_EQ(title.text(), "Shop");
  EXPECT_TRUE(offer.isSample());

  // The first list holds plain values, the second holds keys that are looked up in their turn. {0}
  // becomes 3, and {what} becomes the text of World/egg in the current language.
  offer.setKey("Shop/buy", {{"0", "3"}}, {{"what", "World/egg"}});
  EXPECT_EQ(offer.text(), "Buy 3 eggs");
  EXPECT_FALSE(offer.isSample() || offer.isTextMissing());
  // Labels that are switched off must follow the language too, or the old one would show when the
  // shop opens again.
  shop.setActive(false);
  tables->select("de");
  EXPECT_EQ(title.text(), "Laden");
  EXPECT_EQ(offer.text(), "3 Eier kaufen");

  // Plain text cuts the label loose from its key, so "12" outlasts the change of language. A key
  // that leads nowhere shows its last part in brackets and marks the text as missing.
  title.setText("12");
  offer.setArguments({{"0", "1"}}, {{"what", "World/ham"}});
  tables->select("en");
  EXPECT_EQ(title.text(), "12");
  EXPECT_EQ(offer.text(), "Buy 1 [ham]");
  EXPECT_TRUE(offer.isTextMissing());
}

TEST_F(Controls, LabelsWriteAmountsAsTheLanguageDoes) {
  folder.write("texts/locales.json", R"({"de": "Deutsch", "en": "English"})");
  folder.write("texts/en/Common.json", R"({"decimalMark": ".", "trillion": "T"})");
  folder.write("texts/de/Common.json", R"({"decimalMark": ",", "thousandsMark": ".", "billion": " Mrd.",
    "trillion": " Bio.", "faster": "{0}-mal so schnell."})");
  auto tables = makeOwned<StringTables>(std::make_unique<ContentTexts>(content), "de");
  Label& label = *make(R"({"components": {"Label": {}}})").get<Label>();
  label.Inject(tables.get(), nullptr);
  label.setKey("Common/faster", {{"0", "1.5"}});
  EXPECT_EQ(label.text(), "1,5-mal so schnell.");

  // Pairs of what is set and what must show. Amounts get the German marks and words; M has no
  // entry in that table and stays. Dates, 1.2.3, digits that touch other letters and numbers
  // inside tags are no amounts and pass unchanged. In 5.33B/10B both share a unit, which is
  // written once at the end.
  const std::pair<std::string, std::string_view> cases[] = {
      {"<sprite name=Coin> 2.27M/10.5M", "<sprite name=Coin> 2,27M/10,5M"},
      {"USD 2.99", "USD 2,99"},
      {"1.0001", "1.0001"},
      {"24.12.2026", "24.12.2026"},
      {"1.2.3", "1.2.3"},
      {"<size=30.5>5.", "<size=30.5>5."},
      {"<color=#FFFF3B>5.33B</color>/10T", "<color=#FFFF3B>5,33 Mrd.</color>/10 Bio."},
      {"5.33B/10B", "5,33/10 Mrd."},
      {"500T coins", "500 Bio. coins"},
      {"5Tom", "5Tom"},
      {"999/1234", "999/1.234"},
      {"1234567.89", "1.234.567,89"},
      {"b12345", "b12345"},
      {"Chef 2.0, 3B, 1234", "Chef 2,0, 3 Mrd., 1.234"},
      {"14\u2060T 05h", "14\u2060T 05h"}};
  for (auto& [written, shown] : cases) {
    label.setText(written);
    EXPECT_EQ(label.text(), shown);
    // For "USD 2.99" this cannot be the same string, as that has just come out as "USD 2,99". The
    // result must carry something that keeps the label from rewriting it, so a name is not taken
    // for an amount.
    const std::string name = withoutMarkup(written);  // of a player who calls himself so
    label.setText(name);
    EXPECT_EQ(label.text(), name);
  }

  // The label keeps what was written and works out the shown text again at each change. Had it
  // kept only "2 Bio.", the way back to "2T" would be lost.
  label.setText("2T");
  tables->select("en");
  EXPECT_EQ(label.text(), "2T");
  tables->select("de");
  EXPECT_EQ(label.text(), "2 Bio.");
}

TEST_F(Controls, PicturesComeFromTheContent) {
  writePng(folder.path() / "map.png", Picture({4, 2}));
  make(R"({"components": {"Canvas": {}}, "children": {
    "1": {"components": {"Rectangle": {}, "ImageView": {"picture": "map.png"}}},
    "2": {"components": {"Rectangle": {}, "ImageView": {"picture": "map.png", "border": [1, 0, 1, 0]}}},
    "3": {"components": {"Rectangle": {}, "ImageView": {"picture": "lost.png"}}}}})");
  Atlas atlas(Fonts::shared());
  Icons icons(atlas, folder.write("icons.json", R"({"Missing": "❌"})"));
  Painter painter(atlas, icons);
  // The second frame must draw as many quads as the first, and must not report the lost picture
  // again.
  for (int frame = 0; frame < 2; ++frame) {
    interface.paint(painter);
    // The plain picture takes one quad. The one with borders takes three, its 4 pixels being split
    // into 1, 2 and 1. The lost one is still drawn, with one.
    EXPECT_EQ(painter.quads(), 1 + 3 + 1);
  }
  EXPECT_THAT(logged, ElementsAre(HasSubstr("\"lost.png\" is missing")));
}

TEST_F(Controls, APictureIsKeptOnlyWhileItIsShown) {
  writePng(folder.path() / "map.png", Picture({4, 2}));
  Object& screen = make(R"({"components": {"Canvas": {}}, "children": {
    "1": {"components": {"Rectangle": {}, "ImageView": {"picture": "map.png"}}},
    "2": {"components": {"Rectangle": {}, "ImageView": {}}}}})");
  ImageView &first = *screen.find("1")->get<ImageView>(), &second = *screen.find("2")->get<ImageView>();
  Atlas atlas(Fonts::shared());
  Icons icons(atlas, JsonNode::parse(R"({"Missing": "❌"})"));
  Painter painter(atlas, icons);
  interface.paint(painter);
  // With the file gone, the picture can come only from memory. The second view gets it while the
  // first still holds it; once both have let go, the name has to be read anew and the warning
  // follows.
  std::filesystem::remove(folder.path() / "map.png");

  second.setPicture("map.png");
  interface.paint(painter);
  EXPECT_THAT(logged, ElementsAre()) << "the first view still has it";
  first.setSheet(nullptr);
  second.setSheet(nullptr);
  second.setPicture("map.png");
  interface.paint(painter);
  EXPECT_THAT(logged, ElementsAre(HasSubstr("\"map.png\" is missing")));
}

// Buttons

TEST_F(Controls, ClicksCallMethodsByName) {
  Object& shop = make(R"({
    "components": {"Canvas": {}, "Till": {}},
    "children": {
      "open": {"components": {"Rectangle": {"anchor": [0, 0]}, "Button": {"call": {"target": "/", "method": "open"}}}},
      "sell": {"components": {"Rectangle": {"anchor": [0, 0], "position": [100, 0]},
                              "Button": {"call": {"target": "..", "method": "sell", "with": 3}}}},
      "mute": {"components": {"Rectangle": {"anchor": [0, 0], "position": [200, 0]},
                              "Toggle": {"mark": "../mark", "call": {"target": "..", "method": "mute"}}}},
      "mark": {"components": {"Rectangle": {}}},
      "shut": {"components": {"Button": {"call": {"target": "/", "method": "shut"}}}}}})");
  EXPECT_THAT(logged, ElementsAre(HasSubstr("screen1.json:10: call: nothing on \"screen1\" has a method \"shut\"")));
  std::string& told = shop.get<Till>()->told;
  std::string heard;
  auto sounds = interface.tapped().add([&](Component& pressed) { heard += pressed.object().name() + " "; });
  // The controls lie 100 apart, so the taps reach open, sell and then mute twice. The toggle
  // passes its new state, first on and then off, and "with" supplies the count for sell.
  for (float x : {50, 150, 250, 250}) tap({x, 50});
  EXPECT_EQ(told, "open sell 3 muted loud ");
  EXPECT_EQ(heard, "open sell mute mute ");
  EXPECT_FALSE(shop.find("mark")->isOn());

  // Changes the state and the mark but calls nothing: told is still the same at the end.
  shop.find("mute")->get<Toggle>()->setQuietly(true);
  EXPECT_TRUE(shop.find("mark")->isOn());
  shop.find("open")->get<Button>()->setInteractable(false);
  tap({50, 50});
  EXPECT_EQ(told, "open sell 3 muted loud ");
}

// Scrolling

struct Lists : Controls {
  std::string told;
  RecyclingList* list = nullptr;
  int made = 0;
  Lists() {
    Object& page = make(R"({"components": {"Canvas": {}}, "children": {"list": {"components": {
        "Rectangle": {"anchor": [0, 0], "size": [1000, 1000]}, "Box": {}, "RecyclingList": {"spacing": 0}}}}})");
    list = page.find("list")->get<RecyclingList>();
    // The callbacks make a row, fill it for an item and take it back. The list names a row after
    // its item before it is filled, so "+3" is read from the name, while "-3" is the number
    // passed. made counts the rows built, which shows whether they are used again.
    list->setRows({[this](Object& parent) -> Object& { return ++made, parent.addChild("row"); },
                   [this](Object& row, int) { told += "+" + row.name(); },
                   [this](Object&, int item) { told += "-" + std::to_string(item); }});
  }
  /// From the window's top to the row's, down.
  float top(int item) const { return 1000 - Rectangle::of(*list->row(item))->rectIn(list->object()).end().y; }
};

TEST_F(Lists, OnlyRowsInSightExist) {
  list->prepare(2);
  // Item 1 is twice as high as the others, so the window of 1000 holds items 0 to 2, at 0, 250 and
  // 750. Two rows were prepared and a third is made.
  std::vector<float> heights(5000, 250);
  heights[1] = 500;
  list->setItems(heights);
  EXPECT_EQ(told, "+0+1+2");
  EXPECT_EQ(made, 3);
  EXPECT_EQ(top(2), 750);
  told.clear();
  // The window now spans 300 to 1300. Item 0 ended at 250 and goes; items 3 and 4 begin at 1000
  // and 1250 and come. The old row is given back first, so it can serve again.
  list->setOffset({0, 300});
  EXPECT_EQ(told, "-0+3+4");
  EXPECT_EQ(top(1), -50);
  // The pair is a place in the window and a place on the item, both as shares from the top. {0.5,
  // 0} puts the item's upper edge in the middle of the window, at 500.
  list->jumpTo(4000, {0.5f, 0});
  EXPECT_EQ(top(4000), 500);
  EXPECT_EQ(list->row(1), nullptr);
  list->jumpTo(-1, {1, 0});
  EXPECT_EQ(list->offset().y, 0) << "never beyond the ends";
  list->jumpTo(4999);
  EXPECT_EQ(top(4999), 750);
  EXPECT_LE(made, 5);

  told.clear();
  // Three items of 400 make 1200, so the offset can be 200 at the most, and the far larger one
  // from before is brought back to that.
  list->setItems(std::vector<float>(3, 400));
  EXPECT_EQ(list->offset().y, 200);
  EXPECT_THAT(list->itemsInSight(), ElementsAre(0, 1, 2));
  told.clear();
  list->refresh(1);
  EXPECT_EQ(told, "+1");
}

TEST_F(Lists, ScrollsToItemsWhateverHappensToThem) {
  list->setItems(std::vector<float>(100, 200));
  bool isThere = false;
  list->scrollToItem(50, 1, {0.45f, 0.5f}).onComplete([&] { isThere = true; });
  loop.run(0.5);
  EXPECT_TRUE(list->isScrolling());
  // New heights arrive halfway, and the goal must be worked out again. At 200 a row the offset
  // would be 50 * 200 + 100 - 450 = 9650; at 300 it is 50 * 300 + 150 - 450 = 14700.
  list->setItems(std::vector<float>(200, 300));
  loop.run(0.6);
  EXPECT_TRUE(isThere);
  EXPECT_FALSE(list->isScrolling());
  EXPECT_NEAR(top(50), 300, 0.1f);  // its middle at 450

  list->scrollToItem(0, 1);
  loop.run(0.5);
  // The drag and its rest take about 0.3 seconds, so the scroll of one second would still be under
  // way had the finger not ended it.
  drag({500, 500}, 60, 3, 0.2);
  EXPECT_FALSE(list->isScrolling()) << "the finger has taken it";
  list->setDraggable(false);
  float before = list->offset().y;
  drag({500, 500}, 200, 3);
  EXPECT_EQ(list->offset().y, before);
}

TEST_F(Lists, GlidesOnAndSpringsBack) {
  list->setItems(std::vector<float>(100, 200));
  int drags = 0;
  auto began = list->dragStarted().add([&] { ++drags; });
  drag({500, 300}, 400, 10);
  EXPECT_EQ(drags, 1);
  float speed = list->velocity().y, place = list->offset().y;
  EXPECT_NEAR(speed, 2400, 400);  // 40 units a frame
  EXPECT_NEAR(place, 440, 10);    // one more frame since
  // From about 440 at a speed of 2400 the list glides on for some 1200 units, to about 1640. The
  // end is far away at 100 * 200 - 1000 = 19000, so nothing but friction stops it.
  loop.run(5);
  EXPECT_EQ(list->velocity().y, 0);
  EXPECT_NEAR(list->offset().y, place + speed / 2, 60);  // friction takes away two thirds a second

  drag({500, 300}, 400, 10, 0.3);
  EXPECT_NEAR(list->velocity().y, 0, 30) << "the finger had stopped";

  list->setOffset({0, 0});
  // Pulled beyond its beginning, the list gives way for less than half of the finger's 800 units,
  // and returns to exactly 0 once it is let go.
  drag({500, 900}, -800, 10, 0.3);
  EXPECT_LT(list->offset().y, -100);
  EXPECT_GT(list->offset().y, -400);
  loop.run(1);
  EXPECT_EQ(list->offset().y, 0);
}

TEST_F(Controls, ViewsScrollTheirContent) {
  Object& page = make(R"({"components": {"Canvas": {}}, "children": {"view": {
    "components": {"Rectangle": {"anchor": [0, 0], "size": [1000, 1000]}, "Box": {}, "ScrollView": {}},
    "children": {"content": {
      "components": {"Rectangle": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 1600]}},
      "children": {"key": {"components": {"Rectangle": {"anchor": [0, 0], "size": [1000, 1600]}, "Button": {}}}}}}}}})");
  ScrollView& view = *page.find("view")->get<ScrollView>();
  int clicks = 0;
  auto clicked = page.find("view/content/key")->get<Button>()->clicked().add([&] { ++clicks; });
  // A share of 1 is the lower end. The content is 1600 high and the view 1000, which makes the
  // offset 600.
  view.setShare({0, 1});
  EXPECT_EQ(view.offset(), glm::vec2(0, 600));
  Rectangle::of(*page.find("view/content"))->setAnchoredPosition({0, 100});
  EXPECT_EQ(view.offset(), glm::vec2(0, 100)) << "others may move it too";
  tap({500, 500});
  EXPECT_EQ(clicks, 1);
  // A drag that begins on the button scrolls and does not click. The content is still gliding
  // afterwards, so the next tap is used up by stopping it, and the one after that clicks.
  drag({500, 300}, 300, 5);
  EXPECT_EQ(clicks, 1);
  tap({500, 500});
  EXPECT_EQ(clicks, 1) << "that only stopped it";
  EXPECT_EQ(view.velocity().y, 0);
  tap({500, 500});
  EXPECT_EQ(clicks, 2);
  // The answer tells whether something took the wheel. The second point lies outside the view of
  // 1000 by 1000.
  EXPECT_TRUE(interface.wheel({500, 500}, {0, 50}));
  EXPECT_FALSE(interface.wheel({1050, 1900}, {0, 50}));
}

}  // namespace
