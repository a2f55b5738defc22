/*
 * Declares two signs that stand where a purchase will appear: one counts down, the other waits to
 * be tapped. UnlockTimerWorldUIManager takes them from its pools, places them, records them under
 * their key, and only then calls Follow() or Setup(). Both go back to their pool and are used
 * again for other keys, so nothing of one use may carry over into the next.
 */
#pragma once
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/collections/pool.hpp"
#include "game/ab_tests/simple_ab_test_importer.hpp"
#include "game/economy/forward.hpp"
#include "game/production/unlocks/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "services/online/advertisements.hpp"

namespace ladle {
class Ring;
}

namespace ladle::world {

/// Counts down where something that was bought will stand.
class UnlockTimerWorldUI final : public Component, public zeph::IPoolable {
 public:
  /// `onOver` is called when no time is left, perhaps at once.
  void Follow(const EventInfo& timer, UnlockType type, TimelineEventSystem::ITimelineEventTracker& tracker,
              std::function<void()> onOver);

  // Has nothing to prepare, because the sign learns which timer it serves only from Follow(),
  // after it has left the pool.
  void OnSpawn() override {}
  void OnDespawn() override;

 private:
  DESCRIBED(UnlockTimerWorldUI);
  void SetTimerText(int secondsLeft);

  Ref<Label> timerText_;
  Ref<Ring> ring_;
  Ref<PassUnlockTimerButtonWorldUI> passButton_;
  Ref<Object> staffModel_, objectModel_;

  int wholeSeconds_ = 0, shownSeconds_ = 0;
  Subscription counting_;
};

/// The tick over what has had its time. A tap brings that into the restaurant.
class UnlockReadyWorldUI final : public ClickableMono, public zeph::IPoolable {
 public:
  // Called once for each trip out of the pool, when the sign already hangs at its place and is
  // recorded under `key`.
  void Setup(std::string key);
  void OnSpawn() override {}
  void OnDespawn() override;

 private:
  DESCRIBED(UnlockReadyWorldUI);
  void OnObjectClicked() override;
  Task<> Unlock();

  Ref<zeph::ZephAudioPlayer> unlockHappenedAudioPlayer_, unlockReadyAudioPlayer_;
  Ref<Object> bubble_, tickButton_;
  Ref<UnlockableWorldUIArrow> arrow_;
  float openAnimTime_ = 0.25f, closeAnimTime_ = 0.15f;

  UnlockAccessor* unlocks_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  const SimpleABTestImporter* switches_ = nullptr;
  std::string key_;
  bool isClosing_ = false;
  Tween pulse_;
  WANTS(UnlockReadyWorldUI, unlocks_, ads_, switches_);
};

}  // namespace ladle::world
