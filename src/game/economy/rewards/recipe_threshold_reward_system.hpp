#pragma once
#include <map>
#include <string>

#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class Clock;
class SignalBus;
}  // namespace ladle

namespace ladle::world {

inline namespace accessors {
class RecipeAccessor;
class RecipeContextAccessor;
}  // namespace accessors

inline namespace systems {

class IRewardSystem;

/// Rewards the player when a recipe reaches a threshold. Of several that it reaches at once, the last one counts.
class RecipeThresholdRewardSystem final : public IInitializable {
 public:
  INJECTED(RecipeThresholdRewardSystem,
           (RecipeContextAccessor & recipes, IRewardSystem& rewards, const Clock& clock, SignalBus& signals));
  void Initialize() override;

 private:
  void Check(const RecipeAccessor& recipe);

  RecipeContextAccessor& recipes_;
  IRewardSystem& rewards_;
  const Clock& clock_;
  SignalBus& signals_;
  std::map<std::string, int> activeThresholdStates_;  // by recipe
  Subscriptions listening_;
};

}  // namespace systems

}  // namespace ladle::world
