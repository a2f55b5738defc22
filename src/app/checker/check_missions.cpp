/*
 * Checks one world's mission settings against the economy, visual and universe data handed over
 * with them. The walk takes the overridden groups first, then the overrides of the mission count,
 * then the final missions, and each mission in either list passes through one(), which notes its
 * identifier in seen_ before testing its goal, subject and look. That order matters, because the
 * size of seen_ is read twice: after the groups as the number of their missions, and at the end as
 * the number of all. A failed need() returns to its caller, so code that depends on the condition
 * has to guard itself.
 */
#include "app/checker/check_missions.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/missions/kinds/mission_places.hpp"
#include "game/missions/kinds/value_missions.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

using world::QuorMissionBase;

/// On the head-up display and in the list. A mission beyond them could not be claimed.
constexpr int cards = 5;

class Missions : MissionBlocks {
 public:
  // Copies the blocks, but these hold only references, so the data behind them must outlive this
  // object.
  Missions(Rules& rules, const MissionBlocks& blocks) : MissionBlocks(blocks), rules_(rules) {}

  void check() {
    const JsonNode& groups = partOf(written, "overriddenMissionGroups");
    rules_.need(settings.groupCount > 0 && int(settings.overriddenMissionGroups.size()) == settings.groupCount, groups,
                "there is one group for each of groupCount");
    // Settings and JSON are walked by one index so that a message points at the written entry;
    // this relies on both listing the same groups in the same order.
    for (std::size_t i = 0; i < settings.overriddenMissionGroups.size(); ++i) group(int(i), groups.items()[i]);
    // Belongs between the groups and the final missions: overrides() takes back() of the groups,
    // which needs at least one, and counts what seen_ holds so far.
    if (!settings.overriddenMissionGroups.empty()) overrides();
    list(settings.finalMissions, partOf(written, "finalMissions"));

    rules_.need(!settings.missionTemplates.empty(), written, "there are missionTemplates");
    // Valid only after both lists have been walked. With 12 distinct identifiers seen, amounts
    // from 1 to 12 pass.
    rules_.need(settings.unlockWorldMissionAmount > 0 && settings.unlockWorldMissionAmount <= int(seen_.size()),
                written, "unlockWorldMissionAmount is above 0, and there are so many missions");
    auto& prize = settings.missionsCompleteReward.currencyReward;
    rules_.need(prize.size() == 1, written, "missionsCompleteReward is one amount");
    for (auto& value : prize) reward(value, written);
  }

 private:
  void group(int index, const JsonNode& where) {
    const PremadeMissionGroup& group = settings.overriddenMissionGroups[std::size_t(index)];
    rules_.need(group.groupId == index && !group.missions.empty(), where, "groups count from 0, and have missions");
    // Compares two truths, so it refuses both a missing reward and one too many. With a groupCount
    // of 3, groups 0 and 1 must have a reward and group 2 must have none.
    rules_.need(group.groupReward.currencyReward.empty() == (index + 1 == settings.groupCount), where,
                "each group has a reward, but for the last");
    for (auto& value : group.groupReward.currencyReward) reward(value, where);
    fitOnCards(int(group.missions.size()), where);
    list(group.missions, partOf(where, "missions"));
  }

  /// Before the final missions have been seen.
  void overrides() {
    // Starts from the state in which the last group begins. Groups of 3, 3 and 4 missions give 10
    // seen, 4 slots and 6 completed, so the first override needs an index of at least 7 and a
    // count of at least 5.
    int slots = int(settings.overriddenMissionGroups.back().missions.size()), completed = int(seen_.size()) - slots;
    for (auto& entry : settings.missionCountOverrideList) {
      rules_.need(entry.overrideIndex > completed && entry.simultaneousMissionCount > slots,
                  partOf(written, "missionCountOverrideList"), "overrides widen the last group, one after the other");
      // Each entry becomes the floor for the next, so both index and count must strictly rise
      // through the list.
      completed = entry.overrideIndex;
      slots = entry.simultaneousMissionCount;
      fitOnCards(slots, partOf(written, "missionCountOverrideList"));
    }
  }

  void fitOnCards(int missions, const JsonNode& where) {
    rules_.need(missions <= cards, where, "there are cards for " + toText(cards) + " missions at once");
  }

  void list(const std::vector<PremadeMission>& missions, const JsonNode& where) {
    for (std::size_t i = 0; i < missions.size(); ++i) one(missions[i], where.items()[i]);
  }

  void one(const PremadeMission& premade, const JsonNode& where) {
    const std::string& identifier = premade.missionIdentifier;
    // The groups and the final missions share this set, so a repeat across the two lists is found
    // too. A repeated mission still goes through the remaining checks.
    rules_.need(seen_.insert(identifier).second, where, identifier + " is given twice");
    reward(premade.reward, where);
    auto mission = QuorMissionBase::Read(premade.missionJson);
    rules_.need(mission != nullptr, where, "there is no such mission: " + premade.missionJson);
    // Everything below dereferences the mission. Its identifier has already been counted in seen_,
    // so an unreadable mission does not shift the counts.
    if (!mission) return;

    // A save keeps a mission for as long as the content has its identifier.
    std::vector<std::string> ending = mission->GetUniqueArguments();
    // An unlock mission is told apart by its arguments alone; the others add their amount as the
    // last part. For the kind UseProductMission, the argument Rice and the amount 20, the
    // identifier must begin with "UseProductMission_" and end with "_Rice_20".
    if (!mission->IsUnlockMission()) ending.push_back(mission->GetAmountField());
    const std::string about = "_" + join(ending, "_");
    rules_.need(identifier.starts_with(mission->Kind() + "_") && identifier.ends_with(about), where,
                "the identifier begins with " + mission->Kind() + " and ends with " + about);
    goal(*mission, where);
    subject(*mission, where);
    look(*mission, where);
  }

  void reward(const CurrencyValue& value, const JsonNode& where) {
    // The currency may belong to the world's economy or to the universe.
    rules_.need(value.Amount() > 0 && isCurrency(value.Identifier()), where,
                "a reward is some of a currency that there is");
  }
  bool isCurrency(const std::string& id) const {
    return contains(economy.currencies, id) || contains(universe.currencies, id);
  }

  void goal(const QuorMissionBase& mission, const JsonNode& where) {
    auto* value = dynamic_cast<const world::ValueMission*>(&mission);
    // Value missions carry their own type of goal and are asked first, since wholeGoal() would
    // throw for a mission without an int goal.
    rules_.need(value ? value->GoalValue() > 0 : wholeGoal(mission) > 0, where, "the goal is above 0");
    const std::string& money = economy.currencyDefinitionData.softCurrency;
    // Spending missions are left out here, as they may name another currency, which subject()
    // looks up.
    if (value && !isSpending(mission)) rules_.need(value->Currency() == money, where, "guests pay in " + money);
  }

  // Takes the first unique argument as the identifier of what the mission is about and looks it up
  // where the mission's interfaces say: a currency, a recipe, a product or, if none of these fits,
  // a recipe category. A mission without arguments has nothing to look up.
  void subject(const QuorMissionBase& mission, const JsonNode& where) {
    auto arguments = mission.GetUniqueArguments();
    if (arguments.empty()) return;
    const std::string& id = arguments.front();
    if (isSpending(mission)) {
      rules_.need(isCurrency(id), where, "there is no currency \"" + id + '"');
      return text("MT_" + id, where);
    }
    // Generic because recipes and products are different types that both have a levelStateCount.
    // An Upgrade mission with a goal of 5 fails for a thing with a levelStateCount of 4, as that
    // level is never reached.
    auto thing = [&](const auto* found, const std::string& kind) {
      rules_.need(found != nullptr, where, "there is no " + kind + " \"" + id + '"');
      if (found && mission.Kind().starts_with("Upgrade"))
        rules_.need(wholeGoal(mission) <= found->levelStateCount, where,
                    id + " has only " + toText(found->levelStateCount) + " levels");
    };
    auto anyRecipe = [&](auto fits) { return std::any_of(economy.recipes.begin(), economy.recipes.end(), fits); };

    if (dynamic_cast<const world::IRecipeMission*>(&mission)) return thing(Find(economy.recipes, id), "recipe");
    if (!dynamic_cast<const world::IProductMission*>(&mission)) {
      rules_.need(anyRecipe([&](auto& recipe) { return recipe.recipeCategory == id; }), where,
                  "there is no recipe of the category \"" + id + '"');
      return text("MT_" + id, where);
    }
    thing(Find(economy.products, id), "product");
    auto needsIt = [&](const RecipeEconomicData& recipe) {
      return std::any_of(recipe.ingredientProducts.begin(), recipe.ingredientProducts.end(),
                         [&](auto& ingredient) { return ingredient.productIdentifier == id; });
    };
    // The product may exist and still be an ingredient of no recipe, in which case it would never
    // be used.
    if (mission.Kind() == "UseProductMission") rules_.need(anyRecipe(needsIt), where, "no recipe needs " + id);
  }

  void look(const QuorMissionBase& mission, const JsonNode& where) {
    const std::string kind = mission.Kind();
    auto* texts = Find(looks.missionVisualData, kind);
    rules_.need(texts != nullptr, where, "missionVisualData has nothing for " + kind);
    if (texts) text(texts->text, where), text(texts->detailedDescription, where);
    auto* recipe = dynamic_cast<const world::IRecipeMission*>(&mission);
    // A recipe mission counts only if it names its recipe; with an empty identifier it needs the
    // icon of its kind, like missions that have no subject to show.
    const bool hasOwnIcon = isSpending(mission) || (recipe && !recipe->RecipeIdentifier().empty()) ||
                            dynamic_cast<const world::IProductMission*>(&mission);
    rules_.need(hasOwnIcon || Find(looks.missionIconData, kind), where, "missionIconData has nothing for " + kind);
  }

  void text(const std::string& key, const JsonNode& where) {
    rules_.textKey(std::string(world::missionTable) + "/" + key, where);
  }
  static bool isSpending(const QuorMissionBase& mission) {
    return dynamic_cast<const world::ISpendingMission*>(&mission);
  }
  static int wholeGoal(const QuorMissionBase& mission) {
    // A cast to a reference throws std::bad_cast when it fails, so call this only for missions
    // whose goal is an int.
    return dynamic_cast<const world::QuorMission<int>&>(mission).GoalValue();
  }

  Rules& rules_;
  std::set<std::string> seen_;  // identifiers
};

}  // namespace

void checkMissions(Rules& rules, const MissionBlocks& blocks) {
  Missions(rules, blocks).check();
}

}  // namespace ladle
