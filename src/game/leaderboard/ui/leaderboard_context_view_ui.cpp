/*
 * Joins the downloaded list with the player's own row and shows both, with the editor beside them.
 * Other chefs' rows are rebuilt when a new list has come, while the player's row lives on and
 * follows his profile. OrderGlobalList merges the two by the manager's rank and gives the adapter
 * a copy of the data. Later changes reach the adapter row by row through LeaderboardDataChanged,
 * which is silent while isOpen_ is false. Work that waits for the network runs under the token of
 * the opened screen and checks it before it touches the view again.
 */
#include "game/leaderboard/ui/leaderboard_context_view_ui.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/leaderboard/quor_leaderboard_manager.hpp"
#include "game/leaderboard/ui/leaderboard_list_adapter.hpp"
#include "game/leaderboard/ui/single_leaderboard_ui.hpp"
#include "game/leaderboard/ui/user_edit_panel.hpp"
#include "game/online/social/account_linking.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/class.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/authentication.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(LeaderboardContextViewUI, CanvasUI, globalLeaderboardListAdapter_, globalUserUI_, userEditPanel_,
          noInternetText_, loadingUI_, initialBlocker_, retrySeconds_)
METHODS(LeaderboardContextViewUI, OpenEditPanel)

void LeaderboardContextViewUI::Inject(zeph::QuorLeaderboardManager& manager, LeaderboardAccessor& accessor,
                                      Container& container, zeph::IAuthenticationManager& authentication,
                                      const AccountLinking& account, const Device& device,
                                      universe::InitialLoaderRegistry& loaders) {
  manager_ = &manager;
  accessor_ = &accessor;
  container_ = &container;
  authentication_ = &authentication;
  account_ = &account;
  device_ = &device;
  loaders.Add(*this);
}

void LeaderboardContextViewUI::OnAwake() {
  userEditPanel_->Initialize([this](const std::string& picture, int flag, const std::string& worldId) {
    UserInformationChanged(picture, flag, worldId);
  });
  listening_ += userEditPanel_->AccountShown().add([this] { FollowTheProfile(); });
  // The pictures come before the adapter's setup and the player's row, since both are given a
  // reference to them.
  pictures_ =
      container_->make<LeaderboardPictures>(userEditPanel_->GetProfilePictures(), userEditPanel_->GetFlagPictures());
  globalLeaderboardListAdapter_->Setup(*pictures_, [this](SingleLeaderboardUI* row) { PlayerClicked(row); });
  MakePlayersRow();
  // Just a mark: the rows are rebuilt by the next OrderGlobalList, so a list that arrives while
  // the screen is closed costs nothing yet.
  listening_ += manager_->ListLoaded().add([this] { isListNew_ = true; });
  listening_ += accessor_->RegisterToFacebookPicture([this](const std::string& url) { SetFacebookPicture(url); });
}

// Called by the world's loader, on opening and after each retry. It does nothing until the manager
// has its data, and nothing again once it has succeeded, so callers look at initialized_ to learn
// the outcome.
void LeaderboardContextViewUI::Load() {
  if (initialized_ || !manager_->IsInitialized()) return;
  // The list can improve a known rank but not worsen it: with rank 40 known, place 55 is ignored
  // and place 30 is taken. A rank of 0 means none is known, so the place found is taken as it is.
  for (int rank = 1; const zeph::PlayerScoreInformation& entry : manager_->GlobalList()) {
    // He may have climbed since the list was made.
    if (IsPlayer(entry) && (manager_->Rank() == 0 || rank < manager_->Rank())) manager_->SetRank(rank);
    ++rank;
  }
  initialized_ = true;
  accessor_->UIInitialized();
}

// Opening and closing

void LeaderboardContextViewUI::OnUIOpened() {
  isOpen_ = true;
  // Heard while the screen is open. Changes missed before are made good by ShowList, which reads
  // the current rank. Before the first list there is no order to mend.
  whileOpen_ += Signals().on<universe::RankChangedEvent>([this](const universe::RankChangedEvent& event) {
    if (event.globalRank && initialized_) OrderGlobalList();
  });
  whileOpen_ += accessor_->RegisterToProfileChange([this] { FollowTheProfile(); });
  // Profile changes are followed just while the screen is open, so the row catches up here before
  // it is shown.
  FollowTheProfile();
  ShowPlayer();
  Load();
  initialBlocker_->setActive(!initialized_);
  // The rest of the opening is left to the retry loop, which lifts the blocker and shows the list
  // itself. Closing the screen cancels its token and so ends the loop.
  if (!initialized_) return TryInitializeAgain(CloseCancellationToken()).forget();
  ShowList();
  if (manager_->AreListsOutdated()) Refresh(CloseCancellationToken()).forget();
}

void LeaderboardContextViewUI::OnUIClosed(bool) {
  isOpen_ = false;
  userEditPanel_->CloseEditPanel();
  PlayerClicked(nullptr);
}

Task<> LeaderboardContextViewUI::TryInitializeAgain(CancelToken token) {
  for (;;) {
    const bool isOnline = device_->isOnline();
    loadingUI_->setActive(isOnline);
    noInternetText_->setActive(!isOnline);
    if (!isOnline) {
      // Without a connection there is no attempt and no pause; the loop wakes on the frame in
      // which the device is online, and then begins again to switch the two notices.
      co_await nextFrameWhen([this] { return device_->isOnline(); }, token);
      continue;
    }
    co_await manager_->Initialize_Async();
    // The screen may have been closed during the load, which does not take the token itself.
    token.throwIfCancelled();
    Load();
    if (initialized_) break;
    co_await seconds(retrySeconds_, TimeKind::Real, token);
  }
  initialBlocker_->setActive(false);
  ShowList();
}

Task<> LeaderboardContextViewUI::Refresh(CancelToken token) {
  co_await manager_->Initialize_Async();
  token.throwIfCancelled();
  // ListLoaded sets the mark during the wait. If no list could be had, the old one stays, and the
  // player is not pulled away from where he has scrolled.
  if (isListNew_) ShowList();
}

void LeaderboardContextViewUI::ShowList() {
  OrderGlobalList();
  // Read from the row after the ordering, not from the manager: with rank 80 but 50 other rows he
  // stands at place 51, and the list glides to index 50.
  const int rank = player_->Data().Rank;
  if (rank >= 1 && rank <= zeph::PlayersList::Full) globalLeaderboardListAdapter_->GlideTo(rank - 1);
}

// The rows

LeaderboardContextViewUI::Row LeaderboardContextViewUI::MakeRow(int rank, const zeph::PlayerScoreInformation& entry,
                                                                LeaderboardAccessor* player) {
  auto changed = [this](const LeaderboardUIData& data) { LeaderboardDataChanged(data); };
  return makeOwned<LeaderboardUIDataConstructor>(rank, entry, *pictures_, changed, player);
}

bool LeaderboardContextViewUI::IsPlayer(const zeph::PlayerScoreInformation& entry) const {
  const zeph::AuthUserInfo* user = authentication_->GetActiveUser();
  // With nobody signed in, no entry counts as the player's.
  return user && entry.cloudId == user->userId;
}

void LeaderboardContextViewUI::MakeOthersRows() {
  others_.clear();
  for (int rank = 1; const zeph::PlayerScoreInformation& entry : manager_->GlobalList()) {
    // The player's entry is left out, as his own row takes its place, but it still counts for the
    // rank. The numbers are provisional until OrderGlobalList gives each row its place.
    if (!IsPlayer(entry)) others_.push_back(MakeRow(rank, entry, nullptr));
    ++rank;
  }
}

void LeaderboardContextViewUI::MakePlayersRow() {
  const PersistentLeaderboardData own = ShownProfile();
  const zeph::AuthUserInfo* user = authentication_->GetActiveUser();
  // The accessor makes this the player's row, which follows his score and world by itself. It is
  // made before any list is there, hence unranked.
  player_ = MakeRow(LeaderboardUIData::Unranked,
                    {own.score, own.name, own.badges, own.worldId, own.picture, own.flag, user ? user->userId : ""},
                    accessor_);
}

/// Who has unlinked his social account still has it, with his name and photo, but wants neither on this device.
PersistentLeaderboardData LeaderboardContextViewUI::ShownProfile() const {
  PersistentLeaderboardData own = accessor_->LeaderboardData();
  if (!authentication_->IsLinkedToFacebook() || account_->IsFacebookConnected()) return own;
  own.name = LeaderboardAccessor::NameAfter(authentication_->GetActiveUser()->userId);
  // An address is dropped because it leads to a photo, while the number of one of our icons stays.
  if (zeph::IsPictureAddress(own.picture)) own.picture.clear();
  return own;
}

void LeaderboardContextViewUI::FollowTheProfile() {
  // Each setter compares before it tells anyone, so a call without real changes redraws no row.
  const PersistentLeaderboardData own = ShownProfile();
  player_->OnUserInformationChanged(own.name, own.picture);
  player_->OnScoreChanged(own.score);
  player_->OnFlagChanged(own.flag);
  player_->OnChosenWorldChanged(own.worldId);
  userEditPanel_->ShowChoices(own);
}

/// Also while the screen is closed, so that the photo is there when it opens.
void LeaderboardContextViewUI::SetFacebookPicture(const std::string& url) {
  player_->OnPictureChanged(url);
}

void LeaderboardContextViewUI::PlayerClicked(SingleLeaderboardUI* row) {
  // A second click on the same row leaves its button alone. Null, from a drag or from closing the
  // screen, closes whichever is open.
  if (clickedPlayer_ && clickedPlayer_.get() != row) clickedPlayer_->CloseVisitButton();
  clickedPlayer_ = row;
}

/// Takes the player's place from his rank each time, so it makes no difference which changes the screen has missed.
void LeaderboardContextViewUI::OrderGlobalList() {
  if (std::exchange(isListNew_, false)) MakeOthersRows();
  const bool wasOpen = std::exchange(isOpen_, false);  // the rows are shown once, when all have their ranks
  std::vector<LeaderboardUIDataConstructor*> order;
  for (Row& row : others_) order.push_back(row.get());
  const int rank = manager_->Rank();
  // Set even when he is outside the best, since the pinned row shows his rank as well. Inside, the
  // loop below replaces it with his actual place.
  player_->OnRankChanged(rank);
  if (rank >= 1 && rank <= zeph::PlayersList::Full)
    order.insert(order.begin() + std::min(rank - 1, int(order.size())), player_.get());

  std::vector<LeaderboardUIData> items;
  for (int place = 1; LeaderboardUIDataConstructor * row : order) {
    row->OnRankChanged(place);
    // With Full other rows and the player among them there is one too many. The last still gets
    // its rank, one past Full, but is not shown.
    if (place++ <= zeph::PlayersList::Full) items.push_back(row->Data());
  }
  isOpen_ = wasOpen;
  globalLeaderboardListAdapter_->SetItems(std::move(items));
  ShowPlayer();
}

void LeaderboardContextViewUI::LeaderboardDataChanged(const LeaderboardUIData& data) {
  // The row has already kept the change in its own data, so the next ordering brings it to the
  // screen.
  if (!isOpen_) return;
  // A player outside the list has no item: unranked gives index -2 and rank 0 gives -1, both of
  // which the adapter ignores. He is still redrawn in the pinned row below.
  globalLeaderboardListAdapter_->SetItem(data.Rank - 1, data);
  if (data.IsCurrentUser) ShowPlayer();
}

void LeaderboardContextViewUI::ShowPlayer() {
  const LeaderboardUIData& own = player_->Data();
  globalUserUI_->SetUp(own, *pictures_);
  userEditPanel_->ShowPlayer(own, pictures_->GetFlagPicture(own.Flag));
}

// The editor

void LeaderboardContextViewUI::OpenEditPanel() {
  userEditPanel_->OpenEditPanel();
}

void LeaderboardContextViewUI::UserInformationChanged(const std::string& picture, int flag,
                                                      const std::string& worldId) {
  // An empty picture or world means that it was not changed, and must not overwrite the saved one.
  // The flag is a plain number without such a mark, so it is written each time.
  if (!picture.empty()) accessor_->ChangeLeaderboardPhotoURL(picture);
  if (!worldId.empty()) accessor_->ChangeWorldId(worldId);
  accessor_->ChangeFlag(flag);
}

}  // namespace ladle::world::inline ui
