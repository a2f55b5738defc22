/*
 * Exercises the kernel's descriptions of types: macros list fields, methods and enum values, and
 * JSON, copying, classes found by name and methods called by name all rest on these lists. The
 * sample types cover many kinds of fields and some awkward layouts of base classes. fill() gives
 * the largest sample its values, and the constant everything is the exact text they must turn
 * into. A new field therefore has to be added to the class, to its FIELDS list, to fill() and to
 * that text, in the order of the list.
 */
#include "kernel/describe.hpp"

#include <array>
#include <map>
#include <memory>
#include <set>

#include <gmock/gmock.h>

#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace ladle::kitchen {

// This becomes the front part of the full names of the types described below, which appear as
// $type in JSON and are what findClass looks up.
CLASS_SPACE("World.BixWorld.Kitchen")

enum class Heat : signed char { Off = -1, Low, High = 5 };
// With a negative value and a gap before High, a value can't be mistaken for its position in the
// list.
ENUM(Heat, Off, Low, High)

class Price {
 public:
  explicit Price(int coins = 0) : coins_(coins) {}
  std::string text() const { return toText(coins_) + " coins"; }
  // With text() and parse() a Price goes through JSON as one string, such as "7 coins", and not as
  // an object with fields.
  static Price parse(std::string_view text) {
    // Without a space find returns npos and substr keeps the whole text, so "7" is read like "7
    // coins".
    auto coins = fromText<int>(text.substr(0, text.find(' ')));
    if (!coins) throw std::invalid_argument("a price has a number");
    return Price(*coins);
  }
  auto operator<=>(const Price&) const = default;

 private:
  int coins_;
};

// It has no description of its own, yet a Soup must still answer to its name in type.is("Marker").
struct Marker {};

struct Dish {
  virtual ~Dish() = default;
  std::string name;
  DESCRIBED(Dish);
};
FIELDS(Dish, name)

/// Its part with the fields of Dish begins somewhere inside.
struct Soup : Marker, std::enable_shared_from_this<Soup>, Dish {
  float litres = 0.5f;
  DESCRIBED(Soup);
};
// Naming Dish as the base puts its fields first, so a Soup is written with name before litres.
FIELDS_OF(Soup, Dish, litres)

struct Feast : Dish {  // nobody described it
  int guests = 0;
};

template <class T>
struct Box {
  T content{};
  DESCRIBED_TEMPLATE(Box, content);
};

class Everything {
 public:
  enum class State { Idle, Busy };
  // The enum is nested in a class, so what ENUM declares has to be a friend and not a member.
  friend ENUM(State, Idle, Busy);
  struct Vector {
    float x = 0, y = 0;
  };

  void fill();
  int read = 0, written = 0;  // how often the hooks were called
  void beforeWrite() { ++written; }
  void afterRead() { ++read; }

  bool truth = false;
  signed char small = 0;
  std::uint64_t large = 0;
  float narrow = 0;
  double wide = 0;
  std::string text;
  Heat heat = Heat::Off;
  State state = State::Idle;
  std::vector<int> numbers;
  std::vector<bool> flags;
  std::array<float, 3> corners{};
  std::set<std::string> names;
  std::map<std::string, Soup> soups;
  std::map<Heat, int> heats;
  std::vector<std::pair<std::string, int>> inOrder;
  std::optional<double> perhaps;
  std::optional<std::string> remark;
  std::shared_ptr<Dish> shared;
  std::unique_ptr<Soup> owned;
  std::vector<std::shared_ptr<Dish>> dishes;
  Price price;
  Vector place;
  Box<Heat> box;
  JsonNode anything;
  // A plain pointer owns nothing, so JSON holds only the name of its type, "Dish", even while it
  // is null.
  Dish* seen = nullptr;
  // The trailing underscore is dropped in JSON, where the field is called default.
  int default_ = 0;

 private:
  int hidden_ = 0;
  DESCRIBED(Everything);
};

}  // namespace ladle::kitchen

// A Vector is written as a bare array of its floats, as in [3,4]. A specialization must be
// declared before its first use, so it stands between the class and its FIELDS, outside the
// kitchen namespace.
template <>
struct ladle::Describer<kitchen::Everything::Vector> : NumbersOf<kitchen::Everything::Vector, float> {};

namespace ladle::kitchen {

FIELDS(Everything, truth, small, large, narrow, wide, text, heat, state, numbers, flags, corners, names, soups, heats,
       inOrder, perhaps, remark, shared, owned, dishes, price, place, box, anything, seen, default_,
       (hidden_, "a name of its own"))

void Everything::fill() {
  truth = true;
  // This must come out as the number -128, not as a character.
  small = -128;
  // The largest 64-bit value has no exact double, so it would come back changed if it were read
  // through one.
  large = 18446744073709551615u;
  narrow = 0.1f;
  wide = 1e-300;
  text = "\"Größe\"\n\t\\ 🍜";
  heat = Heat::High;
  state = State::Busy;
  numbers = {1, -2, 2147483647};
  flags = {true, false};
  corners = {1, 2.5f, -0.0f};
  names = {"b", "a"};
  soups["fish"].litres = 3;
  heats = {{Heat::Low, 1}, {Heat::Off, 2}};
  // The pairs are written as an object but keep their order, z before a, where a map would sort
  // them.
  inOrder = {{"z", 1}, {"a", 2}};
  perhaps = 2;
  // The pointer is declared for a Dish but holds a Soup, so $type has to tell the reader which
  // class to make. owned is declared as a Soup and needs no $type.
  shared = std::make_shared<Soup>();
  shared->name = "hot";
  owned = std::make_unique<Soup>();
  dishes = {std::make_shared<Dish>(), nullptr, std::make_shared<Soup>()};
  price = Price(7);
  place = {3, 4};
  box.content = Heat::Low;
  // A free node keeps its number as it was spelled, 1.50 and not 1.5.
  anything = JsonNode::parse(R"({"free": [1.50, null]})");
  default_ = 3;
  hidden_ = 9;
}

// Enums are numbers as values but names as keys, and the keys follow the order of the values, Off
// (-1) before Low (0). The unset remark is written as an empty string.
constexpr auto everything =
    R"({"truth":true,"small":-128,"large":18446744073709551615,"narrow":0.1,"wide":1e-300,)"
    R"("text":"\"Größe\"\n\u0009\\ 🍜","heat":5,"state":1,"numbers":[1,-2,2147483647],"flags":[true,false],)"
    R"("corners":[1,2.5,-0],"names":["a","b"],"soups":{"fish":{"name":"","litres":3}},"heats":{"Off":2,"Low":1},)"
    R"("inOrder":{"z":1,"a":2},"perhaps":2,"remark":"",)"
    R"("shared":{"$type":"World.BixWorld.Kitchen.Soup","name":"hot","litres":0.5},"owned":{"name":"","litres":0.5},)"
    R"("dishes":[{"name":""},null,{"$type":"World.BixWorld.Kitchen.Soup","name":"","litres":0.5}],)"
    R"("price":"7 coins","place":[3,4],"box":{"content":0},"anything":{"free":[1.50,null]},"seen":"Dish",)"
    R"("default":3,"a name of its own":9})";

TEST(Describe, EveryKindSurvivesJsonAndCopies) {
  Everything full;
  full.fill();
  EXPECT_EQ(toJson(full), everything);
  EXPECT_EQ(full.written, 1);

  for (auto style : {JsonStyle::Compact, JsonStyle::Pretty}) {
    for (auto enums : {JsonEnums::Names, JsonEnums::Numbers}) {
      Everything read;
      // An empty list means that no problem was found while reading. Enums must be understood both
      // as names and as numbers.
      EXPECT_THAT(fromJson(read, toJson(full, style, enums)), IsEmpty());
      EXPECT_EQ(toJson(read), everything);
      EXPECT_EQ(read.read, 1);
    }
  }

  Everything copy;
  // Copying counts as reading for the target, so its afterRead() runs once.
  copyFields(full, copy);
  EXPECT_EQ(toJson(copy), everything);
  EXPECT_EQ(copy.read, 1);
  full.shared->name = "cold";
  full.soups.clear();
  EXPECT_EQ(toJson(copy), everything) << "a copy owns what it holds";
}

TEST(Describe, EnumsAreReadByTheirExactNames) {
  EXPECT_EQ(enumName(Heat::High), "High");
  EXPECT_EQ(enumName(Heat(3)), "");
  EXPECT_EQ(parseEnum<Heat>("Off"), Heat::Off);
  // Digits are accepted as the value itself, while a name must match in full and in case.
  EXPECT_EQ(parseEnum<Heat>("5"), Heat::High);
  for (auto wrong : {"off", "", "Hi", "Low, ", "High Low"}) EXPECT_EQ(parseEnum<Heat>(wrong), std::nullopt) << wrong;
}

TEST(Class, HasTheNameOfItsFolder) {
  Soup soup;
  const Dish& dish = soup;
  // The class is that of the object, a Soup, and not that of the reference.
  auto& type = classOf(dish);
  EXPECT_EQ(type.fullName, "World.BixWorld.Kitchen.Soup");
  EXPECT_EQ(type.name, "Soup");
  EXPECT_EQ(type.space, "World.BixWorld.Kitchen");
  EXPECT_TRUE(type.is("Marker"));
  EXPECT_TRUE(type.is(classOf<Dish>()));
  EXPECT_FALSE(type.is("Feast"));
  EXPECT_EQ(classOf<Everything::State>().fullName, "World.BixWorld.Kitchen.Everything.State");
  EXPECT_EQ(classOf<int>().fullName, "System.Int32");
  EXPECT_EQ(classOf<JsonNode>().fullName, "JsonNode");
  // The part of a Soup that is a Dish has an address of its own, so the cast has to move the
  // pointer and not just change its type.
  EXPECT_EQ(castTo(&soup, typeid(Soup), typeid(Dish)), &dish);

  EXPECT_EQ(findClass("World.BixWorld.Kitchen.Soup"), &type);
  EXPECT_EQ(findClass("Soup"), &type);
  EXPECT_EQ(findClass("World.BixWorld.Kitchen.Heat")->description, &describe<Heat>()) << "found through a field";
  EXPECT_EQ(findClass("Feast"), nullptr);

  EXPECT_TRUE(dynamic_cast<Soup*>(makeNamed<std::unique_ptr<Dish>>("Soup").get()));
  // Everything is a known class but no Dish, so nothing is made.
  EXPECT_EQ(makeNamed<std::unique_ptr<Dish>>("Everything"), nullptr);
}

class Door {
 public:
  virtual ~Door() = default;
  std::string seen;

 private:
  void open() { seen += "open "; }
  // The method is const so that calls by name cover that kind too, hence the cast to write the
  // note. The comma makes it return 0.
  int turn(const Price& price) const { return const_cast<Door*>(this)->seen += price.text() + " ", 0; }
  void set(float width) { seen += toText(width) + " "; }
  DESCRIBED(Door);
};
FIELDS(Door)
METHODS(Door, open, turn, set)

struct Gate : Marker, Dish, Door {
  void swing() noexcept { seen += "swing "; }
  DESCRIBED(Gate);
};
// Dish is not named as a base here, which is the fault that classFaults() must report below.
// Naming it would break that test.
FIELDS(Gate)
METHODS(Gate, swing)

TEST(Class, MethodsAreCalledByName) {
  Gate gate;
  Door& door = gate;
  findMethod(door, "open")();
  // swing belongs to Gate and is found through a Door&, because the search starts from the
  // object's real class.
  findMethod(door, "swing")();
  // Arguments are converted to the parameter's type: the text goes through Price::parse, and the
  // int 2 below becomes a float.
  findMethod(door, "turn")("3 coins");
  findMethod(door, "set")(2);
  EXPECT_EQ(gate.seen, "open swing 3 coins 2 ");
  // An unknown name gives an empty function and doesn't throw. Only a call with wrong or too few
  // arguments does.
  EXPECT_FALSE(findMethod(door, "close"));
  EXPECT_THROW(findMethod(door, "set")("wide"), std::invalid_argument);
  EXPECT_THROW(findMethod(door, "set")(), std::invalid_argument);
}

TEST(Class, FaultsOfDescriptionsAreFound) {
  EXPECT_THAT(classFaults(), ElementsAre("The fields of World.BixWorld.Kitchen.Gate leave out those of its base "
                                         "World.BixWorld.Kitchen.Dish"));
}

}  // namespace ladle::kitchen
