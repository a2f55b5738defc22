#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "foundation/forward.hpp"
#include "game/ab_tests/simple_ab_test_importer.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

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

}  // namespace ladle::world::inline ui
