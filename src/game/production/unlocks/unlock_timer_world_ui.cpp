/*
 * Drives the two signs of an unlock: a countdown with a ring and a skip button, and a tick that
 * collects the unlock once it is ready. The countdown binds to a tracker, redraws and updates the
 * skip button as seconds pass, and reports the end through a callback. The tick holds the key of
 * what it unlocks and compares it after its closing animation. Both clean up in OnDespawn, so that
 * they can be set up again.
 */
#include "game/production/unlocks/unlock_timer_world_ui.hpp"

#include <algorithm>
#include <cstdio>

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/production/unlocks/pass_unlock_timer_button.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

FIELDS(UnlockTimerWorldUI, timerText_, ring_, passButton_, staffModel_, objectModel_)
FIELDS_OF(UnlockReadyWorldUI, ClickableMono, unlockHappenedAudioPlayer_, unlockReadyAudioPlayer_, bubble_, tickButton_,
          arrow_, openAnimTime_, closeAnimTime_)

// The countdown

void UnlockTimerWorldUI::Follow(const EventInfo& timer, UnlockType type,
                                TimelineEventSystem::ITimelineEventTracker& tracker, std::function<void()> onOver) {
  bool isStaff = type == UnlockType::Waiter || type == UnlockType::Chef;
  staffModel_->setActive(isStaff);
  objectModel_->setActive(!isStaff);
  // At least 1, as SetTimerText divides by it.
  wholeSeconds_ = std::max(1, tracker.SecondsLeft());  // until it is bound, a tracker tells the whole wait
  shownSeconds_ = 0;
  counting_ = tracker.BindToRemainingTime([this, onOver = std::move(onOver)](Utc::duration left) {
    if (isEnding()) return;
    if (left > Utc::duration::zero()) return SetTimerText(int(left / std::chrono::seconds(1)));
    // The skip button lets go of the timer before the owner hears that it is over, so no tap can
    // shorten a finished one.
    passButton_->ResetButtons();
    onOver();
  });
  // A wait that is already over gets no skip button run.
  if (tracker.SecondsLeft() > 0) passButton_->Setup(timer, tracker.SecondsLeft());
}

void UnlockTimerWorldUI::SetTimerText(int secondsLeft) {
  // The tracker may report more often than once a second; text, ring and gem price are redone when
  // the whole second changes.
  if (std::exchange(shownSeconds_, secondsLeft) == secondsLeft) return;
  char text[16];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", secondsLeft / 3600 % 24, secondsLeft / 60 % 60, secondsLeft % 60);
  timerText_->setText(text);
  // The ring fills up as time passes: of 60 seconds with 45 left, it shows a quarter.
  ring_->setShare(1 - float(secondsLeft) / float(wholeSeconds_));
  passButton_->ChangeTimeLeft(secondsLeft);
}

void UnlockTimerWorldUI::OnDespawn() {
  // Unbound first, so that no further tick reaches the button after its reset.
  counting_.end();
  passButton_->ResetButtons();
}

// The tick

void UnlockReadyWorldUI::Setup(std::string key) {
  key_ = std::move(key);
  bubble_->setActive(false);
  PopIn(*bubble_, openAnimTime_);
  arrow_->ShowUI(true);
  pulse_ = scaleTo(*tickButton_, glm::vec3(1.25f), 1).ease(Ease::Linear).loops(Tween::forever, Repeat::BackAndForth);
  unlockReadyAudioPlayer_->Play();
}

void UnlockReadyWorldUI::OnDespawn() {
  // An empty key also tells an Unlock that is still waiting that its sign is gone.
  key_.clear();
  arrow_->ShowUI(false);
  // The pulse loops without end, so it is killed here, and the scale it stopped at is put back for
  // the next use.
  pulse_.kill();
  tickButton_->setLocalScale(glm::vec3(1));
}

void UnlockReadyWorldUI::OnObjectClicked() {
  if (!isClosing_) Unlock().forget();
}

Task<> UnlockReadyWorldUI::Unlock() {
  While closing(isClosing_);
  // Remembers the key from before the wait; key_ may be cleared by OnDespawn or replaced by Setup
  // while the bubble closes.
  std::string key = key_;
  PopOut(*bubble_, closeAnimTime_);
  co_await seconds(closeAnimTime_);
  if (key != key_) co_return;  // it has come by another way meanwhile

  unlocks_->AttemptUnlock(key);
  // The advertisement needs both one that is loaded and the test switch. It is not waited for, so
  // the sound plays right away.
  if (ads_->IsInterstitialReady() && switches_->GetABTestValue(SimpleABTestImporter::ENABLE_UNLOCK_AD_STRING).truth())
    ads_->ShowInterstitialAd().forget();
  unlockHappenedAudioPlayer_->Play();
}

}  // namespace ladle::world
