/*
 * Decides when to ask the player for a review and brings up the popup. Each completed mission is
 * checked against the limits; if a prompt is due, it waits for a moment when the player is free,
 * records the prompt, requests the store's review data and then opens the popup. The limits come
 * from the universe data, the number and time of past prompts from the controller, and the mark
 * that a review was opened from the preferences. Dispose cancels whatever is still waiting.
 */
#include "game/online/review/user_review_prompter_system.hpp"

#include "engine/device/preferences.hpp"
#include "engine/scene/scene_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/online/review/user_review_manager.hpp"
#include "game/online/user_review_prompter_controller.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::world {

int UserReviewAccessor::UserReviewPromptCount() const {
  return universe_.userReviewPromptData.userReviewPromptCount;
}

int UserReviewAccessor::UserReviewPromptPeriod() const {
  return universe_.userReviewPromptData.userReviewPromptPeriod;
}

UserReviewPrompterSystem::UserReviewPrompterSystem(
    zeph::IZephLogger& logger, SignalBus& signals, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
    const ITutorialManager* tutorials, Invitations& invitations, const MissionSystemAccessor& missions,
    const UserReviewAccessor& review, UserReviewPrompterController& controller,
    zeph::IZephUserReviewManager& reviewManager, const IRemoteConfig& remoteConfig, const SessionInfo& session,
    Preferences& preferences, const Clock& clock)
    : logger_(logger),
      signals_(signals),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      invitations_(invitations),
      missions_(missions),
      review_(review),
      controller_(controller),
      reviewManager_(reviewManager),
      remoteConfig_(remoteConfig),
      session_(session),
      preferences_(preferences),
      clock_(clock) {}

void UserReviewPrompterSystem::Initialize() {
  const ConfigValue isWanted = remoteConfig_.value(EnabledKey);
  // A remote value wins either way; without one, only customer releases ask.
  prompterEnabled_ = isWanted.exists() ? isWanted.truth() : session_.IsCustomerRelease();
  listening_ += signals_.on<MissionSkeletonCompleted>([this] { OnMissionCompleted(); });  // of whichever group
  // The popup fires this once the store's dialog was launched, and IsDue refuses from then on.
  listening_ += signals_.on<universe::NativeUserReviewOpenedSuccessfully>([this] { preferences_.set(ReviewedKey, 1); });
}

void UserReviewPrompterSystem::Dispose() {
  listening_.clear();
  cts_.cancel();
}

void UserReviewPrompterSystem::EnableReviewPrompter(bool isEnabled) {
  prompterEnabled_ = isEnabled;
}

/// The save keeps it as the player's own clock shows it.
Utc UserReviewPrompterSystem::LocalTime() const {
  // Local time is stored in a Utc: 14:00 UTC in a zone of +2 hours becomes 16:00. It may be
  // compared only with values made the same way, such as the last prompted time.
  return Utc(clock_.local().time_since_epoch());
}

bool UserReviewPrompterSystem::IsDue(int completedMissionCount) const {
  // With a period of 5, the 5th and 10th mission are due and the 7th is not. A period of 0 turns
  // prompting off, and it must be tested before the remainder, which would divide by zero. The
  // other conditions demand 24 hours since the last prompt and room in both the total and the
  // session limit.
  const long period = review_.UserReviewPromptPeriod();
  return prompterEnabled_ && preferences_.integer(ReviewedKey) != 1 &&
         controller_.GetUserReviewPromptedCount() < review_.UserReviewPromptCount() &&
         controller_.GetLastPromptedTime() <= LocalTime() - std::chrono::hours(24) && period != 0 &&
         completedMissionCount % period == 0 && userReviewPromptedCount_ < MAX_USER_REVIEW_PROMPT_PER_SESSION;
}

void UserReviewPrompterSystem::OnMissionCompleted() {
  if (!IsDue(missions_.CompletedMissionCount())) return;
  // Raised before the wait, so that a mission completed meanwhile is checked against a session
  // count that includes this prompt.
  ++userReviewPromptedCount_;
  PromptInTime().forget();
}

/// Who leaves before it is time has not been asked.
Task<> UserReviewPrompterSystem::PromptInTime() {
  auto isTime = [this] { return invitations_.IsTime() && IsPlayerFree(canvases_, tutorials_); };
  co_await WaitForFreeMoment(*this, isTime, 1.5, cts_.token());
  invitations_.NotePopup();  // an offer that has waited for the same moment lets it go first
  // Count and time are written only after the wait and before the store is asked, so they stand
  // whatever it answers.
  controller_.IncreaseUserReviewPromptedCount();
  controller_.SetLastPromptedTime(LocalTime());
  co_await OpenUserReviewUI();
}

Task<> UserReviewPrompterSystem::OpenUserReviewUI() {
  try {
    logger_.I("UserReviewUI: Requesting user review native dialogue");
    // Comes before the popup, because the launch at its end needs what this brings. If the store
    // refuses, no popup is shown.
    if (!co_await reviewManager_.RequestReviewFlow().endedBy(cts_.token()))
      co_return logger_.I("UserReviewUI: Request user review failed.");
    // The request takes time and the player may have become busy, so his freedom is checked again,
    // also after the wait in PromptInTime.
    co_await WaitForFreeMoment(*this, [this] { return IsPlayerFree(canvases_, tutorials_); }, 1.5, cts_.token());
    canvases_.RequestCanvas(screens_.UserReviewUIIdentifier(), UserReviewCanvasData{});
    invitations_.NotePopup();
  } catch (const std::exception&) {
    zeph::LogReviewFailure(logger_, "UserReviewPrompterSystem.OpenUserReviewUI", "RequestingNativeDialogue");
  }
}

inline namespace installers {

class UserReviewInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    // Bound here because the prompter takes this accessor in its constructor.
    BindAccessor<UserReviewAccessor>(container);
    container.bind<UserReviewPrompterSystem>().andInterfaces().atStart();
  }

 private:
  DESCRIBED(UserReviewInstaller);
};

FIELDS(UserReviewInstaller)

}  // namespace installers
}  // namespace ladle::world
