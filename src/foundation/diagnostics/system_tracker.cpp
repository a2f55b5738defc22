/*
 * Keeps one list for the whole program of the systems given to TrackSystem, and asks each of them
 * for its state anew whenever GetData is called. A reference whose system has ended tests as false
 * and is swept out, so systems needn't sign off.
 */
#include "foundation/diagnostics/system_tracker.hpp"

#include "kernel/class.hpp"
#include "kernel/lifetime.hpp"
#include "kernel/loop.hpp"

namespace ladle::zeph::inline diagnostics {

CLASS_SPACE("ZephPlugins.ZephSystemTracker")

namespace {
std::vector<Ref<ITrackableSystem>> trackableSystems;
}

UnitSystemData UnitSystemData::Functional(std::string name, std::vector<UnitSystemData> subData) {
  return {State::Functional, std::move(name), "", std::move(subData)};
}
UnitSystemData UnitSystemData::Off(std::string name, std::vector<UnitSystemData> subData) {
  return {State::Off, std::move(name), "", std::move(subData)};
}
UnitSystemData UnitSystemData::Error(std::string name, std::string message, std::vector<UnitSystemData> subData) {
  return {State::Error, std::move(name), std::move(message), std::move(subData)};
}
UnitSystemData UnitSystemData::Warn(std::string name, std::string message, std::vector<UnitSystemData> subData) {
  return {State::Warn, std::move(name), std::move(message), std::move(subData)};
}

void SystemTracker::TrackSystem(ITrackableSystem& system) {
  // Sweeping here as well keeps ended systems from piling up while nobody asks for a report. A
  // system tracked twice is listed twice.
  std::erase_if(trackableSystems, [](auto& old) { return !old; });
  trackableSystems.emplace_back(system);
}

void SystemTracker::Clear() {
  trackableSystems.clear();
}

UnitSystemData SystemTracker::GetData() {
  std::erase_if(trackableSystems, [](auto& system) { return !system; });
  std::vector<UnitSystemData> subDatas;
  for (auto& system : trackableSystems) subDatas.push_back(system->GetSystemData());
  // The top node tells only whether the loop exists. An Error in a system doesn't rise to it and
  // has to be looked for in subData.
  return {Loop::exists() ? State::Functional : State::Off, "Game", "", std::move(subDatas)};
}

}  // namespace ladle::zeph::inline diagnostics
