/*
 * Fills one row of the leaderboard from its data. SetUp switches the medals, the badges and the
 * ground of the player's own row either on or off, so a row can be filled again without leftovers.
 * The visit button stands apart and changes only through its own two methods.
 */
#include "game/leaderboard/ui/single_leaderboard_ui.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/leaderboard/ui/chef_views.hpp"
#include "game/leaderboard/ui/leaderboard_pictures.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleLeaderboardUI, userIdText_, scoreText_, rankText_, ownGround_, portrait_, chosenWorldImage_, badges_,
       badgesImages_, rankMedals_, visitButton_)
METHODS(SingleLeaderboardUI, OpenVisitButton)

void SingleLeaderboardUI::SetUp(const LeaderboardUIData& data, const LeaderboardPictures& pictures) {
  ownGround_->setActive(data.IsCurrentUser);
  userIdText_->setText(data.UserName);
  scoreText_->setText(toText(data.Score));
  portrait_->Show(data.ProfilePicture, pictures.GetFlagPicture(data.Flag));
  chosenWorldImage_->Show(data.WorldSprite);
  ShowBadges(data);

  rankText_->setText(data.Rank < 1 ? "–" : toText(data.Rank));
  // Ranks count from 1. With three medals, rank 2 shows the second medal and no text, rank 4 its
  // number, and rank 0 the dash.
  rankText_->object().setActive(data.Rank < 1 || data.Rank > int(rankMedals_.size()));
  for (int place = 1; Ref<Object> & medal : rankMedals_) medal->setActive(data.Rank == place++);
}

void SingleLeaderboardUI::OpenVisitButton() {
  visitButton_->setActive(true);
  if (playerClicked_) playerClicked_(this);
}
void SingleLeaderboardUI::CloseVisitButton() {
  visitButton_->setActive(false);
}

void SingleLeaderboardUI::ShowBadges(const LeaderboardUIData& data) {
  badges_->setActive(!data.Badges.empty());
  // Goes by the slots, not the badges: badges beyond the last slot are not drawn, and a slot
  // without a badge hides its whole disc, the image's parent.
  for (std::size_t slot = 0; slot < badgesImages_.size(); ++slot) {
    const bool isTaken = slot < data.Badges.size();
    badgesImages_[slot]->object().parent()->setActive(isTaken);
    if (isTaken) badgesImages_[slot]->setIcon(data.Badges[slot]);
  }
}

}  // namespace ladle::world::inline ui
