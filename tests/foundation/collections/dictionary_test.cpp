/*
 * Checks dictionaries that keep the order of insertion, from the strict base type to variants that
 * report mistakes and carry on, travel through JSON or look values up by bands. The strict type
 * throws on a missing or repeated key, while ZephDictionary writes a message and returns a
 * default. Log collects such messages for comparison. The threshold test first settles how a value
 * finds its band and then uses the same rule for lookups.
 */
#include "foundation/collections/dictionary.hpp"

#include <map>
#include <memory>

#include <gmock/gmock.h>

#include "foundation/collections/serializable_dictionary.hpp"
#include "foundation/collections/threshold_comparer.hpp"
#include "foundation/collections/zeph_dictionary.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "support/items_of.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

enum class Direction { Left, Right };
// The messages of ZephDictionary spell keys by these names, as in "key 'Left'".
ENUM(Direction, Left, Right)

struct Log {
  // Keeps the expected complaints off the console while a Log exists; the destructor turns the
  // echo on again for the tests that follow.
  Log() { console::setEcho(console::Echo::Off); }
  ~Log() { console::setEcho(console::Echo::All); }
  std::string text;
  // Declared after text so that it is destroyed first and cannot write to a string that is gone.
  // It captures this, so a Log must stay where it was made.
  Subscription heard = console::listen([this](auto, std::string_view line) { (text += line) += '\n'; });
};

}  // namespace

TEST(Dictionary, KeepsItsOrderAndItsPlaces) {
  Dictionary<std::string, int> dictionary{{"c", 1}, {"a", 2}, {"b", 3}};
  int* b = dictionary.Find("b");
  EXPECT_TRUE(dictionary.Remove("a"));
  EXPECT_FALSE(dictionary.Remove("a"));
  // Enough additions to force a container that moves its elements to do so; the address of "b"
  // must survive them, and the removal before.
  for (int i = 0; i < 100; ++i) dictionary.Add("more " + std::to_string(i), i);
  EXPECT_EQ(dictionary.Find("b"), b);
  EXPECT_EQ(dictionary["more 99"], 99);
  // Reading a missing key throws and adds nothing, unlike std::map.
  EXPECT_THROW(dictionary["a"], std::out_of_range);
  EXPECT_THROW(dictionary.Add("b", 0), std::invalid_argument);

  auto copy = dictionary;
  dictionary.Clear();
  copy.Remove("c");
  EXPECT_EQ(copy.begin()->first, "b");
  dictionary = std::move(copy);
  // Three entries less "a" plus 100 make 102, and the copy has lost "c" as well.
  EXPECT_EQ(dictionary.Count(), 101u);
  // After copying and moving, a lookup must lead to the dictionary's own entries, not to those of
  // its source.
  EXPECT_EQ(dictionary.Find("b"), &dictionary.begin()->second);
}

TEST(ZephDictionary, ReportsAndCarriesOn) {
  Log log;
  ZephDictionary<Direction, std::shared_ptr<int>> pieces;
  auto piece = std::make_shared<int>(1);
  pieces.Add(Direction::Left, piece);
  // The first value stays, and the attempt is logged.
  pieces.Add(Direction::Left, nullptr);
  EXPECT_EQ(pieces[Direction::Left], piece);
  EXPECT_EQ(pieces[Direction::Right], nullptr);
  EXPECT_FALSE(pieces.Contains(Direction::Right));
  EXPECT_FALSE(pieces.Remove(Direction::Right));
  // A stored null is a value like others: reading it logs nothing. Contains and Remove are silent
  // on a missing key too, so the log has two lines.
  pieces.Set(Direction::Left, nullptr);
  EXPECT_EQ(pieces[Direction::Left], nullptr);
  EXPECT_EQ(log.text,
            "Attempted to add key 'Left' to dictionary but this key is already registered. Will continue\n"
            "Attempted to get value of key Right but no such key exists. Will continue with default.\n");
}

TEST(SerializableDictionary, TravelsAsTwoLists) {
  SerializableDictionary<std::string, int> dictionary{{"b", 1}, {"a", 2}};
  EXPECT_EQ(toJson(dictionary), R"({"keys":["b","a"],"values":[1,2]})");
  EXPECT_EQ(toJson(SerializableDictionary<float, float>()), R"({"keys":[],"values":[]})");

  SerializableDictionary<std::string, int> read{{"old", 0}};
  // Reading replaces what was there, so "old" is gone.
  EXPECT_EQ(fromJson(read, toJson(dictionary)), JsonProblems());
  EXPECT_THAT(itemsOf(read), ElementsAre(Pair("b", 1), Pair("a", 2)));
  // The target already has both keys; copying must neither double them nor complain.
  copyFields(dictionary, read);
  EXPECT_THAT(itemsOf(read), ElementsAre(Pair("b", 1), Pair("a", 2)));

  EXPECT_THAT(fromJson(read, R"({"keys":["a","b"],"values":[1]})"),
              ElementsAre(HasSubstr("there are 2 keys and 1 values after deserialization. Make sure that both key and "
                                    "value types are serializable.")));
  EXPECT_THAT(fromJson(read, R"({"keys":["a","a"],"values":[1,2]})"),
              ElementsAre(HasSubstr("already has the key 'a'")));
}

TEST(Thresholds, PutValuesIntoBands) {
  // The thresholds may come in any order. A band's index is the number of thresholds below the
  // value, so 0.25 is still in band 0, 0.3 in band 1, and 1.5, above them all, in band 3.
  ThresholdComparer<float> comparer(std::vector{1.f, 0.25f, 0.5f});
  const std::pair<float, std::size_t> cases[] = {{0.1f, 0},  {0.25f, 0}, {0.3f, 1}, {0.5f, 1},
                                                 {0.75f, 2}, {1, 2},     {1.5f, 3}};
  for (auto& [value, band] : cases) EXPECT_EQ(comparer.FindThresholdIndex(value), band) << value;
  // Values are equal if they share a band: 0.1 and 0.2 do, while 0.25 and 0.26 lie on two sides of
  // a threshold.
  EXPECT_TRUE(comparer.Equals(0.1f, 0.2f));
  EXPECT_FALSE(comparer.Equals(0.25f, 0.26f));
  EXPECT_EQ(comparer.Compare(0.3f, 0.1f), 1);

  SerializableDictionary<float, float> coefficients{{1, 3}, {0.25f, 1}, {0.5f, 2}};
  auto speeds = ToThresholdDictionary(coefficients);
  // 0.3 belongs to the band that ends at 0.5, whose value is 2. Above the greatest threshold there
  // is no value to return, so 1.5 throws.
  EXPECT_EQ(speeds[0.3f], 2);
  EXPECT_THROW(speeds[1.5f], std::out_of_range);

  std::vector<std::string> moods{"angry", "calm", "happy"};
  // The thresholds become 0, 0.5 and 1, so 0.7 falls under 1, which is "happy". Giving all three
  // the same threshold is refused.
  auto byMood = ToThresholdDictionary(moods, [](auto&, int index) { return index * 0.5f; });
  EXPECT_EQ(byMood[0.7f], "happy");
  EXPECT_THROW(ToThresholdDictionary(moods, [](auto&, int) { return 1; }), std::invalid_argument);
}
