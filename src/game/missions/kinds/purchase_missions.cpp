// Missions that ask for something to be unlocked or upgraded. They count nothing themselves: the save says how it is.
#include "game/missions/kinds/mission_subjects.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline missions {

// Here progress is a yes or no: the kinds below return IsUnlocked() as their current value, which
// becomes 0 or 1, so the goal of 1 is met as soon as the subject is unlocked.
class UnlockMission : public QuorMission<int> {
 public:
  int GoalValue() const final { return 1; }
  bool IsUnlockMission() const final { return true; }

 private:
  void SetupMission() final { SetGoal(1); }
};

class UnlockRecipeMission final : public AboutRecipe<UnlockMission> {
  std::string RecipeIdentifier() const override { return targetRecipe_; }
  int CurrentValue() const override { return Subject().IsUnlocked(); }
  void QuorBeginTracking() override {
    // The event may be about any recipe. That does no harm, because Report reads the state of this
    // mission's own recipe again instead of trusting the event.
    whileTracking_ += Signals().on<RecipeUnlockedEvent>([this] { Report(); });
  }

  std::string targetRecipe_;
  DESCRIBED(UnlockRecipeMission);
};
FIELDS_OF(UnlockRecipeMission, zeph::MissionBase, targetRecipe_)

class UnlockProductMission final : public AboutProduct<UnlockMission> {
  std::string ProductIdentifier() const override { return targetProduct_; }
  int CurrentValue() const override { return Subject().IsUnlocked(); }
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<ProductUnlockedEvent>([this] { Report(); });
  }

  std::string targetProduct_;
  DESCRIBED(UnlockProductMission);
};
FIELDS_OF(UnlockProductMission, zeph::MissionBase, targetProduct_)

/// Its progress runs from a level that is fixed when the player first gets the mission.
class UpgradeMission : public QuorMission<int> {
 public:
  int GoalValue() const final { return goalValue_; }
  std::string GetSliderIcon() const final { return Translate("MT_LevelCap"); }

 private:
  virtual int StartLevel() const = 0;
  void SetupMission() final {
    // A start of -1 means not yet fixed, since 0 is a proper level to start from. Without this
    // test each set-up would move the start to the level reached by then, and the progress made so
    // far would vanish from the bar.
    if (startValue_ < 0) startValue_ = StartLevel();
    SetParams(startValue_, goalValue_);
  }

  int goalValue_ = 0, startValue_ = -1;
  DESCRIBED(UpgradeMission);
};
// The start is listed beside the goal so that the level chosen in SetupMission stays with the
// mission.
FIELDS_OF(UpgradeMission, zeph::MissionBase, goalValue_, startValue_)

class UpgradeRecipeMission final : public AboutRecipe<UpgradeMission> {
  std::string RecipeIdentifier() const override { return targetRecipe_; }
  // A locked recipe counts as level 0, whatever level its accessor would give.
  int CurrentValue() const override { return Subject().IsUnlocked() ? Subject().CurrentLevelState() : 0; }
  // Starts from the threshold the recipe has already surpassed, not from its current level, so
  // levels gained since then count at once. Without a valid active threshold the start is 0.
  int StartLevel() const override {
    const RecipeAccessor& recipe = Subject();
    return recipe.IsThresholdIndexValid(recipe.ActiveThresholdState()) ? recipe.GetSurpassedThresholdState() : 0;
  }
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<RecipeUpgradeEvent>([this] { Report(); });
    // Unlocking can change the value without any upgrade, because CurrentValue stops answering 0
    // at that moment.
    whileTracking_ += Signals().on<RecipeUnlockedEvent>([this] { Report(); });
  }

  std::string targetRecipe_;
  DESCRIBED(UpgradeRecipeMission);
};
FIELDS_OF(UpgradeRecipeMission, UpgradeMission, targetRecipe_)

class UpgradeProductMission final : public AboutProduct<UpgradeMission> {
  std::string ProductIdentifier() const override { return targetProduct_; }
  int CurrentValue() const override { return Subject().IsUnlocked() ? Subject().CurrentLevelState() : 0; }
  // Unlike a recipe, a product starts from the very level it has when the mission is first set up;
  // thresholds play no part.
  int StartLevel() const override { return Subject().CurrentLevelState(); }
  // As with recipes, both events matter: an upgrade moves the level, and an unlock lets that level
  // count at all.
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<ProductUpgradeEvent>([this] { Report(); });
    whileTracking_ += Signals().on<ProductUnlockedEvent>([this] { Report(); });
  }

  std::string targetProduct_;
  DESCRIBED(UpgradeProductMission);
};
FIELDS_OF(UpgradeProductMission, UpgradeMission, targetProduct_)

}  // namespace ladle::world::inline missions
