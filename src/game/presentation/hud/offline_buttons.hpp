#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

class ScaleLoopTweenAnim;

/// Shows the player once what was earned while he was away, as soon as nothing else has his attention.
class CollectOfflineEarningUI final : public Component {
 public:
  INJECT(CollectOfflineEarningUI, (const OfflineEarningAccessor& earnings, const universe::IWorldManager& world,
                                   const UILoader& loader, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                   const ITutorialManager* tutorials, SignalBus& signals, Invitations& invitations));
  /// Opens the manager's screen.
  void ButtonClicked();

 private:
  DESCRIBED(CollectOfflineEarningUI);
  void started() override { CheckForMoney().forget(); }
  Task<> CheckForMoney();

  const OfflineEarningAccessor* earnings_ = nullptr;
  const universe::IWorldManager* world_ = nullptr;
  const UILoader* loader_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const ITutorialManager* tutorials_ = nullptr;
  SignalBus* signals_ = nullptr;
  Invitations* invitations_ = nullptr;
};

/// For how long the manager is still hired.
class ActiveManagerViewUI final : public Component {
 public:
  INJECT(ActiveManagerViewUI,
         (OfflineEarningAccessor & earnings, const zeph::LocalizedTimeSpanToStringConverter& times));

 private:
  DESCRIBED(ActiveManagerViewUI);
  void started() override;
  void OnRemainingTimeChanged(std::chrono::microseconds remaining);

  Ref<Object> tag_;
  Ref<Label> remainingDurationText_;
  Ref<ScaleLoopTweenAnim> animation_;  // while he works
  OfflineEarningAccessor* earnings_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  bool wasActive_ = false;
  Subscription listening_;
};

}  // namespace ladle::world::inline ui
