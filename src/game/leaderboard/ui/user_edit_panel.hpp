#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/forward.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injectable.hpp"
#include "kernel/task.hpp"

namespace ladle::world {
class AccountLinking;
enum class LinkOutcome;
}  // namespace ladle::world

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

class ChefPortrait;
class LeaderBoardPictureFlagEditPanel;
class LeaderBoardSelectPicturePanelUI;
class SignInFeedback;

/// The popup over the leaderboard in which the player chooses his picture, his flag and the world that he shows, and
/// can sign in. Each choice counts at once.
class UserEditPanel final : public Component {
 public:
  /// An empty text is one that stays as it is.
  using Save = std::function<void(const std::string& picture, int flag, const std::string& worldId)>;

  void Initialize(Save save);
  /// Whenever it looks at whose account this is.
  Event<>& AccountShown() { return accountShown_; }
  std::vector<ChefPicture> GetProfilePictures() const;
  std::vector<ChefPicture> GetFlagPictures() const;

  void ShowPlayer(const LeaderboardUIData& row, const std::string& flagIcon);
  void ShowChoices(const PersistentLeaderboardData& profile);
  void OpenEditPanel();
  /// At once, and so the choice of pictures, which takes its place for a while.
  void CloseEditPanel();

  // For its buttons
  void OpenPictureFlagPanel();
  void Login();
  void UnlinkFromFacebook();
  void SignInWithApple();

 private:
  DESCRIBED(UserEditPanel);
  Task<> ShowAccountAfter(Task<LinkOutcome> attempt);
  void ShowAccount();

  Ref<Rectangle> panel_;
  Ref<ChefPortrait> portrait_;
  Ref<Label> userDisplayName_;
  Ref<Object> applePart_, appleButton_, appleSignedInText_, facebookButton_, facebookSignedInText_;
  Ref<SignInFeedback> feedback_;
  Ref<LeaderBoardPictureFlagEditPanel> pictureFlagPanel_;
  Ref<LeaderBoardSelectPicturePanelUI> selectPicturePanelUI_, selectFlagPanelUI_, selectWorldPanelUI_;

  WorldUnlockAccessor* worlds_ = nullptr;
  AccountLinking* account_ = nullptr;
  Save save_;
  Event<> accountShown_;
  std::vector<std::string> offeredWorlds_;
  int selectedFlag_ = 0;
  Subscriptions listening_;
  WANTS(UserEditPanel, worlds_, account_);
};

}  // namespace ladle::world::inline ui
