#pragma once
#include <memory>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "game/missions/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

class MissionView;
class TwoSidedRotateable;

/// What the cards of the head-up display and of the list share: a mission on the front, a tick on the back, and the
/// turn from one to the other when it is claimed. A card cannot be touched while it turns, so the second of two quick
/// taps does not meet the next mission.
class MissionCard : public Component {
 public:
  /// None while it is empty.
  const std::shared_ptr<MissionAccessor>& Mission() const;
  /// Shows it at once.
  void SetForMission(std::shared_ptr<MissionAccessor> mission);
  /// Shows it as a new one, after so many seconds.
  void SwitchMission(std::shared_ptr<MissionAccessor> mission, float delay);
  /// Turns its edge to the player, and is switched off.
  void Disappear();
  /// Lets go of its mission, and comes to rest.
  void Clear();

 protected:
  DESCRIBED(MissionCard);
  /// In degrees: the front is at 0, the back at 180.
  Tween& Turn(float from, float to, float seconds);

 private:
  /// It has got a mission, which may be at its goal already.
  virtual void OnShown() = 0;
  virtual void OnGoalAchieved() = 0;
  virtual void PlaySwitchAnimation(float delay) = 0;
  virtual void StopAnimations() = 0;

  Ref<MissionView> view_;
  Ref<TwoSidedRotateable> twoSidedRotateable_;
  Ref<CanvasGroup> canvasGroup_;
  float claimSpinTime_ = 0.45f, disableSpinTime_ = 0.2f;

  Tween turn_;
  Subscriptions following_;
};

/// Lays the missions of the active group on its cards, the first on the first, and shares its room among them: side by
/// side about its middle, or else down from its top. Missions beyond the last card are not shown.
class MissionCardGroup final : public Component {
 public:
  /// Shows the missions as they are, and from then on what becomes of them.
  void Follow();
  /// Until the next Follow(); the picture stays.
  void StopFollowing();

 private:
  enum class Motion : bool { None, Animated };
  DESCRIBED(MissionCardGroup);
  std::vector<std::shared_ptr<MissionAccessor>> ActiveMissions() const;
  void Deal(Motion motion);
  /// It slides there from a point, if one is given.
  void Place(MissionCard& card, int index, int count, const glm::vec2* from);

  std::vector<Ref<MissionCard>> cards_;
  bool isRow_ = false;
  float longest_ = 240, spacing_ = 16;  // of a card, along the way in which they follow each other
  float delayPerIndex_ = 0.12f, moveTime_ = 0.5f;
  Ref<Object> allDone_;  // is there while no mission is left, if it is given

  MissionContextAccessor* missions_ = nullptr;
  MissionGroupContextAccessor* groups_ = nullptr;
  const MissionSystemAccessor* system_ = nullptr;
  SignalBus* signals_ = nullptr;
  Subscriptions following_;
  WANTS(MissionCardGroup, missions_, groups_, system_, signals_);
};

}  // namespace ladle::world::inline ui
