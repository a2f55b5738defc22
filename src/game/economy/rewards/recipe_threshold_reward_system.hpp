#pragma once
#include <map>
#include <string>

#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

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

}  // namespace ladle::world::inline systems
