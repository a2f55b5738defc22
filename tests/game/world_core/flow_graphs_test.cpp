/*
 * Checks the variables of flow graphs, the filter that says in which world a graph starts, and the
 * comparison of amounts in triggers. A variable is stored as text beside the name of its type, in
 * the state of one world or in the state that both controllers share, depending on its scope. The
 * two controllers have different world states and thus act as two worlds.
 */
#include <gmock/gmock.h>

#include "game/world_core/controllers/persistent_data_store_controller.hpp"
#include "game/world_core/flow_graph_world_filter.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::Contains;
using testing::HasSubstr;
using zeph::PersistentScope;

TEST(FlowGraphs, KeepsVariablesByTheirFirstTypeForOneWorldOrAll) {
  TestWorld world;
  PersistentStateData otherState;
  PersistentDataStoreController here(world.state, world.universeState, world.saver, world.logger),
      there(otherState, world.universeState, world.saver, world.logger);
  zeph::SerializableDictionary<std::string, int> counts{{"soup", 3}};

  here.SetValue(PersistentScope::World, "step", 5);
  here.SetValue(PersistentScope::Universe, "name", "Ada");
  here.SetValue(PersistentScope::Universe, "isOpen", true);
  here.SetValue(PersistentScope::Universe, "scope", PersistentScope::Universe);
  here.SetValue(PersistentScope::World, "counts", counts);
  EXPECT_EQ(world.state.flowGraphDictionary["step"].type, "System.Int32");
  EXPECT_EQ(here.GetValue(PersistentScope::World, "step").get<int>(), 5);
  EXPECT_EQ(here.GetValue(PersistentScope::World, "counts").get<decltype(counts)>()["soup"], 3);
  EXPECT_FALSE(there.HasValue(PersistentScope::World, "step"));
  EXPECT_TRUE(there.GetValue(PersistentScope::World, "step").isNull());
  EXPECT_EQ(there.GetValue(PersistentScope::Universe, "name").get<std::string>(), "Ada");
  EXPECT_TRUE(there.GetValue(PersistentScope::Universe, "isOpen").get<bool>());
  EXPECT_EQ(there.GetValue(PersistentScope::Universe, "scope").get<PersistentScope>(), PersistentScope::Universe);

  world.logged.clear();
  // The entry keeps System.Int32 from its first value and only its text becomes 2.5. Setting
  // therefore succeeds, and it is the reading that fails, logs a message and gives null.
  here.SetValue(PersistentScope::World, "step", 2.5f);
  EXPECT_TRUE(here.GetValue(PersistentScope::World, "step").isNull());
  world.state.flowGraphDictionary.Set("odd", {"System.Diagnostics.Process", "rm"});
  EXPECT_TRUE(here.GetValue(PersistentScope::World, "odd").isNull()) << "saves make no objects of any other kind";
  here.RemoveValue(PersistentScope::World, "step");
  // The second removal finds no key; it logs that and does nothing else.
  here.RemoveValue(PersistentScope::World, "step");
  EXPECT_THAT(world.logged, Contains(HasSubstr("Cannot Convert From String: 2.5 to type System.Int32")));
  EXPECT_THAT(world.logged, Contains(HasSubstr("Tried to remove a key that does not exist: step")));
}

TEST(FlowGraphs, GraphsStartInTheirWorldOnly) {
  TestWorld world;
  FlowGraphWorldFilter filter(world);
  // An empty world name lets the graph start, while any other has to match exactly, upper and
  // lower case included.
  EXPECT_TRUE(filter.ApplyFilter({{}, {}, ""}));
  EXPECT_TRUE(filter.ApplyFilter({{}, {}, "USWorld"}));
  EXPECT_FALSE(filter.ApplyFilter({{}, {}, "usworld"}));
}

TEST(FlowGraphs, TriggersCompareAmountsAsNumbers) {
  zeph::EventProperty price;
  price.comparison = zeph::Comparison::GreaterThanOrEqualTo;
  // The target text stands for 1000. Compared as text, 900 would come after 1E3 and pass.
  price.targetValue = "1E3";
  EXPECT_FALSE(price.Passes(zeph::BigNum(900)));
  EXPECT_TRUE(price.Passes(zeph::BigNum(10'000)));
}
