/*
 * Supplies the missions that the tests count on. OwnMissions() starts from the common mission
 * document and replaces its premade groups and final missions, so all other settings remain those
 * of the document. World tests take the result directly, while MissionContent writes it to a
 * temporary folder that a running game gets as content. Tests rely on the order, goals and rewards
 * here, so a change to them shifts expected numbers elsewhere.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "game/data/mission_data.hpp"
#include "game/world_core/events/mission_identifier.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {

/// What those below come to.
constexpr int allMissions = 30, allStars = 57;

/// Missions for the first world that stay as they are whatever the game gets: three groups of three, and a last one
/// that 18 more refill. They have all kinds that count something to be done.
inline MissionData OwnMissions() {
  MissionData data;
  Content content(assetFolders());
  EXPECT_THAT(fromJson(data, *content.document("data/common/mi.json")), testing::IsEmpty());

  auto mission = [](const std::string& identifier, const std::string& fields) {
    PremadeMission made;
    made.missionIdentifier = identifier;
    // The reward follows from the difficulty in the identifier: 1 star for Easy, 2 for Mid, 3 for
    // Hard.
    made.reward = {"STAR", int(world::MissionIdentifier::FromString(identifier).Difficulty()) + 1};
    // The kind is what stands before the first underscore: "ServeCustomerMission_Easy_10" with a
    // goal of 10 becomes ServeCustomerMission~{"goalValue":10}.
    made.missionJson = identifier.substr(0, identifier.find('_')) + "~{" + fields + "}";
    return made;
  };
  auto& groups = data.missionSystemSettings.overriddenMissionGroups;
  groups = {{0,
             {mission("ServeCustomerMission_Easy_10", R"("goalValue":10)"),
              mission("UpgradeRecipeMission_Easy_salad_5", R"("targetRecipe":"salad","goalValue":5)"),
              mission("UnlockProductMission_Easy_potato", R"("targetProduct":"potato")")},
             {}},
            {1,
             {mission("CookRecipeMission_Easy_fries_15", R"("recipeIdentifier":"fries","goalValue":15)"),
              mission("UpgradeProductMission_Easy_tomato_6", R"("targetProduct":"tomato","goalValue":6)"),
              mission("UnlockRecipeMission_Easy_cheeseburger", R"("targetRecipe":"cheeseburger")")},
             {}},
            {2,
             {mission("ServeTableMission_Easy_60", R"("goalValue":60)"),
              mission("UseProductMission_Easy_cheese_60", R"("productId":"cheese","goalValue":60)"),
              mission("CookRecipeMission_Easy_pizza_40", R"("recipeIdentifier":"pizza","goalValue":40)")},
             {}},
            {3,
             {mission("UpgradeRecipeMission_Mid_omelette_25", R"("targetRecipe":"omelette","goalValue":25)"),
              mission("UpgradeProductMission_Mid_egg_10", R"("targetProduct":"egg","goalValue":10)"),
              mission("UnlockRecipeMission_Mid_cake", R"("targetRecipe":"cake")")},
             {}}};
  // The last group gets no reward here, so the sums expected for HC and DT contain only these
  // three besides the chests.
  groups[0].groupReward.AddCurrency({"HC", 10});
  groups[1].groupReward.AddCurrency({"DT", 5});
  groups[2].groupReward.AddCurrency({"DT", 10});
  // Missions about value take their goal as an amount of a currency and not as a plain number.
  const std::string aBillion = R"("goalValue":{"serializedAmount":"1e9","identifier":"SC"})";
  auto& others = data.missionSystemSettings.finalMissions;
  others = {mission("CookRecipeValueMission_Mid_pizza_1B", R"("recipeIdentifier":"pizza",)" + aBillion),
            mission("CookCategoryMission_Mid_Salad_150", R"("targetCategory":"Salad","goalValue":150)"),
            mission("ServeFoodValueMission_Mid_1B", aBillion)};
  // Fourteen missions, for 400 to 1700 guests: nine Mid below 1300 and five Hard from there on.
  // With the three before and the one after they make the 18 that refill. In all there are 9 Easy,
  // 15 Mid and 6 Hard missions, which gives 9 + 30 + 18 = 57 stars.
  for (int guests = 400; guests < 1800; guests += 100)
    others.push_back(
        mission((guests < 1300 ? "ServeCustomerMission_Mid_" : "ServeCustomerMission_Hard_") + toText(guests),
                "\"goalValue\":" + toText(guests)));
  others.push_back(mission("CookCategoryValueMission_Hard_Meal_1B", R"("targetCategory":"Meal",)" + aBillion));
  return data;
}

/// Content in which the first world has them.
struct MissionContent : TemporaryFolder {
  // A test that needs other settings changes a copy of OwnMissions() and passes it in.
  explicit MissionContent(const MissionData& missions = OwnMissions()) {
    write("data/USWorld/mi.json", toJson(missions));
  }
};

}  // namespace ladle
