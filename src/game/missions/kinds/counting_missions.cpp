// Missions that count dishes, guests, tables, products or what is spent.
#include <algorithm>

#include "game/missions/kinds/mission_offline_accessor.hpp"
#include "game/missions/kinds/mission_subjects.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline missions {

// Holds the count and the goal for the missions below, which differ in what they listen to and how
// much they pass to Count. The values are private and their getters final, so a subclass can move
// the count only through Count, which keeps the limit and reports the change.
class CountingMission : public QuorMission<int> {
 public:
  int CurrentValue() const final { return currentValue_; }
  int GoalValue() const final { return goalValue_; }

 protected:
  /// Never beyond the goal.
  void Count(int amount) {
    // Zero and negative amounts are dropped, so the count never falls, and a mission at its goal
    // reports nothing more.
    if (amount <= 0 || currentValue_ >= goalValue_) return;
    // Added in 64 bits, because the sum of two large ints could overflow before the limit is
    // applied. With 8 of 10 counted, an amount of 5 gives 13, which is cut to 10; the result fits
    // an int again since the goal is one.
    currentValue_ = int(std::min<std::int64_t>(std::int64_t(currentValue_) + amount, goalValue_));
    Report();
  }

 private:
  void SetupMission() final { SetGoal(goalValue_); }

  int goalValue_ = 0, currentValue_ = 0;
  DESCRIBED(CountingMission);
};
FIELDS_OF(CountingMission, zeph::MissionBase, goalValue_, currentValue_)

class CookRecipeMission final : public AboutRecipe<CountingMission> {
  // The base learns its subject through this override, as the field itself belongs to this class
  // and is described with it.
  std::string RecipeIdentifier() const override { return recipeIdentifier_; }
  void QuorBeginTracking() override {
    RequireSubject();
    // The handler captures this, so the subscription must not outlive the mission; whileTracking_
    // holds it.
    whileTracking_ += Signals().on<RecipeCookedEvent>([this](const RecipeCookedEvent& cooked) {
      if (cooked.Identifier == recipeIdentifier_) Count(1);
    });
  }
  // Goes through Count like the live events, so the limit and the report apply offline as well.
  void UpdateGoalOfflineMission() override { Count(Offline().GetCookPerMinute(recipeIdentifier_)); }

  std::string recipeIdentifier_;
  DESCRIBED(CookRecipeMission);
};
FIELDS_OF(CookRecipeMission, CountingMission, recipeIdentifier_)

class CookCategoryMission final : public AboutCategory<CountingMission> {
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<RecipeCookedEvent>([this](const RecipeCookedEvent& cooked) {
      // Any recipe of the category adds one, so different dishes add up to the same goal.
      if (IsInCategory(cooked.Identifier)) Count(1);
    });
  }

  DESCRIBED(CookCategoryMission);
};
// The category field comes from AboutCategory, but is listed here because the base named to the
// macro, CountingMission, does not have it.
FIELDS_OF(CookCategoryMission, CountingMission, targetCategory_)

/// Only tables count at which everybody got what he ordered.
class ServeTableMission final : public AboutTables<CountingMission> {
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<TableServedEvent>([this](const TableServedEvent& table) {
      if (table.failedCustomerCount == 0) Count(1);
    });
  }

  DESCRIBED(ServeTableMission);
};
FIELDS_OF(ServeTableMission, CountingMission)

class ServeCustomerMission final : public AboutGuests<CountingMission> {
  void QuorBeginTracking() override {
    // The handler takes no event: each served guest adds one, whoever he is and whatever he ate.
    whileTracking_ += Signals().on<CustomerServedEvent>([this] { Count(1); });
  }
  void UpdateGoalOfflineMission() override { Count(Offline().GetServeCustomerPerMin()); }

  DESCRIBED(ServeCustomerMission);
};
FIELDS_OF(ServeCustomerMission, CountingMission)

class UseProductMission final : public AboutProduct<CountingMission> {
  std::string ProductIdentifier() const override { return productId_; }
  void QuorBeginTracking() override {
    RequireSubject();
    whileTracking_ += Signals().on<ProductUsedEvent>([this](const ProductUsedEvent& used) {
      // Counts pieces and not uses: one event with an amount of 3 takes the count from 2 to 5 if
      // the goal allows it.
      if (used.UsedIngredient.productIdentifier == productId_) Count(used.UsedIngredient.amount);
    });
  }

  std::string productId_;
  DESCRIBED(UseProductMission);
};
FIELDS_OF(UseProductMission, CountingMission, productId_)

/// For a currency that is spent by the piece, like gems and tickets.
class IntCurrencyUsageMission final : public AboutSpending<CountingMission> {
  std::string CurrencyIdentifier() const override { return currencyId_; }
  // Rounded: the difference of two large balances is not exact.
  void Spent(zeph::BigNum amount) override { Count((amount + 0.5).ToInt()); }

  std::string currencyId_;
  DESCRIBED(IntCurrencyUsageMission);
};
FIELDS_OF(IntCurrencyUsageMission, CountingMission, currencyId_)

}  // namespace ladle::world::inline missions
