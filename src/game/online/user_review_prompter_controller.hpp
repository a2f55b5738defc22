#pragma once

#include "game/data/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Asks for a review now and then, but not too often.
class UserReviewPrompterController final {
 public:
  INJECTED(UserReviewPrompterController, (PersistentUniverseStateData & universeState));
  void IncreaseUserReviewPromptedCount();
  int GetUserReviewPromptedCount() const;
  void SetLastPromptedTime(Utc time);
  Utc GetLastPromptedTime() const;

 private:
  PersistentUniverseStateData& state_;
};

}  // namespace ladle::world::inline controllers
