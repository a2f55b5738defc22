#include "game/data/overrides.hpp"

#include <gtest/gtest.h>

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/json.hpp"

using namespace ladle;

namespace {

/// Lays the override over the block that the text describes, and tells what the block is then: only the members that
/// the text has. "none" when there was nothing to override.
template <class Block, class Type>
std::string after(const char* before, Type type, const char* identifier, const char* value) {
  Block block;
  EXPECT_TRUE(fromJson(block, before).empty()) << before;
  if (!ApplyOverride(block, type, {"", identifier, value})) return "none";
  JsonNode all = JsonNode::parse(toJson(block)), named = JsonNode::parse(before), shown = JsonNode::object();
  for (auto& member : named.items()) shown.set(member.name(), all[member.name()]);
  return toJson(shown);
}

}  // namespace

TEST(Overrides, ChangeOnlyWhatTheyName) {
  using Economic = EconomicOverrideType;
  auto economy = after<EconomicData, Economic>;
  EXPECT_EQ(economy(R"({"levelThresholds":[0,40],"currencies":["SC"]})", Economic::levelThresholds, "",
                    R"({"levelThresholds":[0,10,30]})"),
            R"({"levelThresholds":[0,10,30],"currencies":["SC"]})");
  EXPECT_EQ(economy(R"({"boostBatches":[{"identifier":"a"},{"identifier":"b","timeBetweenBoosts":5}]})",
                    Economic::boostBatchList, "b", R"({"boostsInBatch":["x"]})"),
            R"({"boostBatches":[{"identifier":"a","timeBetweenBoosts":0,"boostsInBatch":[]},)"
            R"({"identifier":"b","timeBetweenBoosts":5,"boostsInBatch":["x"]}]})");
  EXPECT_EQ(economy("{}", Economic::products, "bun", "{}"), "none");
  EXPECT_EQ(economy("{}", Economic(17), "", "{}"), "none");
  EXPECT_EQ(economy(R"({"tutorials":{}})", Economic::tutorialTriggerData, "", R"({"canvasAddress":"x"})"),
            R"({"tutorials":{"canvasAddress":"x","tutorialTriggerDataAddress":"","tutorialAddresses":[]}})");

  EXPECT_NE(after<MissionData>(R"({"missionSystemSettings":{"overriddenMissionGroups":[{"groupId":1},{"groupId":2}]}})",
                               MissionOverrideType::overriddenMissionGroups, "2", R"({"groupReward":{"id":5}})")
                .find(R"("groupId":2,"missions":[],"groupReward":{"id":5)"),
            std::string::npos);
  EXPECT_EQ(after<VisualData>(R"({"dynamicUIData":[{"identifier":"a"}]})", VisualOverrideType::staticUIData, "a", "{}"),
            "none");
  EXPECT_EQ(after<PersistentStateData>(R"({"persistentTablesData":{"isUnlocked":[true]}})",
                                       PersistentStateOverrideType::tables, "any", R"({"isUnlocked":[true,false]})"),
            R"({"persistentTablesData":{"isUnlocked":[true,false]}})");
  EXPECT_EQ(after<PersistentStateData>(R"({"persistentTutorialData":[{"address":"a"}]})",
                                       PersistentStateOverrideType::tutorials, "b", "{}"),
            "none");
}

TEST(Overrides, AddOffersForNewTriggers) {
  UniverseData data;
  for (const char* offer : {"first", "second"})
    EXPECT_TRUE(ApplyOverride(data, UniverseDataOverrideType::shopOffers,
                              {"", "welcome", R"({"offerIdentifier":")" + std::string(offer) + "\"}"}));
  EXPECT_EQ(toJson(data.shopOfferDatas), R"([{"triggerIdentifier":"welcome","offerIdentifier":"second"}])");
}

TEST(Overrides, ChangeNothingWhenTheyAreWrong) {
  EconomicData data;
  data.tables.tableCount = 6;
  for (const char* value : {"{", R"({"tableCount":5,"eatingTime":"long"})"})
    EXPECT_THROW(ApplyOverride(data, EconomicOverrideType::tables, {"", "", value}), JsonError) << value;
  EXPECT_EQ(data.tables.tableCount, 6);
}

TEST(Universe, NamesTheKindsOfEventRewards) {
  EventWorldThresholdRewardData reward;
  reward.type = "Decoration";
  EXPECT_EQ(reward.Type(), EventPassRewardType::Decoration);
  reward.type = "Cake";
  try {
    reward.Type();
    ADD_FAILURE();
  } catch (const InvalidStringToEnumCastException& failure) {
    EXPECT_STREQ(
        failure.what(),
        "<b>Invalid string as enum.</b> String Cake can not be casted as EventPassRewardType. It should be one "
        "of Currency, Decoration, ProfilePicture.");
  }
}
