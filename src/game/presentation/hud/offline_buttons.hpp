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
  WANTS(CollectOfflineEarningUI, earnings_, world_, loader_, canvases_, screens_, maybe(tutorials_), signals_,
        invitations_);
};

/// For how long the manager is still hired.
class ActiveManagerViewUI final : public Component {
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
  WANTS(ActiveManagerViewUI, earnings_, times_);
};

}  // namespace ladle::world::inline ui
