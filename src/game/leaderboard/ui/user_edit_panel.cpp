/*
 * Runs the popup in which the player edits his profile. A tap in one of the three grids goes
 * straight to the save callback, and the marks move only when ShowChoices is given the profile.
 * Initialize must run once before that, because it fills the grids and the list of worlds that
 * ShowChoices walks through. The popup and the choice of pictures take turns on the screen, and
 * signing in or out ends in ShowAccount.
 */
#include "game/leaderboard/ui/user_edit_panel.hpp"

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/leaderboard/ui/chef_views.hpp"
#include "game/leaderboard/ui/leaderboard_pictures.hpp"
#include "game/leaderboard/ui/picture_choice.hpp"
#include "game/online/social/account_linking.hpp"
#include "game/online/social/ui/sign_in_feedback.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(UserEditPanel, panel_, feedback_, portrait_, userDisplayName_, applePart_, appleButton_, appleSignedInText_,
       facebookButton_, facebookSignedInText_, pictureFlagPanel_, selectPicturePanelUI_, selectFlagPanelUI_,
       selectWorldPanelUI_)
METHODS(UserEditPanel, OpenPictureFlagPanel, Login, UnlinkFromFacebook, SignInWithApple)

void UserEditPanel::Initialize(Save save) {
  save_ = std::move(save);
  if (!account_->OffersApple()) {
    applePart_->setActive(false);
    // Takes off the height of the hidden part, so that no gap remains. A second call would shrink
    // the panel again, and add every picture twice.
    panel_->setSize(panel_->size() - glm::vec2(0, need<Rectangle>(*applePart_).size().y));
  }
  selectPicturePanelUI_->AddOwnPictures();
  selectFlagPanelUI_->AddOwnPictures();
  for (const WorldInfo& world : worlds_->GetAllWorlds()) {
    if (worlds_->IsEventWorld(world.identifier)) continue;  // its lock would never open
    // Grows in step with the grid, so one index serves both. A world that is skipped must be
    // missing from both.
    offeredWorlds_.push_back(world.identifier);
    selectWorldPanelUI_->Add(world.identifier).Show(WorldPicture{world.introImageAddress, world.iconAddress});
  }

  Frame& choice = need<Frame>(pictureFlagPanel_->object());
  // Dismissing the choice leads back to the popup that it replaced.
  listening_ += choice.dismissed().add([this, &choice] {
    choice.close(Frame::Sound::Mute).forget();
    OpenEditPanel();
  });
  // Texts can be left empty to stay as they are, but the flag is a number without such a value.
  // The present one therefore goes along with a new picture or world.
  listening_ += selectPicturePanelUI_->Tapped().add([this](int index) { save_(toText(index), selectedFlag_, {}); });
  listening_ += selectFlagPanelUI_->Tapped().add([this](int index) { save_({}, index, {}); });
  listening_ += selectWorldPanelUI_->Tapped().add(
      [this](int index) { save_({}, selectedFlag_, offeredWorlds_[std::size_t(index)]); });
}

std::vector<ChefPicture> UserEditPanel::GetProfilePictures() const {
  return selectPicturePanelUI_->GetPictures();
}
std::vector<ChefPicture> UserEditPanel::GetFlagPictures() const {
  return selectFlagPanelUI_->GetPictures();
}

// What it shows

void UserEditPanel::ShowPlayer(const LeaderboardUIData& row, const std::string& flagIcon) {
  portrait_->Show(row.ProfilePicture, flagIcon);
  userDisplayName_->setText(row.UserName);
}

void UserEditPanel::ShowChoices(const PersistentLeaderboardData& profile) {
  // Kept for the next save: a stale number here would put back an older flag when only the picture
  // changes.
  selectedFlag_ = profile.flag;
  selectPicturePanelUI_->SelectPicture(PictureNumber(profile.picture));
  selectFlagPanelUI_->SelectPicture(profile.flag);
  for (int index = 0; const std::string& world : offeredWorlds_) {
    LeaderBoardEditPanelPicture& picture = selectWorldPanelUI_->At(index++);
    // Both states are set anew each time, so a world that was unlocked since the last call loses
    // its lock.
    picture.SetSelected(world == ShownWorld(*worlds_, profile.worldId));
    picture.SetSelectableWorldImage(worlds_->IsWorldUnlocked(world));
  }
}

void UserEditPanel::OpenEditPanel() {
  // Read afresh before the frame opens, as the account may have changed since it was last shown.
  ShowAccount();
  need<Frame>(object()).open().forget();
}

void UserEditPanel::CloseEditPanel() {
  // Either of the two may be showing, so both are put away.
  pictureFlagPanel_->CloseUI();
  object().setActive(false);
}

void UserEditPanel::OpenPictureFlagPanel() {
  need<Frame>(object()).close(Frame::Sound::Mute).forget();
  pictureFlagPanel_->Open();
}

// The account

void UserEditPanel::Login() {
  if (feedback_->HasInternet()) ShowAccountAfter(account_->ConnectFacebook()).forget();
}
void UserEditPanel::SignInWithApple() {
  if (feedback_->HasInternet()) ShowAccountAfter(account_->ConnectApple()).forget();
}
void UserEditPanel::UnlinkFromFacebook() {
  account_->UnlinkFacebook();
  ShowAccount();
}

// The coroutine owns the attempt, for the buttons' methods forget the task and return while it
// still waits. After any outcome but Linked the buttons stay as they are.
Task<> UserEditPanel::ShowAccountAfter(Task<LinkOutcome> attempt) {
  if (co_await feedback_->Accompany(std::move(attempt)) == LinkOutcome::Linked) ShowAccount();
}

void UserEditPanel::ShowAccount() {
  facebookButton_->setActive(!account_->IsFacebookConnected());
  facebookSignedInText_->setActive(account_->IsFacebookConnected());
  appleButton_->setActive(!account_->IsAppleConnected());
  appleSignedInText_->setActive(account_->IsAppleConnected());
  // Raised last, so that listeners find the buttons already up to date.
  accountShown_();
}

}  // namespace ladle::world::inline ui
