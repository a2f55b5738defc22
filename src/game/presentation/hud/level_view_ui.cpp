#include <cmath>
#include <optional>

#include "engine/motion/ease.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/ab_tests/simple_ab_test_importer.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/describe.hpp"
#include "kernel/signals.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The restaurant's level and the way to the next. A level that is reached is claimed here: at once, or with a tap
/// where the remote settings say so.
class LevelViewUI final : public Component {
 public:
  INJECT(LevelViewUI,
         (LevelAccessor & level, EconomyContextAccessor& economy, RewardAccessor& rewards, SignalBus& signals,
          IUICanvasManager& canvases, const CanvasUIsAccessor& screens, const SimpleABTestImporter& switches));
  /// Claims the level that waits, or else tells about the world.
  void CollectLevelReward();

 private:
  DESCRIBED(LevelViewUI);
  void started() override;
  void ShowLevel();
  void OnLevelUp(const LevelUpEvent& event);
  void Claim();
  Task<> ActivateAnimation();

  Ref<Label> levelField_;
  Ref<FillBar> fillBar_;
  Ref<Object> star_;  // what pulses
  Ref<CanvasParticles> particle_;
  bool showPopup_ = true;  // whether it takes part in claims at all
  float duration_ = 0.25f, scale_ = 1.3f, waitTime_ = 1.2f;
  Ease ease_ = Ease::OutQuad;
  int loopCount_ = 2;

  LevelAccessor* level_ = nullptr;
  EconomyAccessor* experience_ = nullptr;
  RewardAccessor* rewards_ = nullptr;
  SignalBus* signals_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  bool levelupPopupDisabled_ = false;
  int shownLevel_ = 0;
  std::optional<LevelUpEvent> lastLevelUpData_;  // not claimed yet
  CancelSource pulsing_;
  Subscriptions listening_;
};

FIELDS(LevelViewUI, levelField_, fillBar_, star_, particle_, showPopup_, duration_, scale_, waitTime_, ease_,
       loopCount_)
METHODS(LevelViewUI, CollectLevelReward)

void LevelViewUI::Inject(LevelAccessor& level, EconomyContextAccessor& economy, RewardAccessor& rewards,
                         SignalBus& signals, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                         const SimpleABTestImporter& switches) {
  level_ = &level;
  experience_ = &economy.Get(level.ExperienceIdentifier());
  rewards_ = &rewards;
  signals_ = &signals;
  canvases_ = &canvases;
  screens_ = &screens;
  const char* key = SimpleABTestImporter::DISABLE_LEVEL_UP_STRING;
  levelupPopupDisabled_ = showPopup_ && switches.HasABTestValue(key) && switches.GetABTestValue(key).truth();
}

void LevelViewUI::started() {
  listening_ += level_->RegisterToDataChange([this] { ShowLevel(); });
  listening_ += experience_->RegisterToDataChange([this](auto&) { ShowLevel(); });
  listening_ += signals_->on<LevelUpEvent>([this](const LevelUpEvent& event) { OnLevelUp(event); });
  int unclaimed = rewards_->LastClaimableLevel();
  if (unclaimed <= 0 || !canvases_->IsUILoadedBefore(screens_->LevelUpRewardUIIdentifier())) return;
  lastLevelUpData_ = {unclaimed - 1, unclaimed};
  ActivateAnimation().forget();
}

void LevelViewUI::ShowLevel() {
  if (std::exchange(shownLevel_, level_->Level()) != level_->Level()) levelField_->setText(std::to_string(shownLevel_));
  fillBar_->SetValue(level_->MaxLevelReached() ? 100 : int(std::lround(level_->ProgressInLevel() * 100)));
}

void LevelViewUI::OnLevelUp(const LevelUpEvent& event) {
  if (showPopup_ && lastLevelUpData_) Claim();  // or nobody would remember the one that waits
  lastLevelUpData_ = event;
  rewards_->SetLastClaimableLevel(event.CurrentLevel);
  ActivateAnimation().forget();
  if (showPopup_ && !levelupPopupDisabled_) Claim();
}

void LevelViewUI::CollectLevelReward() {
  if (showPopup_ && lastLevelUpData_)
    Claim();
  else
    canvases_->RequestCanvas(screens_->WorldInfoUIIdentifier());
}

void LevelViewUI::Claim() {
  LevelUpEvent reached = *std::exchange(lastLevelUpData_, std::nullopt);
  signals_->fireAbstract(LevelUpClaimEvent{reached.PreviousLevel, reached.CurrentLevel});
}

Task<> LevelViewUI::ActivateAnimation() {
  if (!showPopup_) co_return;
  std::exchange(pulsing_, {}).cancel();
  CancelToken token = pulsing_.token();
  while (lastLevelUpData_) {
    particle_->play();
    KillTweens(*star_);
    star_->setLocalScale({1, 1, 1});
    scaleTo(*star_, glm::vec3(scale_), duration_).ease(ease_).loops(loopCount_, Repeat::BackAndForth);
    if (!co_await seconds(waitTime_ + duration_, token).quietly()) co_return;
  }
}

}  // namespace ladle::world::inline ui
