#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "game/data/forward.hpp"
#include "game/leaderboard/forward.hpp"
#include "game/leaderboard/ui/leaderboard_pictures.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data_constructor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle::world {
class AccountLinking;
}

namespace ladle::world::inline ui {

class LeaderboardListAdapter;
class SingleLeaderboardUI;
class UserEditPanel;

/// The best hundred chefs, with the player among them as soon as he is good enough, and his own row pinned below. He is
/// looked for in the list when the world begins, but the others' rows and photos wait for the first opening. While the
/// lists are missing it shows him alone, and asks for them as long as it is open.
class LeaderboardContextViewUI final : public UICanvasBase<>, public universe::IWorldInitialLoader {
 public:
  INJECT(LeaderboardContextViewUI,
         (zeph::QuorLeaderboardManager & manager, LeaderboardAccessor& accessor, Container& container,
          zeph::IAuthenticationManager& authentication, const AccountLinking& account, const Device& device,
          universe::InitialLoaderRegistry& loaders));

  std::string LoaderName() const override { return "Leaderboard"; }
  void Load() override;

  void OpenEditPanel();

 private:
  using Row = Owned<LeaderboardUIDataConstructor>;
  DESCRIBED(LeaderboardContextViewUI);
  void OnAwake() override;
  void OnUIOpened() override;
  void OnUIClosed(bool closedByFullscreen) override;

  // The rows
  Row MakeRow(int rank, const zeph::PlayerScoreInformation& entry, LeaderboardAccessor* player);
  bool IsPlayer(const zeph::PlayerScoreInformation& entry) const;
  void MakeOthersRows();
  void MakePlayersRow();
  PersistentLeaderboardData ShownProfile() const;
  void FollowTheProfile();
  void SetFacebookPicture(const std::string& url);
  void PlayerClicked(SingleLeaderboardUI* row);
  void LeaderboardDataChanged(const LeaderboardUIData& data);
  void ShowPlayer();
  void OrderGlobalList();
  void ShowList();
  Task<> TryInitializeAgain(CancelToken token);
  Task<> Refresh(CancelToken token);

  // The editor's choices
  void UserInformationChanged(const std::string& picture, int flag, const std::string& worldId);

  Ref<LeaderboardListAdapter> globalLeaderboardListAdapter_;
  Ref<SingleLeaderboardUI> globalUserUI_;
  Ref<UserEditPanel> userEditPanel_;
  Ref<Object> noInternetText_, loadingUI_, initialBlocker_;
  float retrySeconds_ = 3;

  zeph::QuorLeaderboardManager* manager_ = nullptr;
  LeaderboardAccessor* accessor_ = nullptr;
  Container* container_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  const AccountLinking* account_ = nullptr;
  const Device* device_ = nullptr;

  Owned<LeaderboardPictures> pictures_;
  Row player_;
  std::vector<Row> others_;                 // the best first
  bool isListNew_ = true;                   // so the others have no rows yet
  Ref<SingleLeaderboardUI> clickedPlayer_;  // whose visit button is open
  Subscriptions listening_;
  bool initialized_ = false, isOpen_ = false;
};

}  // namespace ladle::world::inline ui
