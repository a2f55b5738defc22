/*
 * Tests small containers for game data: a set that is read from JSON, a view that casts the
 * elements of a list, a queue that deals its elements in random order and a source of reusable
 * ids. Several tests look at one object from two sides, such as a set and its read-only view or a
 * list and its cast view, to show that both share the same data. The others follow the state
 * through a series of calls, so the order of their lines matters.
 */
#include <array>
#include <set>

#include <gmock/gmock.h>

#include "foundation/collections/cast_list.hpp"
#include "foundation/collections/id_handler.hpp"
#include "foundation/collections/randomized_loopable_queue.hpp"
#include "foundation/collections/serializable_hash_set.hpp"
#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "support/items_of.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;
using testing::UnorderedElementsAre;
using Texts = std::vector<std::string>;

TEST(SerializableHashSet, HoldsEachElementOnce) {
  SerializableHashSet<std::string> missions;
  // Fetched while the set is still empty; what is read and added later must show through it.
  auto& shown = missions.ReadOnlySet();
  // The null and the second "b" are dropped without a problem being reported, and the rest keeps
  // the order of first appearance.
  EXPECT_EQ(fromJson(missions, R"({"array":["b",null,"a","b"]})"), JsonProblems());
  EXPECT_THAT(itemsOf(shown), ElementsAre("b", "a"));
  EXPECT_TRUE(missions.Add("c"));
  EXPECT_FALSE(missions.Add("c"));
  EXPECT_TRUE(shown.Contains("c"));
  EXPECT_EQ(toJson(missions), R"({"array":["b","a","c"]})");
}

TEST(HashSet, ComparesWithAnySequence) {
  // The other side is a plain sequence that may repeat itself, so distinct elements must be
  // counted, not its length. {"a","a"} is as long as the set {a, b} but holds one distinct
  // element, so the set is a proper superset of it.
  struct Case {
    Texts others;
    bool isSubset, isProperSubset, isSuperset, isProperSuperset, overlaps, isEqual;
  };
  const Case cases[] = {
      {{"a", "b", "a"}, true, false, true, false, true, true},
      {{"a", "b", "c"}, true, true, false, false, true, false},
      {{"a", "a"}, false, false, true, true, true, false},
      {{"a", "c"}, false, false, false, false, true, false},
      {{}, false, false, true, true, false, false},
  };
  const HashSet<std::string> set(Texts{"a", "b"});
  for (auto& one : cases) {
    SCOPED_TRACE(testing::PrintToString(one.others));
    EXPECT_EQ(set.IsSubsetOf(one.others), one.isSubset);
    EXPECT_EQ(set.IsProperSubsetOf(one.others), one.isProperSubset);
    EXPECT_EQ(set.IsSupersetOf(one.others), one.isSuperset);
    EXPECT_EQ(set.IsProperSupersetOf(one.others), one.isProperSuperset);
    EXPECT_EQ(set.Overlaps(one.others), one.overlaps);
    EXPECT_EQ(set.SetEquals(one.others), one.isEqual);
  }
}

namespace {
// Record and IMission know nothing of each other, so getting from one to the other takes a cast at
// run time, which succeeds for a Mission and fails for a plain Record.
struct Record {
  virtual ~Record() = default;
};
struct IMission {
  virtual ~IMission() = default;
};
struct Mission : Record, IMission {};
}  // namespace

TEST(CastList, WorksOnTheListItself) {
  auto plain = std::make_shared<Record>();
  auto mission = std::make_shared<Mission>(), other = std::make_shared<Mission>();
  std::vector<std::shared_ptr<Record>> records{plain, mission};
  CastList<Record, IMission> missions(records);
  // The count includes the record that is no mission; the failed cast shows only when that element
  // is read.
  EXPECT_EQ(missions.Count(), 2u);
  EXPECT_THROW(missions[0], std::bad_cast);
  EXPECT_EQ(missions[1], mission);
  // An IMission that is no Record cannot be stored. The list is unchanged after the exception, as
  // the contents checked below show.
  EXPECT_THROW(missions.Add(std::make_shared<IMission>()), std::bad_cast);

  missions.Set(0, other);
  // Null passes the cast in both directions, so it can be stored and read back.
  missions.Insert(1, nullptr);
  EXPECT_THAT(itemsOf(missions), ElementsAre(other, nullptr, mission));
  EXPECT_EQ(missions.IndexOf(mission), 2);
  EXPECT_TRUE(missions.Remove(other));
  EXPECT_FALSE(missions.Remove(other));
  EXPECT_THAT(records, ElementsAre(nullptr, mission));
}

TEST(RandomizedLoopableQueue, HandsOutEachElementOncePerCycle) {
  using Queue = RandomizedLoopableQueue<std::string>;
  // The fixed seed makes the run repeatable. Three elements have six orders, and 60 cycles have to
  // show them all.
  Random random(7);
  Queue queue;
  EXPECT_EQ(fromJson(queue, R"({"list":["a","b","c"]})"), JsonProblems());
  queue.Initialize(random);
  std::set<Texts> orders;
  for (int cycle = 0; cycle < 60; ++cycle) {
    orders.insert(queue.CurrentQueue());
    Texts cycleTexts;
    // With Yes, taking the last element sets up the next queue at once. That is why the three
    // calls with No after the loop still find a full queue.
    for (int i = 0; i < 3; ++i) cycleTexts.push_back(queue.GetNext(Queue::AutoSetupNewQueue::Yes));
    EXPECT_THAT(cycleTexts, UnorderedElementsAre("a", "b", "c"));
  }
  EXPECT_EQ(orders.size(), 6u) << "every order comes up";

  // Goes into the default list and leaves the current queue alone, so "d" is dealt only after
  // SetupNewQueue.
  queue.AddElement("d");
  for (int i = 0; i < 3; ++i) EXPECT_NE(queue.GetNext(Queue::AutoSetupNewQueue::No), "d");
  EXPECT_THROW(queue.GetNext(Queue::AutoSetupNewQueue::No), std::out_of_range);
  queue.SetupNewQueue();
  EXPECT_THAT(queue.CurrentQueue(), UnorderedElementsAre("a", "b", "c", "d"));
  EXPECT_EQ(classOf(queue).fullName, "Utility.Data_Structures.RandomizedLoopableQueue");

  // The default list goes from a, b, c, d to a, e, c, d, then e, c, d and finally e, c. Index 2 is
  // then one past the end and throws.
  queue.ReplaceElement(1, "e");
  queue.RemoveAt(0);
  queue.RemoveLast();
  EXPECT_EQ(queue.DefaultList(), (Texts{"e", "c"}));
  EXPECT_THROW(queue.RemoveAt(2), std::out_of_range);
  EXPECT_THROW(Queue().RemoveLast(), std::out_of_range);
}

TEST(RandomizedLoopableQueue, QueuesInAQueueAreShared) {
  using Path = RandomizedLoopableQueue<int>;
  using Paths = RandomizedLoopableQueue<Path>;
  Random random(7);
  Paths paths;
  EXPECT_EQ(fromJson(paths, R"({"list": [{"list": [1, 2, 3]}]})"), JsonProblems());
  paths.Initialize(random);
  // Initialize does not reach the queues inside, so this one has no source of random numbers yet.
  EXPECT_THROW(paths[0]->SetupNewQueue(), std::logic_error);
  for (auto& path : paths.DefaultList()) path->Initialize(random);
  std::set<int> points;
  for (int i = 0; i < 3; ++i)
    points.insert(paths.GetNext(Paths::AutoSetupNewQueue::Yes)->GetNext(Path::AutoSetupNewQueue::No));
  EXPECT_EQ(points, std::set({1, 2, 3}));
}

TEST(IdHandler, ReusesTheSmallestFreeId) {
  IdHandler ids;
  for (int id : {0, 1, 2}) EXPECT_EQ(ids.GetNext(), id);
  // Returning 1 twice must not hand it out twice: the next ids are 0, 1 and then 3.
  for (int id : {1, 0, 1}) ids.Return(id);
  for (int id : {0, 1, 3}) EXPECT_EQ(ids.GetNext(), id);

  IdHandler claimed;
  claimed.SetClaimed({});
  // Claimed ids are skipped, so 0 and 3 leave 1, 2 and 4. Claiming nothing is allowed.
  claimed.SetClaimed(std::array{0, 3});
  for (int id : {1, 2, 4}) EXPECT_EQ(claimed.GetNext(), id);
}
