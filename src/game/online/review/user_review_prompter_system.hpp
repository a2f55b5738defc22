#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline user_review {
class IZephUserReviewManager;
}

namespace ladle::world {

inline namespace controllers {
class UserReviewPrompterController;
}

inline namespace ui {
struct UserReviewCanvasData {
  std::string OpenType = "Popup";
};
}  // namespace ui

inline namespace accessors {
class UserReviewAccessor final {
 public:
  INJECTED(UserReviewAccessor, (const UniverseData& universe)) : universe_(universe) {}
  /// The most prompts that a player ever gets.
  int UserReviewPromptCount() const;
  /// One is due after every so many missions.
  int UserReviewPromptPeriod() const;

 private:
  const UniverseData& universe_;
};
}  // namespace accessors

inline namespace systems {

/// Asks for a rating when the player has completed some missions: once in a day and in a visit to a world, a few times
/// in all, and never again once he has been to the store's dialog. The remote configuration can switch it on and off;
/// where that says nothing, only a customer's build asks.
class UserReviewPrompterSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  static constexpr const char *EnabledKey = "enable_review_popup", *ReviewedKey = "ReviewedByUser";
  static constexpr int MAX_USER_REVIEW_PROMPT_PER_SESSION = 1;

  INJECTED(UserReviewPrompterSystem, (zeph::IZephLogger & logger, SignalBus& signals, IUICanvasManager& canvases,
                                      const CanvasUIsAccessor& screens, const ITutorialManager* tutorials,
                                      Invitations& invitations, const MissionSystemAccessor& missions,
                                      const UserReviewAccessor& review, UserReviewPrompterController& controller,
                                      zeph::IZephUserReviewManager& reviewManager, const IRemoteConfig& remoteConfig,
                                      const SessionInfo& session, Preferences& preferences, const Clock& clock));

  void Initialize() override;
  void Dispose() override;

  void EnableReviewPrompter(bool isEnabled);
  bool IsPrompterEnabled() const { return prompterEnabled_; }
  /// Without asking whether it is due. It waits until the store is ready and the player is free.
  Task<> OpenUserReviewUI();

 private:
  void OnMissionCompleted();
  Task<> PromptInTime();
  bool IsDue(int completedMissionCount) const;
  Utc LocalTime() const;

  zeph::IZephLogger& logger_;
  SignalBus& signals_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  Invitations& invitations_;
  const MissionSystemAccessor& missions_;
  const UserReviewAccessor& review_;
  UserReviewPrompterController& controller_;
  zeph::IZephUserReviewManager& reviewManager_;
  const IRemoteConfig& remoteConfig_;
  const SessionInfo& session_;
  Preferences& preferences_;
  const Clock& clock_;

  bool prompterEnabled_ = true;
  int userReviewPromptedCount_ = 0;
  Subscriptions listening_;
  CancelSource cts_;
};

}  // namespace systems
}  // namespace ladle::world
