#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "foundation/forward.hpp"
#include "foundation/missions/goal_handler.hpp"
#include "kernel/injection/injectable.hpp"

namespace ladle::zeph::inline mission {

/// A task that the player can fulfil. Each kind of mission is a described class of its own that derives from this one.
/// The MissionManager sets it up and has it track until its goal is reached; then it can be completed, once.
///
/// Missions are saved as one line of text each: the simple name of the class, "~", and its JSON.
class MissionBase : public Injectable {
 public:
  static std::string Serialize(const std::shared_ptr<MissionBase>& mission);
  /// A text that is no mission of a known class gives nothing and is logged.
  static std::shared_ptr<MissionBase> Deserialize(std::string_view text);

  const std::string& Identifier() const { return identifier_; }
  void SetIdentifier(std::string identifier) { identifier_ = std::move(identifier); }
  bool IsSetup() const { return !std::holds_alternative<std::monostate>(goal_); }
  bool IsTracking() const { return isTracking_; }
  virtual GoalType GetGoalType() const = 0;

  // These throw a ZephMissionException until it is set up.
  bool IsGoalAchieved() const;
  bool IsComplete() const;
  float Progress() const;
  template <GoalValue T>
  GoalHandler<T>& GetGoalHandle();
  /// Does nothing before the goal is reached, nor a second time.
  void AttemptComplete();
  /// As if the goal was reached, though the value stays what it is.
  void DebugSetGolReached();

  Event<MissionBase&> ProgressChanged, GoalReached, CompletedEvent;

 protected:
  /// Reports what the mission has counted. It is ignored unless the mission tracks and its goal is still open.
  template <GoalValue T>
  void UpdateProgress(T value);
  /// What is reported now is how things were found, and no news.
  bool IsSettingUpTracking() const { return isSettingUpTracking_; }

 private:
  friend class MissionManager;
  DESCRIBED(MissionBase);

  /// Sets the goal. A mission that cannot be played throws.
  virtual void SetupMission() = 0;
  virtual void OnBeginTracking() {}
  virtual void OnStopTracking() {}
  virtual void OnGoalReached() {}
  virtual void OnComplete() {}
  /// Adds what was achieved while the game was closed.
  virtual void UpdateGoalOfflineMission() {}

  // False when it cannot be, or a hook has thrown, which is logged.
  bool Setup(IZephLogger& logger, const std::string& identifier);
  bool BeginTracking();
  bool StopTracking();

  bool RunHook(void (MissionBase::*hook)(), const char* doing);
  void ReachGoal();
  void RequireSetup() const;
  void LogState(const char* colour, const char* state) const;

  std::string identifier_;
  IZephLogger* logger_ = nullptr;
  std::variant<std::monostate, IntGoalHandler, BigNumGoalHandler> goal_;
  bool isTracking_ = false, isSettingUpTracking_ = false, isCompleted_ = false, debugMissionAchieved_ = false;
};

}  // namespace ladle::zeph::inline mission
