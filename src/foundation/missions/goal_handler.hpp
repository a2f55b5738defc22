#pragma once
#include <concepts>

#include "foundation/numbers/big_num.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::zeph::inline mission {

/// What a goal is counted in.
enum class GoalType { Int, BigNum };
ENUM(GoalType, Int, BigNum)

template <class T>
concept GoalValue = std::same_as<T, int> || std::same_as<T, BigNum>;
template <GoalValue T>
constexpr GoalType goalTypeOf = std::same_as<T, int> ? GoalType::Int : GoalType::BigNum;

template <GoalValue T>
struct GoalProgress {
  T prevAchieved, achieved, total;
  float previousProgress, progress;
  bool goalReached;
};

/// A value on its way from a start to a target. It stays between 0 and the target, and only its mission moves it.
template <GoalValue T>
class GoalHandler {
 public:
  void SetMissionParams(T startValue, T endValue) {
    startValue_ = startValue;
    goalTarget_ = endValue;
  }

  T CurrentValue() const { return current_; }
  T TargetValue() const { return goalTarget_; }
  bool IsGoalReached() const { return current_ == goalTarget_; }
  /// 0 at the start and 1 at the target; negative below the start.
  float Progress() const { return ProgressOf(current_); }

  Event<const GoalProgress<T>&> ProgressChangedEvent;

 private:
  friend class MissionBase;

  /// Whether that has changed it.
  bool UpdateGoal(T value) {
    const T old = std::exchange(current_, value < T(0) ? T(0) : value > goalTarget_ ? goalTarget_ : value);
    return current_ != old;
  }
  void TellProgressSince(T old) const {
    ProgressChangedEvent({old, current_, goalTarget_, ProgressOf(old), Progress(), IsGoalReached()});
  }
  float ProgressOf(T value) const {
    if (goalTarget_ == startValue_) return 1;
    if constexpr (std::same_as<T, int>)
      return float((double(value) - startValue_) / (double(goalTarget_) - startValue_));
    else
      return ((value - startValue_) / (goalTarget_ - startValue_)).ToFloat();
  }

  T current_{}, goalTarget_{}, startValue_{};
};

using IntGoalHandler = GoalHandler<int>;
using BigNumGoalHandler = GoalHandler<BigNum>;

}  // namespace ladle::zeph::inline mission
