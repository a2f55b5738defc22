/*
 * Reads JSON onto existing objects and writes it back, through the fields that the records
 * describe. Reading does not stop at a bad value: it collects one line for each fault, with the
 * place and path, and leaves the old value or skips the element. Text that is malformed as a whole
 * changes nothing. The later tests cover derived records, number limits, output and the merging of
 * documents.
 */
#include "kernel/json.hpp"

#include <cmath>
#include <limits>
#include <map>

#include <gmock/gmock.h>

#include "kernel/colour.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

enum class Taste { Mild, Hot };
ENUM(Taste, Mild, Hot)

struct Recipe {
  virtual ~Recipe() = default;
  int level = 1;
  float price = 2.5f;
  std::string title = "Soup";
  Taste taste = Taste::Mild;
  DESCRIBED(Recipe);
};
FIELDS(Recipe, level, price, title, taste)

struct Menu {
  std::vector<std::shared_ptr<Recipe>> recipes;
  std::map<std::string, int> stock;
  Recipe special;
  // The non-empty default shows whether reading replaced the list or left it alone.
  std::vector<int> numbers{7};
  std::array<float, 2> size{1, 1};
  Colour colour;
  std::uint8_t small = 3;
  DESCRIBED(Menu);
};
FIELDS(Menu, recipes, stock, special, numbers, size, colour, small)

struct LongRecipe : Recipe {
  std::array<double, 50> steps{};
  DESCRIBED(LongRecipe);
};
FIELDS_OF(LongRecipe, Recipe, steps)

TEST(Json, ReadsOntoWhatIsThere) {
  Menu menu;
  menu.special.title = "Stew";
  menu.stock = {{"bun", 1}};
  // Comments and trailing commas are accepted, and by default fields that the record lacks are
  // passed over in silence.
  auto text = R"({ // a note
    "special": {"level": 3, "unknown": [{"x": 1}]},
    "stock": {"leek": 2},
    "colour": "#FF0000",
    "title": null,
    "numbers": [1, 2,],
  })";
  EXPECT_THAT(fromJson(menu, text), IsEmpty());
  EXPECT_EQ(menu.special.level, 3);
  EXPECT_EQ(menu.special.title, "Stew");
  // A map is replaced, not merged, so bun is gone, whereas the record special keeps the title that
  // the text does not mention.
  EXPECT_EQ(menu.stock, (std::map<std::string, int>{{"leek", 2}}));
  EXPECT_EQ(menu.colour, (Colour{1, 0, 0}));
  EXPECT_THAT(menu.numbers, ElementsAre(1, 2));
}

TEST(Json, ReportsEveryFaultAndReadsTheRest) {
  Menu menu;
  auto text = R"({
    "recipes": [
      {"level": "many", "title": "Pie"},
      5,
      {"$type": "Waffle"},
      {"taste": "hot", "price": true}
    ],
    "stock": {"bun": 1.5, "leek": 2},
    "numbers": {"a": 1}, "size": [3, 4, 5],
    "colour": "red",
    "extra": 1
  })";
  JsonReading strictly;
  // Without this the last fault, the field extra, would go unreported.
  strictly.unknown = JsonReading::Unknown::Report;
  EXPECT_THAT(
      fromJson(menu, text, "menu.json", strictly),
      ElementsAre("menu.json:3: recipes[0].level: a whole number expected, not \"many\"",
                  "menu.json:4: recipes[1]: an object expected, not 5",
                  "menu.json:5: recipes[2]: no class is called \"Waffle\"",
                  "menu.json:6: recipes[3].taste: \"hot\" is none of Mild, Hot",
                  "menu.json:6: recipes[3].price: a number expected, not true",
                  "menu.json:8: stock.bun: a whole number expected, not 1.5",
                  "menu.json:9: numbers: a list expected, not an object", "menu.json:9: size[2]: only 2 expected",
                  "menu.json:10: colour: not a colour like #RRGGBB or #RRGGBBAA: \"red\"",
                  "menu.json:11: extra: Menu has no such field"));
  // The 5 and the Waffle are dropped, while objects with a bad field stay and keep that field's
  // default: four entries leave two.
  ASSERT_EQ(menu.recipes.size(), 2u) << "what is no recipe is left out";
  EXPECT_EQ(menu.recipes[0]->level, 1);
  EXPECT_EQ(menu.recipes[0]->title, "Pie");
  EXPECT_EQ(menu.stock, (std::map<std::string, int>{{"leek", 2}}));
  // A value of the wrong kind leaves the old list, while size still takes the two numbers that
  // fit.
  EXPECT_THAT(menu.numbers, ElementsAre(7));
  EXPECT_THAT(menu.size, ElementsAre(3, 4));
}

TEST(Json, HostileTextsDoNoHarm) {
  auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  // The text with an embedded zero needs its explicit length: 12 characters, the zero and two more
  // make 15, where a plain literal would end at the zero. A depth of 100 still parses and fails
  // just for being a list; 101 is refused.
  struct {
    std::string text, problem;
  } cases[] = {
      {"", "x:1: The document is empty."},
      {"{\"level\": 5", "x:1: Missing a comma or '}' after an object member."},
      {"{\"level\": 5}\n}", "x:2: The document root must not be followed by other values."},
      {std::string("{\"level\": 5}\0{}", 15), "x:1: Something follows the end of the document."},
      {"{\"title\": \"\xC3\x28\"}", "x:1: Invalid encoding in string."},
      {"{\"title\": \"\xED\xA0\x80\"}", "x:1: Invalid encoding in string."},
      {"{\"title\": \"\\uD800\"}", "x:1: The surrogate pair in string is invalid."},
      {"{\n\"title\": \"a\nb\"}", "x:2: Invalid escape character in string."},
      {"{\"level\": 0x10}", "x:1: Missing a comma or '}' after an object member."},
      {"/* {}", "x:1: Unspecific syntax error."},
      {nested(101), "x:1: More than 100 levels"},
      {nested(100000), "x:1: More than 100 levels"},
      {nested(100), "x:1: an object expected, not a list"},
  };
  for (auto& [text, problem] : cases) {
    Recipe recipe;
    // The deepest text has 200000 characters, so a failure shows its first 50.
    EXPECT_THAT(fromJson(recipe, text, "x"), ElementsAre(problem)) << text.substr(0, 50);
    EXPECT_EQ(recipe.level, 1);
    EXPECT_EQ(recipe.title, "Soup");
  }
}

TEST(Json, OnlyPointersHoldDerivedRecords) {
  // An optional has room for exactly a Recipe, so a derived type must be refused; the pointer
  // below can hold a LongRecipe.
  std::optional<Recipe> inPlace;
  std::unique_ptr<Recipe> elsewhere;
  auto text = R"({"$type": "LongRecipe", "steps": [1, 2, 3], "level": 5})";
  EXPECT_THAT(fromJson(inPlace, text), ElementsAre("line 1: Recipe expected, not LongRecipe"));
  EXPECT_FALSE(inPlace);
  EXPECT_THAT(fromJson(elsewhere, text), IsEmpty());
  EXPECT_EQ(dynamic_cast<LongRecipe&>(*elsewhere).steps[2], 3);
  EXPECT_THAT(fromJson(elsewhere, R"({"level": 6})"), IsEmpty());
  // Without a $type the existing object is kept with its class and steps, and just the level is
  // overwritten.
  EXPECT_EQ(dynamic_cast<LongRecipe&>(*elsewhere).steps[2], 3) << "it is read onto the record that is there";
}

// Puts one number into a byte, an int and a float at once. Each stops at its own limit, and none
// reports a fault.
TEST(Json, NumbersOutOfRangeSaturate) {
  Menu menu;
  auto read = [&](std::string number) {
    EXPECT_THAT(fromJson(menu, R"({"small": )" + number + R"(, "special": {"level": )" + number + R"(, "price": )" +
                                   number + "}}"),
                IsEmpty());
  };
  constexpr float largest = std::numeric_limits<float>::max();
  read("1e999");
  EXPECT_EQ(menu.small, 255);
  EXPECT_EQ(menu.special.level, 2147483647);
  EXPECT_EQ(menu.special.price, largest);
  read("-99999999999999999999999999999999999999999999");
  EXPECT_EQ(menu.small, 0);
  EXPECT_EQ(menu.special.level, -2147483648);
  EXPECT_EQ(menu.special.price, -largest);
  // An exponent is no obstacle for an int as long as the value is whole.
  read("3e0");
  EXPECT_EQ(menu.special.level, 3);
}

TEST(Json, WritesOnlyWhatCanBeReadAgain) {
  Recipe recipe;
  recipe.price = std::numeric_limits<float>::quiet_NaN();
  // Three bytes of a four-byte character. Each comes out as its own replacement character, so the
  // output is valid UTF-8.
  recipe.title = "cut \xF0\x9F\x8D";
  recipe.title += '\0';
  std::map<std::string, double> endless{{"a key that is longer than most", HUGE_VAL}};
  // JSON has no infinity or NaN, so both are written as 0.
  EXPECT_EQ(toJson(endless), R"({"a key that is longer than most":0})");
  EXPECT_EQ(toJson(recipe), "{\"level\":1,\"price\":0,\"title\":\"cut \uFFFD\uFFFD\uFFFD\\u0000\",\"taste\":0}");
}

TEST(Json, PrettyTextKeepsShortListsOnOneLine) {
  Menu menu;
  menu.recipes.push_back(std::make_shared<Recipe>());
  menu.numbers = {1, 2};
  // Lists of numbers stay on one line, while a list of objects is broken up. Names writes taste as
  // "Mild" where the default wrote 0.
  EXPECT_EQ(toJson(menu, JsonStyle::Pretty, JsonEnums::Names), R"({
  "recipes": [
    {
      "level": 1,
      "price": 2.5,
      "title": "Soup",
      "taste": "Mild"
    }
  ],
  "stock": {},
  "special": {
    "level": 1,
    "price": 2.5,
    "title": "Soup",
    "taste": "Mild"
  },
  "numbers": [1, 2],
  "size": [1, 1],
  "colour": "#FFFFFF",
  "small": 3
})");
}

TEST(Json, VariantsAreLaidOverTheirBase) {
  auto base = JsonNode::parse(R"({"a": {"b": 1, "c": [1, 2]}, "d": 4, "e": 5})", "base");
  // Objects merge key by key, a list replaces the old one whole, and null removes its key, so d
  // disappears.
  mergeJson(base, JsonNode::parse("{\"a\": {\"c\": [3], \"f\": 6},\n \"d\": null}", "variant"));
  EXPECT_EQ(toJson(base), R"({"a":{"b":1,"c":[3],"f":6},"e":5})");
  // Merged nodes remember the document they came from, so a later fault can name the right one.
  EXPECT_EQ(base["a"]["b"].place(), "base:1");
  EXPECT_EQ(base["a"]["f"].place(), "variant:1");
  // Looking inside a missing node gives another null node, so lookups can be chained without
  // checks.
  EXPECT_TRUE(base["d"]["nowhere"].isNull());
}

}  // namespace
