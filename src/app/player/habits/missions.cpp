// He buys and serves what the missions ask for, and claims them.
#include <algorithm>

#include "app/player/forecast.hpp"
#include "app/player/player.hpp"
#include "app/player/wishes.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

using namespace world;

/// A mission is worth as much to him as so much more income.
constexpr double worth = 1.3;

/// Those of the active group that are not claimed yet.
std::vector<std::shared_ptr<MissionAccessor>> missionsOf(const Player& player) {
  // With missions switched off the list is empty, so claimMission, addDemands and addWishes find
  // nothing to do.
  std::vector<std::shared_ptr<MissionAccessor>> all;
  if (!player.get<MissionSystemAccessor>().MissionsEnabled()) return all;
  auto& missions = player.get<MissionContextAccessor>();
  const int group = player.get<MissionGroupContextAccessor>().GetActiveGroup();
  // The first invalid slot ends the walk, so slots must follow each other from 0 without a gap.
  for (int slot = 0; missions.IsMissionValid(group, slot); ++slot)
    if (auto mission = missions.Get(group, slot); !mission->IsRewardClaimed()) all.push_back(mission);
  return all;
}

// It holds copies of its strings, because addDemands stores it in predicates that outlive the
// missions it was read from.
struct Goal {
  std::string kind, subject;
  int number;
};

std::vector<Goal> goalsOf(const Player& player) {
  std::vector<Goal> goals;
  for (auto& mission : missionsOf(player)) {
    const QuorMissionBase& rules = mission->QuorMissionBase();
    // Only a goal counted in int has a number to read; with another type of goal the cast gives
    // null and number stays 0.
    const auto* counted = dynamic_cast<const QuorMission<int>*>(&rules);
    // Only the first argument becomes the subject. Missions without arguments, or already achieved
    // and merely waiting to be claimed, give no goal.
    if (auto subjects = rules.GetUniqueArguments(); !subjects.empty() && !mission->IsGoalAchieved())
      goals.push_back({rules.Kind(), subjects.front(), counted ? counted->GoalValue() : 0});
  }
  return goals;
}

// Each act makes at most one claim, since the first that succeeds ends the chain. The next act
// reads the missions afresh, because a claim may change the active group.
class Missions final : public Habit {
  bool act(Player& player) override { return claimMission(player) || claimGroup(player) || claimPrize(player); }

  static void openList(Player& player) { player.open("Missions", "Header/Missions/Way/List"); }

  static bool claimMission(Player& player) {
    for (auto& mission : missionsOf(player)) {
      if (!mission->IsGoalAchieved()) continue;
      auto& system = player.get<MissionSystemAccessor>();
      // Taken before the tap, as the claim is proved by the count rising: from 4 he waits until it
      // is above 4, and notes mission 5.
      const int before = system.CompletedMissionCount();
      openList(player);
      // Ids count from 0 and cards from 1, so the mission with id 0 lies on card M1.
      player.tap("Missions/Panel/Body/Cards/M" + toText(mission->CurrentMissionId() + 1) + "/Front/Claim");
      player.expect("a mission to be claimed", [&] { return system.CompletedMissionCount() > before; });
      player.noteDone("mission " + toText(before + 1) + ": " + mission->MissionIdentifier());
      return true;
    }
    return false;
  }

  static bool claimGroup(Player& player) {
    auto& groups = player.get<MissionGroupContextAccessor>();
    const int group = groups.GetActiveGroup();
    // The id is checked before Get is called with it below.
    if (!player.get<MissionSystemAccessor>().MissionsEnabled() || !groups.IsGroupIdValid(group)) return false;
    // The final group has no next one to wait for; once all missions are completed, claimPrize
    // takes over.
    if (groups.Get(group).IsFinalGroup() || !groups.Get(group).AllMissionsAreCompleted()) return false;
    openList(player);
    player.tap("Missions/Panel/Body/Group/Row/Claim");
    // The group's number was copied before the tap, so a changed active group shows that the claim
    // went through.
    player.expect("the next group of missions", [&] { return groups.GetActiveGroup() != group; });
    return true;
  }

  static bool claimPrize(Player& player) {
    auto& system = player.get<MissionSystemAccessor>();
    if (!system.IsAllMissionsCompleted() || system.IsWorldCompleteRewardClaimed()) return false;
    player.open("NewWorld", "Header/Missions/Way/Progress");
    player.tap("NewWorld/Panel/Body/Claim");
    player.expect("the prize for all missions", [&] { return system.IsWorldCompleteRewardClaimed(); });
    player.noteDone("prize for all missions");
    return true;
  }

  void addDemands(const Player& player, Forecast& forecast) const override {
    for (const Goal& goal : goalsOf(player)) {
      auto demand = [&](auto isMet) {
        // Both captures are copies, since the forecast keeps the predicate after this loop and its
        // lambdas are gone.
        forecast.demands.push_back([isMet, goal](auto& dish) { return isMet(*dish.recipe, goal.subject); });
      };
      // A prefix is compared here, so kinds with a longer ending match too, while
      // UseProductMission must match in full.
      if (goal.kind.starts_with("CookRecipe"))
        demand([](auto& recipe, auto& subject) { return recipe.Identifier() == subject; });
      if (goal.kind.starts_with("CookCategory"))
        demand([](auto& recipe, auto& subject) { return recipe.RecipeCategory() == subject; });
      if (goal.kind == "UseProductMission")
        demand([](auto& recipe, auto& subject) {
          // One ingredient made of that product is enough for the dish to count.
          return std::ranges::count(recipe.IngredientProducts(), subject, &Ingredient::productIdentifier) > 0;
        });
    }
  }

  void addWishes(Player& player, const Forecast& present, std::vector<Wish>& wishes) const override {
    // An unlocked item is wished for as its next upgrade, at the cost of all upgrades the goal
    // needs. For a locked one only the first step can be bought now, but the wish carries the cost
    // of all steps. With an income of 100 the wish promises 130, and shopping drops wishes that
    // promise no more than the present income.
    auto wish = [&](const auto& item, auto costOfUpgrades) {
      const double income = present.income() * worth;
      if (item.IsUnlocked()) return wishes.push_back({upgradeOf(player, item), costOfUpgrades(), income});
      if (auto steps = stepsTo(player, item); !steps.empty()) wishes.push_back({steps.front(), costOf(steps), income});
    };
    for (const Goal& goal : goalsOf(player)) {
      if (goal.kind == "UnlockRecipeMission" || goal.kind == "UpgradeRecipeMission") {
        const RecipeAccessor& recipe = player.get<RecipeContextAccessor>().Get(goal.subject);
        wish(recipe, [&] { return costUpTo(recipe, goal.number); });
      } else if (goal.kind == "UnlockProductMission" || goal.kind == "UpgradeProductMission") {
        const ProductAccessor& product = player.get<ProductContextAccessor>().Get(goal.subject);
        // With a price of 10, level 2 reached and level 5 asked for, this gives 10 * 3 = 30.
        wish(product, [&] {  // at least
          return amountOf(product.GetCurrentUpgradePrice()) * (goal.number - product.CurrentLevelState());
        });
      }
    }
  }
};

const Learned<Missions> missions{"missions", Turn::Chore};

}  // namespace
}  // namespace ladle::player
