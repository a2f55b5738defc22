/*
 * Keeps count and time of the review prompts in the persistent universe state, which it holds by
 * reference and which must therefore outlive it. It decides nothing itself.
 */
#include "game/online/user_review_prompter_controller.hpp"

#include <stdexcept>

#include "game/data/persistent_universe_state_data.hpp"

namespace ladle::world {

UserReviewPrompterController::UserReviewPrompterController(PersistentUniverseStateData& universeState)
    : state_(universeState) {}

void UserReviewPrompterController::IncreaseUserReviewPromptedCount() {
  ++state_.persistentUserReviewData.promptedCount;
}
int UserReviewPrompterController::GetUserReviewPromptedCount() const {
  return state_.persistentUserReviewData.promptedCount;
}
void UserReviewPrompterController::SetLastPromptedTime(Utc time) {
  state_.persistentUserReviewData.lastPromptedTime = time;
}
// Converting the stored stamp may throw; the caller then gets a default time instead of the
// exception.
Utc UserReviewPrompterController::GetLastPromptedTime() const {
  try {
    return state_.persistentUserReviewData.lastPromptedTime.DateTime();
  } catch (const std::invalid_argument&) {  // a stamp that is no date was of long ago
    return {};
  }
}

}  // namespace ladle::world
