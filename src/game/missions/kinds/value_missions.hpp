#pragma once
#include "game/data/values/currency_value.hpp"
#include "game/missions/kinds/quor_mission.hpp"

namespace ladle::world::inline missions {

/// A mission that adds up amounts in the currency of its goal.
class ValueMission : public QuorMission<zeph::BigNum> {
 public:
  zeph::BigNum CurrentValue() const final { return currentValue_.Amount(); }
  zeph::BigNum GoalValue() const final { return goalValue_.Amount(); }
  const std::string& Currency() const { return goalValue_.Identifier(); }

 protected:
  /// Never beyond the goal.
  void Count(const CurrencyValue& value);

 private:
  void SetupMission() final { SetGoal(GoalValue()); }

  CurrencyValue goalValue_, currentValue_;
  DESCRIBED(ValueMission);
};

}  // namespace ladle::world::inline missions
