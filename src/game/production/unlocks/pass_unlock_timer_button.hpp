#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {

inline namespace ui {
class DisableableButton;
}

/// What one advertisement is worth: the rate, and twice or four times that of a long wait. It may be more than is left.
float AdCutSeconds(float rateInSeconds, int secondsLeft);

/// The button on a timer. Tapped, it turns into two for a while: gems end the wait, an advertisement shortens it.
class PassUnlockTimerButtonWorldUI final : public UIOpenerMono {
 public:
  INJECT(PassUnlockTimerButtonWorldUI,
         (zeph::IAdManager & ads, IPersistentTimelineEventManipulator& timeline, EconomyContextAccessor& economy,
          const CurrencyDefinitionAccessor& currencies, const UnlockTimerAccessor& timers, SignalBus& signals,
          ICameraRegistry& camera, IDataSaveSystem& saves));

  // For the timer's sign
  void Setup(const EventInfo& timer, int timeLeftInSeconds);
  void ChangeTimeLeft(int timeLeftInSeconds);
  /// Lets go of its timer: taps and an advertisement that is still running do nothing any more.
  void ResetButtons();

  // Taps
  void SetAdGemButtonsActive();
  void ShowVideo();
  void ReduceWithGem();

 private:
  DESCRIBED(PassUnlockTimerButtonWorldUI);
  void Swap(Object& going, Object& coming);
  Task<> StayOpen(CancelToken token);
  void SetAdGemButtonsInactive();
  void UpdateGemButton();
  void UpdateAdButton();
  Task<> WatchVideo(CancelToken token);
  void Reduce(int seconds, const std::string& cost);
  float AdCut() const;

  Ref<DisableableButton> gemButton_, adButton_;
  Ref<Label> currencyAmountText_, adText_;
  Ref<Object> adGemButtonsObject_, passButtonObject_;
  float closeDuration_ = 0.1f, openDuration_ = 0.2f, remainOpenDuration_ = 4;
  bool closeAfterAWhile_ = true;

  zeph::IAdManager* ads_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  IPersistentTimelineEventManipulator* timeline_ = nullptr;
  EconomyAccessor* gems_ = nullptr;
  const UnlockTimerAccessor* timers_ = nullptr;
  SignalBus* signals_ = nullptr;
  ICameraRegistry* camera_ = nullptr;

  EventInfo timer_;
  int initialTimeLeft_ = 0, timeLeft_ = 0, gemCost_ = 0;
  bool isRunning_ = false, isWatching_ = false;
  Tween swap_;
  CancelSource run_, opening_;
  Subscription balance_, cameraMove_;
};

}  // namespace ladle::world
