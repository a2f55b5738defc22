#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "game/decoration/ui/decoration_reward_canvas_data.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline ui {

/// How much of the restaurant is decorated. When all is, it offers the reward each time it is shown until that is paid.
/// It must begin switched off: while the world loads, the few spots that are known might all be clean.
class DecorationProgressUI final : public Component {
 public:
  void OnRewardButtonClicked() { OpenPopup(); }

 private:
  DESCRIBED(DecorationProgressUI);
  void enabled() override;
  void disabled() override { listening_ = {}; }
  int Percentage() const { return int(spots_->GetDirtyToCleanClustersPercentage() * 100); }
  bool IsRewardDue() const { return Percentage() == 100 && !decorations_->RewardClaimed(); }
  void UpdateBar();
  Task<> DelayClaimPopup();
  void OpenPopup();

  Ref<Label> progressText_;
  Ref<FillBar> fillBar_;
  Ref<Button> button_;
  Ref<Box> buttonFace_;
  Ref<Box> doneFace_;  // of the way out, which calls once nothing is left to do
  Ref<Object> claimedTick_, blocker_;

  const DecorationsDataHolder* spots_ = nullptr;
  DecorationAccessor* decorations_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  bool isPopupComing_ = false;
  Subscription listening_;
  WANTS(DecorationProgressUI, spots_, decorations_, canvases_, screens_, logger_);
};

FIELDS(DecorationProgressUI, progressText_, fillBar_, button_, buttonFace_, doneFace_, claimedTick_, blocker_)
METHODS(DecorationProgressUI, OnRewardButtonClicked)

void DecorationProgressUI::enabled() {
  listening_ = decorations_->RegisterToDecorationChange([this] { UpdateBar(); });
  UpdateBar();
}

void DecorationProgressUI::UpdateBar() {
  int percentage = Percentage();
  bool isClaimed = decorations_->RewardClaimed();
  logger_->I("Decoration Progress Bar has been updated with %{0} of the decoration is unlocked.", {percentage});
  button_->setInteractable(!isClaimed);
  buttonFace_->setStyle(isClaimed ? Box::Style::Plain : Box::Style::Claim);
  claimedTick_->setActive(isClaimed);
  doneFace_->setStyle(percentage == 100 ? Box::Style::Buy : Box::Style::Info);
  progressText_->setKey("Common/percent", {{"0", toText(percentage)}});
  fillBar_->SetValue(percentage);
  if (auto* bar = fillBar_->object().get<Bar>()) bar->setTone(percentage == 100 ? Bar::Tone::Claim : Bar::Tone::Boost);
  if (IsRewardDue() && !isPopupComing_) DelayClaimPopup().forget();
}

/// The player gets a moment to look at what he has finished.
Task<> DecorationProgressUI::DelayClaimPopup() {
  While coming(isPopupComing_);
  logger_->I("All decorations are unlocked!.");
  auto isFree = [this] { return !canvases_->IsAnyPopupOpen(); };
  co_await when(isFree);
  blocker_->setActive(true);
  if (canvases_->IsDecorationModeActive()) co_await seconds(3);
  blocker_->setActive(false);
  co_await when(isFree);
  if (IsRewardDue()) OpenPopup();
}

void DecorationProgressUI::OpenPopup() {
  canvases_->RequestCanvas(screens_->DecorationRewardPopupUIIdentifier(),
                           DecorationRewardCanvasData{IsRewardDue(), decorations_->RewardAmount()});
}

}  // namespace ladle::world::inline ui
