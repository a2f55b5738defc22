#pragma once
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline diagnostics {

enum class State { Functional, Off, Error, Warn };
ENUM(State, Functional, Off, Error, Warn)

/// How a service feels, and how its parts do.
struct UnitSystemData {
  State systemState = State::Functional;
  std::string systemName, stateMessage;
  std::vector<UnitSystemData> subData;

  static UnitSystemData Functional(std::string name, std::vector<UnitSystemData> subData = {});
  static UnitSystemData Off(std::string name, std::vector<UnitSystemData> subData = {});
  static UnitSystemData Error(std::string name, std::string message, std::vector<UnitSystemData> subData = {});
  static UnitSystemData Warn(std::string name, std::string message, std::vector<UnitSystemData> subData = {});
};

/// What a service implements to be in the report. It must have a Lifetime, so that it is left out once it has ended.
class ITrackableSystem {
 public:
  virtual ~ITrackableSystem() = default;
  virtual UnitSystemData GetSystemData() = 0;
};

/// The health report of the whole game, which the developers' console tells as "health". Nobody needs to reset it: it
/// forgets what has ended.
namespace SystemTracker {
void TrackSystem(ITrackableSystem& system);
void Clear();
UnitSystemData GetData();
}  // namespace SystemTracker

}  // namespace ladle::zeph::inline diagnostics
