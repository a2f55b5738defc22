/*
 * Fills two displays of the world's stars from the star accessor: a bar of points with a mark at
 * each star's threshold, and a row of stars with the picture of the next reward. Both spawn what
 * is lacking on Show and keep it, so a later Show mostly refreshes states. Celebrate compares the
 * count that the last Show stored with the new one to find the stars to animate.
 */
#include "game/missions/ui/star_controls.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(StarThresholdItem, targetTexts_, unearned_, earned_)
FIELDS(StarProgressControl, mark_, starRewardLayout_, fillBar_, prestigePointsText_, prestigeIconImage_)
FIELDS(EarnedStarsControl, starPrefab_, layoutGroup_, starRewardImage_)

static float ShareOf(int points, int maxPrestige) {
  // A maximum of zero or less counts as full, which avoids dividing by zero. With a maximum of
  // 120, 30 points give 0.25 and 150 points stop at 1.
  return maxPrestige > 0 ? std::min(float(points) / float(maxPrestige), 1.f) : 1;
}

// The bar

void StarThresholdItem::SetPrestigePoint(int prestigePoint, int maxPrestige) {
  for (auto& label : targetTexts_) label->setText(toText(prestigePoint));
  // Marks and fill use the same share, so they agree on where a number of points lies.
  need<Rectangle>(object()).setAnchor({ShareOf(prestigePoint, maxPrestige), 0.5f});
}

void StarThresholdItem::SetState(bool isEarned) {
  unearned_->setActive(!isEarned);
  earned_->setActive(isEarned);
}

void StarProgressControl::Show(double seconds) {
  MakeMarks();
  for (int star = 0; auto& mark : marks_) mark->SetState(star++ < stars_->EarnedStarCount());
  fillBar_->glideTo(ShareOf(stars_->TotalPrestigePoints(), stars_->GetMaxPrestigePoints()), seconds);
  prestigePointsText_->setText(toText(stars_->TotalPrestigePoints()));
  prestigeIconImage_->SetIcon(economy_->Get(stars_->PrestigePointsIdentifier()).IconAddress());
}

void StarProgressControl::MakeMarks() {
  // Starts at the count of marks there are, so a second Show adds none twice and marks_[star]
  // stays the mark of that star.
  for (int star = int(marks_.size()); star < stars_->MaxStarCount(); ++star) {
    Object& mark = prefabs_->make(mark_, scene(), starRewardLayout_.get());
    mark.setName(toText(star));
    marks_.push_back(mark.get<StarThresholdItem>());
    marks_.back()->SetPrestigePoint(stars_->GetThresholdOfStar(star), stars_->GetMaxPrestigePoints());
  }
}

// The row

void EarnedStarsControl::Show() {
  while (int(spawnedStars_.size()) < stars_->MaxStarCount())
    spawnedStars_.push_back(prefabs_->make(starPrefab_, scene(), layoutGroup_.get()).get<ImageView>());
  // Capped to the row, since Celebrate uses this count to index spawnedStars_.
  shownAsEarned_ = std::min(stars_->EarnedStarCount(), stars_->MaxStarCount());
  for (int index = 0; auto& star : spawnedStars_) star->setGrey(index++ >= shownAsEarned_);
  const bool isMoreToCome = shownAsEarned_ < stars_->MaxStarCount() || worlds_->NextWorldExists();
  Ref(starRewardImage_->object().parent())->setActive(isMoreToCome);
  if (!isMoreToCome) {  // its place is the stars' too
    auto& row = need<Rectangle>(*layoutGroup_);
    row.setAnchor({0.5f, 1});
    row.setPivot({0.5f, 1});
    row.setAnchoredPosition({0, row.anchoredPosition().y});
  }
  // The count of earned stars is also the index of the next: with 2 of 5 earned, index 2 is the
  // third star.
  starRewardImage_->SetIcon(shownAsEarned_ < stars_->MaxStarCount()
                                ? stars_->GetStarRewardSpriteAddresses(shownAsEarned_)
                                : stars_->GetNextWorldSpriteAddress());
}

void EarnedStarsControl::Celebrate() {
  // Must be read before Show overwrites it. Going from 2 to 4 animates indices 2 and 3; an
  // unchanged or lower count animates none.
  const int before = shownAsEarned_;
  Show();
  for (int index = before; index < shownAsEarned_; ++index) {
    Object& star = spawnedStars_[std::size_t(index)]->object();
    Pulse(star, 1.5f, 0.5);
    if (auto* sparkles = star.getBelow<CanvasParticles>()) sparkles->play();
    Pulse(starRewardImage_->object(), 1.35f, 0.5);
  }
}

}  // namespace ladle::world::inline ui
