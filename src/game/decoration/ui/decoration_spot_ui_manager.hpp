#pragma once
#include <string>
#include <vector>

#include "engine/scene/object.hpp"
#include "game/decoration/ui/decoration_mode_visibility_switcher.hpp"
#include "game/decoration/ui/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Brings the markers of a world in one after the other when the decoration mode is shown, and takes them away.
class DecorationSpotUIManager final : public DecorationModeVisibilitySwitcher {
 public:
  INJECT(DecorationSpotUIManager, (DecorationModeUIManager & mode, CameraManager& camera, SignalBus& signals));

  void TryAddToList(DecorationSpotIndicatorUI& marker);
  std::vector<DecorationSpotIndicatorUI*> Spots() const;
  /// Ends when they have shrunk away.
  Task<> CloseAllAnimated(CancelToken token);
  /// For a tutorial: these alone are put aside or brought back, also while it has locked the focus.
  void SetFocus(bool focus, const std::vector<std::string>& clusterIds);

 private:
  DESCRIBED(DecorationSpotUIManager);
  void OnDecorationModeVisibilityChanged(bool visibility) override;
  void OnFocusChanged(bool focus);
  Task<> IterativeOpening(CancelToken token);
  Task<> LookAtSpots();
  void StartHopping(CancelToken token);
  /// Ends the opening and the hopping.
  CancelToken NextSequence();

  Ref<Object> overview_;  // where the camera goes behind the paint, so that the player finds the markers
  float iterativeOpeningDeltaTime_ = 0.08f;
  float popDelayFactor_ = 0.05f;  // seconds for each unit behind the foremost

  DecorationModeUIManager* mode_ = nullptr;
  CameraManager* camera_ = nullptr;
  std::vector<Ref<DecorationSpotIndicatorUI>> spots_;
  CancelSource sequence_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline ui
