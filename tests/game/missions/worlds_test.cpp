#include "support/worlds.hpp"

#include <gmock/gmock.h>

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "kernel/text.hpp"
#include "own_missions.hpp"
#include "support/bought_restaurant.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

/// A rich player in one of the game's own worlds. He has all but the signature dish, at its first level.
struct MissionsOfAWorld : testing::TestWithParam<std::string> {
  MissionsOfAWorld() {
    if (game.driver().world().WorldIdentifier() != GetParam()) game.Do("console switch-world " + GetParam());
    game.Do("run 3");
    signature = game.Get<RecipeContextAccessor>().GetSignatureRecipe();
    PersistentStateData& save = BuyEverything(game.driver().world());
    save.persistentRecipeData.Find(signature)->isUnlocked = false;
    save.recipesAtDeck = game.Get<RecipeContextAccessor>().GetAllRecipeIdentifiers();
    save.recipesAtDeck.resize(4);
    RestartInSameWorld(game);
    game.Do("console add-gold 1e20");
  }

  /// The best that he has that counts for a mission about this recipe, category or product.
  const RecipeAccessor* DishFor(const std::string& subject) {
    auto& recipes = game.Get<RecipeContextAccessor>();
    const RecipeAccessor* best = nullptr;
    for (auto& identifier : recipes.GetAllRecipeIdentifiers()) {
      const RecipeAccessor& dish = recipes.Get(identifier);
      if (dish.IsUnlocked() && (identifier == subject || dish.RecipeCategory() == subject || dish.Needs(subject)))
        best = &dish;
    }
    return best;
  }

  /// Upgrades are bought up to the goal. What is counted has to move by real guests, and is then taken as reached.
  void WorkOn(MissionAccessor& mission) {
    const std::string kind = mission.QuorMissionBase().Kind();
    const std::string subject = join(mission.QuorMissionBase().GetUniqueArguments(), "");
    const RecipeAccessor* dish = DishFor(subject);
    if (mission.IsGoalAchieved() || (!subject.empty() && !dish)) return;
    if (kind.starts_with("Upgrade")) {
      const std::string upgrade = kind == "UpgradeRecipeMission" ? "recipe " + subject + " 1" : "product " + subject;
      for (auto [level, goal] = mission.GetSegmentedProgress(); level < goal; ++level)
        game.Do("console upgrade-" + upgrade);
      return;
    }
    auto& menu = game.Get<MenuDeckAccessor>();
    if (dish && !dish->IsOnDeck()) menu.RequestDeckChange(dish->Identifier(), std::string(menu.RecipesAtDeck()[0]));
    for (int second = 0; second < 300 && mission.Progress() == 0; ++second) game.Do("run 1");
    if (mission.Progress() > 0) mission.QuorMissionBase().DebugSetGolReached();
  }

  /// Answers how many missions are completed when he can do no more.
  int Play() {
    auto& counts = game.Get<MissionSystemAccessor>();
    auto& groups = game.Get<MissionGroupContextAccessor>();
    auto& missions = game.Get<MissionContextAccessor>();
    for (int before = -1; std::exchange(before, counts.CompletedMissionCount()) != counts.CompletedMissionCount();) {
      MissionGroupAccessor& group = groups.Get(groups.GetActiveGroup());
      for (int slot = 0; missions.IsMissionValid(group.GroupId(), slot); ++slot) {
        auto mission = missions.Get(group.GroupId(), slot);
        WorkOn(*mission);
        mission->AttemptComplete();
      }
      if (!group.IsFinalGroup()) group.AttemptCompleteGroup();
      game.Do("run 0.1");
    }
    return counts.CompletedMissionCount();
  }

  int All() { return game.Get<MissionSystemAccessor>().TotalNumOfOverridenMissions(); }
  zeph::BigNum AllStars() {
    auto& settings = game.Get<const MissionData>().missionSystemSettings;
    zeph::BigNum sum;
    for (auto& group : settings.overriddenMissionGroups)
      for (auto& mission : group.missions) sum += mission.reward.Amount();
    for (auto& mission : settings.finalMissions) sum += mission.reward.Amount();
    return sum;
  }

  RunningGame game{{.tutorials = Tutorials::Off}};
  std::string signature;
};

TEST_P(MissionsOfAWorld, CanAllBeDoneButTheTwelfthOnlyWithTheSignatureDish) {
  EXPECT_GE(AllStars(), game.Get<const EconomicData>().starLevelThresholds.back()) << "the last chest stays shut";
  EXPECT_EQ(Play(), 11);
  game.Get<IUnlockController>().UnlockRecipe(signature);
  EXPECT_EQ(Play(), All());
  RestartInSameWorld(game);
  EXPECT_EQ(game.Balance("STAR"), AllStars());
}

INSTANTIATE_TEST_SUITE_P(Worlds, MissionsOfAWorld, testing::ValuesIn(OwnWorlds().ordinary));

/// No world follows an event's, and most of its pass is to be won before the signature dish.
struct MissionsOfAnEventWorld : MissionsOfAWorld {};

TEST_P(MissionsOfAnEventWorld, CanAllBeDoneAndOnlyTheLastNeedTheSignatureDish) {
  EXPECT_EQ(Play(), All() - 2);
  game.Get<IUnlockController>().UnlockRecipe(signature);
  EXPECT_EQ(Play(), All());
  RestartInSameWorld(game);
  EXPECT_EQ(game.Balance("STAR"), AllStars());
}

INSTANTIATE_TEST_SUITE_P(Worlds, MissionsOfAnEventWorld, testing::ValuesIn(OwnWorlds().ofEvents));

TEST(MissionsOfALeftWorld, CatchUpOnceWithTheTimeElsewhere) {
  const MissionContent content;
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  auto travel = [&](const std::string& world) {
    game.Do("console switch-world " + world);
    game.Do("run 3");
  };
  auto guests = [&](const std::string& mission) {
    return game.Get<MissionContextAccessor>().Get("ServeCustomerMission_" + mission)->GetSegmentedProgress().value;
  };
  game.Do("console skip-missions 12");
  travel("ItalyWorld");
  game.Restart(3600);
  EXPECT_EQ(guests("Easy_20"), 0) << "the newest world waits for the player";

  // A cook, a waiter and a table serve 4 a minute, and a part of the minutes counts.
  travel("USWorld");
  const auto served = std::lround(4 * 60 * game.Get<const EconomicData>().trucks.incomeCoeff);
  EXPECT_EQ(guests("Mid_400"), served);
  game.Restart();
  EXPECT_EQ(guests("Mid_400"), served);
  RestartUngreeted(game, 24 * 3600);
  EXPECT_TRUE(game.Get<MissionContextAccessor>().Get("ServeCustomerMission_Mid_400")->AttemptComplete());
}

}  // namespace
