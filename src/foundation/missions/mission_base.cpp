/*
 * Drives a mission from setup through tracking to completion, and turns missions into text and
 * back. Setup puts a handler into goal_, whose empty state means "not set up". BeginTracking then
 * opens the way for UpdateProgress, which moves the handler and tells the listeners; a reached
 * goal stops the tracking, and AttemptComplete closes the mission for good. The virtual hooks for
 * setup and tracking go through RunHook, so that an exception there becomes a false.
 */
#include "foundation/missions/mission_base.hpp"

#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "foundation/missions/mission_exceptions.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline mission {

CLASS_SPACE("ZephPlugins.ZephMission.Usage")

FIELDS(MissionBase, identifier_)

std::string MissionBase::Serialize(const std::shared_ptr<MissionBase>& mission) {
  return std::string(classOf(*mission).name) + "~" + Value(mission).text();
}

std::shared_ptr<MissionBase> MissionBase::Deserialize(std::string_view text) {
  std::string_view name = text.substr(0, text.find('~'));
  // An empty text, or one that starts with "~", ends here without a log entry.
  if (name.empty()) return nullptr;
  // "Foo~{}" gives the name "Foo" and the JSON from position 4. Without a "~" the name is the
  // whole text, and the cap at its size yields an empty JSON where substr would throw.
  std::string_view json = text.substr(std::min(name.size() + 1, text.size()));
  // Saves come from outside, so they may only make what is a mission.
  const Class* type = findClass(name);
  if (!type || !type->is(classOf<MissionBase>())) {
    console::error("Registered Type of MissionAttribute for " + std::string(name) + " is null");
    return nullptr;
  }
  try {
    return Value::fromText(*type->description, json).to<std::shared_ptr<MissionBase>>();
  } catch (const std::exception& failure) {
    console::error("Invalid mission string: " + std::string(json));
    console::error(failure.what());
    return nullptr;
  }
}

// The goal

void MissionBase::RequireSetup() const {
  if (!IsSetup()) throw MissionNotRegisteredException();
}

bool MissionBase::IsGoalAchieved() const {
  // Comes before the handler is asked, because the debug path leaves the value short of its
  // target.
  if (debugMissionAchieved_) return true;
  RequireSetup();
  auto* whole = std::get_if<IntGoalHandler>(&goal_);
  // RequireSetup has ruled out the empty state, so what is not an int goal is a BigNum goal.
  return whole ? whole->IsGoalReached() : std::get<BigNumGoalHandler>(goal_).IsGoalReached();
}

float MissionBase::Progress() const {
  RequireSetup();
  auto* whole = std::get_if<IntGoalHandler>(&goal_);
  return whole ? whole->Progress() : std::get<BigNumGoalHandler>(goal_).Progress();
}

template <GoalValue T>
GoalHandler<T>& MissionBase::GetGoalHandle() {
  if (!IsSetup()) throw MissionGoalHandleMissingException();
  if (auto* goal = std::get_if<GoalHandler<T>>(&goal_)) return *goal;
  throw InvalidGoalTypeException(std::string(enumName(GetGoalType())), std::string(enumName(goalTypeOf<T>)));
}
// The templates are defined in this source file, so other files can link only to the types
// instantiated here.
template IntGoalHandler& MissionBase::GetGoalHandle();
template BigNumGoalHandler& MissionBase::GetGoalHandle();

template <GoalValue T>
void MissionBase::UpdateProgress(T value) {
  RequireSetup();
  if (!isTracking_ || isCompleted_ || IsGoalAchieved()) return;
  GoalHandler<T>& goal = GetGoalHandle<T>();
  // Read before UpdateGoal overwrites it. With a target of 10, a value of 4 and a report of 15,
  // the goal moves to 10 and listeners hear of 4 to 10; a report that changes nothing is not told.
  const T old = goal.CurrentValue();
  if (goal.UpdateGoal(value)) {
    ProgressChanged(*this);
    goal.TellProgressSince(old);
  }
  if (goal.IsGoalReached()) ReachGoal();
}
template void MissionBase::UpdateProgress(int);
template void MissionBase::UpdateProgress(BigNum);

void MissionBase::DebugSetGolReached() {
  RequireSetup();
  debugMissionAchieved_ = true;
  ReachGoal();
}

void MissionBase::ReachGoal() {
  OnGoalReached();
  LogState("yellow", "GOAL REACHED");
  GoalReached(*this);
  // While OnBeginTracking still runs, stopping is left to RegisterMission, which checks the goal
  // once the hook is done.
  if (!isSettingUpTracking_) StopTracking();
}

// Its life

bool MissionBase::Setup(IZephLogger& logger, const std::string& identifier) {
  logger_ = &logger;
  // The handler has to exist before SetupMission runs, since that hook sets the goal on it. If the
  // hook throws, goal_ is emptied again and the mission counts as not set up.
  if (GetGoalType() == GoalType::Int)
    goal_.emplace<IntGoalHandler>();
  else
    goal_.emplace<BigNumGoalHandler>();
  if (!RunHook(&MissionBase::SetupMission, "setting up mission")) {
    goal_.emplace<std::monostate>();
    return false;
  }
  identifier_ = identifier;
  LogState("blue", "SETUP");
  return true;
}

bool MissionBase::BeginTracking() {
  if (!IsSetup() || isCompleted_) return false;
  if (isTracking_) return true;
  // Set before the hook, as UpdateProgress drops whatever is reported while isTracking_ is false.
  isTracking_ = isSettingUpTracking_ = true;
  if (!RunHook(&MissionBase::OnBeginTracking, "beginning mission tracking")) return false;
  isSettingUpTracking_ = false;
  LogState("green", "TRACKING");
  return true;
}

bool MissionBase::StopTracking() {
  if (!IsSetup() || isCompleted_) return false;
  if (!isTracking_) return true;
  // If the hook throws, the mission still counts as tracking.
  if (!RunHook(&MissionBase::OnStopTracking, "stopping mission tracking")) return false;
  isTracking_ = false;
  LogState("red", "STOPPED");
  return true;
}

bool MissionBase::IsComplete() const {
  RequireSetup();
  return isCompleted_;
}

void MissionBase::AttemptComplete() {
  if (IsComplete() || !IsGoalAchieved()) return;
  StopTracking();  // it still tracks when a listener to its goal completes it
  // Has to follow StopTracking, which refuses a completed mission, and precede the event, so that
  // a listener calling AttemptComplete again changes nothing.
  isCompleted_ = true;
  CompletedEvent(*this);
  OnComplete();
  LogState("magenta", "COMPLETED");
}

// The call through the pointer is still virtual, so it reaches the derived class's hook. logger_
// must be set by then, and exceptions not derived from std::exception pass through.
bool MissionBase::RunHook(void (MissionBase::*hook)(), const char* doing) {
  try {
    (this->*hook)();
    return true;
  } catch (const std::exception& failure) {
    logger_->E("MissionBase: Something went wrong while {0}.\n{1}", {doing, failure.what()});
    return false;
  }
}

void MissionBase::LogState(const char* colour, const char* state) const {
  logger_->I("Mission '{0}' : <color={1}>{2}</color>", {identifier_, colour, state});
}

}  // namespace ladle::zeph::inline mission
