/*
 * Draws a mission into the parts that the prefab names and redraws them as it changes. Show lets
 * go of the mission before, draws everything without a glide and only then subscribes, with
 * InstantCall::No because the picture is already up to date. Progress moves the bar and its text,
 * the goal also switches the parts, and a new language rewrites the words alone. The drawing
 * methods read mission_ without a check, so they may run only between Show and Release.
 */
#include "game/missions/ui/mission_view.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionView, missionIcons_, missionTexts_, detailedDescription_, progressText_, unlockString_, unitFontSize_,
       fillBar_, rewardVisualiser_, rewardPrefix_, goButton_, beforeGoal_, atGoal_)

static constexpr double glideSeconds = 0.3;

void MissionView::Show(std::shared_ptr<MissionAccessor> mission) {
  Release();
  mission_ = std::move(mission);
  for (auto& icon : missionIcons_) icon->SetIcon(mission_->GetMissionIconAddress());
  const CurrencyValue& reward = mission_->Reward();
  rewardVisualiser_->SetCurrency(reward.Identifier(), rewardPrefix_ + reward.Amount().GetReadableName());
  ShowWords();
  ShowProgress(0);
  ShowGoal();

  following_ += texts_->SubscribeOnLocaleChanged([this](auto&) {
    ShowWords();
    ShowProgressText();
  });
  following_ += mission_->BindToProgressState([this](float) { ShowProgress(glideSeconds); }, InstantCall::No);
  following_ += mission_->BindToGoalAchievedState(
      [this](bool) {
        ShowProgress(glideSeconds);
        ShowGoal();
        // Comes last, so that listeners find the view already showing the goal.
        goalAchieved_();
      },
      InstantCall::No);
}

void MissionView::Release() {
  // The subscriptions go first, since their callbacks use the mission that is dropped next.
  following_.clear();
  mission_.reset();
}

void MissionView::ShowWords() {
  for (auto& label : missionTexts_) label->setText(mission_->GenerateMissionText());
  if (detailedDescription_) detailedDescription_->setText(mission_->GenerateDetailedMissionDescription());
}

void MissionView::ShowProgress(double seconds) {
  const auto [value, max] = mission_->GetSegmentedProgress();
  // 3 of 12 gives 0.25 and 7 of 5 is held at 1. A maximum of 0 gives an empty bar instead of a
  // division by zero.
  const float share = max > 0 ? std::clamp(float(value) / float(max), 0.f, 1.f) : 0;
  fillBar_->glideTo(share, seconds);
  ShowProgressText();
}

void MissionView::ShowProgressText() {
  if (!unlockString_.empty() && mission_->QuorMissionBase().IsUnlockMission())
    return progressText_->setKey(unlockString_);
  std::string progress = mission_->ProgressText() + "/" + mission_->MaxProgressText();
  // Stays empty when no font size is set or the mission has no unit; the plain numbers, such as
  // 3/12, are then enough and need no localised pattern.
  std::string unit = unitFontSize_ > 0 ? mission_->GetSliderIcon() : "";
  if (unit.empty()) return progressText_->setText(std::move(progress));
  unit = "<size=" + toText(unitFontSize_) + ">" + unit + "</size>";
  progressText_->setKey("Common/missionProgress", {{"unit", std::move(unit)}, {"progress", std::move(progress)}});
}

void MissionView::ShowGoal() {
  const bool isAchieved = mission_->IsGoalAchieved();
  fillBar_->setTone(isAchieved ? Gauge::Tone::Claim : Gauge::Tone::Buy);
  for (auto& part : beforeGoal_) part->setActive(!isAchieved);
  for (auto& part : atGoal_) part->setActive(isAchieved);
  // Not every prefab has this button. It gives way at the goal, and is also off for a mission that
  // offers nowhere to go.
  if (goButton_) goButton_->setActive(!isAchieved && MissionGoToSystem::CanUseGoTo(mission_->QuorMissionBase()));
}

}  // namespace ladle::world::inline ui
