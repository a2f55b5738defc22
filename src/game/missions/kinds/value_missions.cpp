/*
 * Missions that add up money: the price of dishes cooked or served, or what the player spends.
 * While tracked, each kind listens for its event, turns it into a currency value and hands it to
 * Count, the one place where the sum grows. The sum is a field of the mission because, unlike a
 * level, it cannot be read back from the state of the world. Some kinds also add an estimate for
 * the player's absence through the same Count.
 */
#include "game/missions/kinds/value_missions.hpp"

#include <algorithm>

#include "game/missions/kinds/mission_offline_accessor.hpp"
#include "game/missions/kinds/mission_subjects.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline missions {

FIELDS_OF(ValueMission, zeph::MissionBase, goalValue_, currentValue_)

void ValueMission::Count(const CurrencyValue& value) {
  // Other currencies and amounts of zero or less are dropped, so the sum never falls and callers
  // need not check first.
  if (value.Identifier() != Currency() || value.Amount() <= 0) return;
  // With 90 of 100 counted, another 25 makes 100. Naming the currency anew also gives one to a sum
  // that had none yet.
  currentValue_ = {Currency(), std::min(CurrentValue() + value.Amount(), GoalValue())};
  Report();
}

static VipPrice PriceFor(CustomerType guest) {
  return guest == CustomerType::VIP ? VipPrice::Yes : VipPrice::No;
}

class CookRecipeValueMission final : public AboutRecipe<ValueMission> {
  std::string RecipeIdentifier() const override { return recipeIdentifier_; }
  void QuorBeginTracking() override {
    // Makes a mission about an unknown recipe throw when tracking begins, not when some guest is
    // first served.
    RequireSubject();
    whileTracking_ += Signals().on<CustomerServedEvent>([this](const CustomerServedEvent& served) {
      // The price is asked for at the moment of serving, so a later change of price touches only
      // the guests that follow.
      if (served.servedRecipeIdentifier == recipeIdentifier_)
        Count(Subject().GetFinalOrderPriceWithBoosts(PriceFor(served.type)));
    });
  }
  void UpdateGoalOfflineMission() override {
    // The accessor already gives the dishes of the whole absence, all priced as for ordinary
    // guests: 300 dishes at 20 add 6000, up to the goal. A recipe that is off the menu gives 0,
    // which Count drops.
    Count(Subject().GetFinalOrderPriceWithBoosts(VipPrice::No) * float(Offline().GetCookPerMinute(recipeIdentifier_)));
  }

  std::string recipeIdentifier_;
  DESCRIBED(CookRecipeValueMission);
};
FIELDS_OF(CookRecipeValueMission, ValueMission, recipeIdentifier_)

class CookCategoryValueMission final : public AboutCategory<ValueMission> {
  void QuorBeginTracking() override {
    // Counts when a dish is cooked, not when a guest is served, and looks up the recipe named by
    // the event, since a category has no single subject.
    whileTracking_ += Signals().on<RecipeCookedEvent>([this](const RecipeCookedEvent& cooked) {
      if (IsInCategory(cooked.Identifier))
        Count(Recipe(cooked.Identifier).GetFinalOrderPriceWithBoosts(cooked.VipCook ? VipPrice::Yes : VipPrice::No));
    });
  }

  DESCRIBED(CookCategoryValueMission);
};
FIELDS_OF(CookCategoryValueMission, ValueMission, targetCategory_)

class ServeFoodValueMission final : public AboutGuests<ValueMission> {
  void QuorBeginTracking() override {
    whileTracking_ += Signals().on<CustomerServedEvent>([this](const CustomerServedEvent& served) {
      // Any dish will do here; Count sorts out prices in another currency.
      Count(Recipe(served.servedRecipeIdentifier).GetFinalOrderPriceWithBoosts(PriceFor(served.type)));
    });
  }
  void UpdateGoalOfflineMission() override {
    if (Offline().GetOfflineMinutes() > 0) Count({Currency(), Offline().GetServeValuePerMin()});
  }

  DESCRIBED(ServeFoodValueMission);
};
FIELDS_OF(ServeFoodValueMission, ValueMission)

class CurrencyUsageMission final : public AboutSpending<ValueMission> {
  std::string CurrencyIdentifier() const override { return Currency(); }
  // The amount is the drop in the balance, already positive and in the currency of the goal.
  void Spent(zeph::BigNum amount) override { Count({Currency(), amount}); }
  DESCRIBED(CurrencyUsageMission);
};
FIELDS_OF(CurrencyUsageMission, ValueMission)

}  // namespace ladle::world::inline missions
