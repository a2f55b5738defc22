/*
 * Names the ways in which registering, finding or using a mission can fail. All share one base, so
 * a caller can catch them together, and as that is a runtime_error, RunHook also catches those
 * thrown inside a hook.
 */
#pragma once
#include <stdexcept>
#include <string>

namespace ladle::zeph::inline mission {

struct ZephMissionException : std::runtime_error {
  using runtime_error::runtime_error;
};

// Checked before the instance is, so registering the same mission twice under one identifier ends
// with this one.
struct DuplicateMissionIdentifierException : ZephMissionException {
  explicit DuplicateMissionIdentifierException(const std::string& id)
      : ZephMissionException("A mission with id '" + id + "' was already registered. Mission id's should be unique.") {}
};
// Thrown for an instance that is already set up.
struct DuplicateMissionInstanceException : ZephMissionException {
  explicit DuplicateMissionInstanceException(const std::string& id)
      : ZephMissionException("Attempted add mission with unique id '" + id +
                             "' but this mission instance was previously added with another id.") {}
};
// Thrown for a blank identifier on registering, and by GetMission for one that is not registered.
struct InvalidMissionIdentifierException : ZephMissionException {
  explicit InvalidMissionIdentifierException(const std::string& id)
      : ZephMissionException("Attempted add mission with id '" + id + "' but this id is invalid") {}
};
// Thrown by RemoveMission; GetMission answers an unknown identifier with
// InvalidMissionIdentifierException.
struct MissionNotFoundException : ZephMissionException {
  explicit MissionNotFoundException(const std::string& id)
      : ZephMissionException("Mission with id '" + id +
                             "' couldn't be found under registered missions. It could've been already completed.") {}
};
struct MissionNotRegisteredException : ZephMissionException {
  MissionNotRegisteredException() : ZephMissionException("This mission instance has not been registered") {}
};
// Thrown by GetGoalHandle before setup, where the other members throw
// MissionNotRegisteredException.
struct MissionGoalHandleMissingException : ZephMissionException {
  MissionGoalHandleMissingException()
      : ZephMissionException("This mission instance is missing its goal handler, have you registered it?") {}
};
// The mission's own type comes first: asking an Int mission for a BigNum handler passes "Int",
// then "BigNum".
struct InvalidGoalTypeException : ZephMissionException {
  InvalidGoalTypeException(const std::string& targetType, const std::string& attemptedType)
      : ZephMissionException("Attempted to assign value of type " + attemptedType + " but the expected type was " +
                             targetType) {}
};

}  // namespace ladle::zeph::inline mission
