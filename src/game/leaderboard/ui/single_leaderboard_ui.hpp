#pragma once
#include <functional>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class ChefPortrait;
class LeaderboardPictures;
struct LeaderboardUIData;
class WorldPostcard;

/// Draws a row of the leaderboard, in the list or pinned below it.
class SingleLeaderboardUI final : public Component {
 public:
  void SetUp(const LeaderboardUIData& data, const LeaderboardPictures& pictures);

  /// `playerClicked` hears when it opens its visit button.
  void Initialize(std::function<void(SingleLeaderboardUI*)> playerClicked) {
    playerClicked_ = std::move(playerClicked);
  }
  /// For a prefab whose rows lead to other restaurants. Ours have nowhere to lead, and keep it hidden.
  void OpenVisitButton();
  void CloseVisitButton();

 private:
  DESCRIBED(SingleLeaderboardUI);
  void ShowBadges(const LeaderboardUIData& data);

  Ref<Label> userIdText_, scoreText_, rankText_;
  Ref<Object> ownGround_;  // lies over the plain one in the player's row
  Ref<ChefPortrait> portrait_;
  Ref<WorldPostcard> chosenWorldImage_;
  Ref<Object> badges_;  // has a disc for each, and that the image
  std::vector<Ref<ImageView>> badgesImages_;
  std::vector<Ref<Object>> rankMedals_;
  Ref<Object> visitButton_;
  std::function<void(SingleLeaderboardUI*)> playerClicked_;
};

}  // namespace ladle::world::inline ui
