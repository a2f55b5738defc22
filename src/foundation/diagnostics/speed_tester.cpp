/*
 * Times nested steps with a stack: active_ holds the running steps, while roots_ and the children
 * of each step keep the tree for the report. StartTrack hangs a new step under the innermost one,
 * EndTrack turns its start time into a duration, and End closes what still runs and prints the
 * tree. Reset opens the step Root, which later steps fall under until it ends.
 */
#include "foundation/diagnostics/speed_tester.hpp"

#include "foundation/collections/zeph_dictionary.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

TrackEnd ISpeedTester::AutoTrack(const std::string& name) {
  StartTrack(name);
  return TrackEnd(*this);
}
TrackEnd ISpeedTester::AutoIndependentTrack(const std::string& name) {
  StartIndependentTrack(name);
  return TrackEnd(*this, name);
}

/// While a step runs, its time is the moment it began at.
struct SpeedTester::SpeedTrack {
  std::string selfName;
  double milliseconds;
  ZephDictionary<std::string, std::shared_ptr<SpeedTrack>> children;
  ZephDictionary<std::string, double> independentTracks;
};

SpeedTester::SpeedTester(Clock& clock) : clock_(clock) {
  Reset();
}
SpeedTester::~SpeedTester() = default;

double SpeedTester::Milliseconds() const {
  return clock_.stopwatch() * 1000;
}

void SpeedTester::Reset() {
  active_.clear();
  roots_.clear();
  StartTrack("Root");
}

void SpeedTester::StartTrack(const std::string& name) {
  auto track = std::make_shared<SpeedTrack>(SpeedTrack{name, Milliseconds(), {}, {}});
  // Nothing runs after End, so a step begun then without a Reset becomes a further root, and the
  // next report shows it after the earlier ones.
  if (active_.empty())
    roots_.push_back(track);
  else
    active_.back()->children.Add(name, track);
  // Pushed even when the parent already has a child of this name, so that the matching EndTrack
  // finds it. The tree then keeps the first child only.
  active_.push_back(std::move(track));
}

void SpeedTester::EndTrack() {
  if (active_.empty()) return console::error("No active track on SpeedTester!");
  // A step that began at 200 and ends at 350 goes from 200 to 150 here.
  active_.back()->milliseconds = Milliseconds() - active_.back()->milliseconds;
  active_.pop_back();
}

void SpeedTester::StartIndependentTrack(const std::string& name) {
  // With nothing running, size() - 1 wraps round to a huge index and at() throws
  // std::out_of_range.
  active_.at(active_.size() - 1)->independentTracks.Add(name, Milliseconds());
}

void SpeedTester::EndIndependentTrack(const std::string& name) {
  double* track = active_.at(active_.size() - 1)->independentTracks.Find(name);
  if (!track) return ReportMissingKey(name);
  *track = Milliseconds() - *track;
}

std::string SpeedTester::End() {
  std::string report;
  if (active_.empty()) {
    console::error("No active track on SpeedTester!");
    return report;
  }
  // Stops at the outermost step, which may rightly still be running; only the steps inside it
  // count as unfinished.
  for (; active_.size() > 1; EndTrack()) console::error("Unfinished track left: " + active_.back()->selfName);
  EndTrack();
  for (auto& root : roots_) Print(*root, 0, report);
  return report;
}

void SpeedTester::Print(const SpeedTrack& track, std::size_t depth, std::string& report) {
  report += std::string(depth, '\t') + "--- " + track.selfName + ": " + toText(track.milliseconds, 3) + " ms";
  double self = track.milliseconds;
  // What the children don't account for: 100 ms with children of 30 and 50 leaves 20. Independent
  // tracks aren't taken off, since they may overlap the children.
  for (auto& [name, child] : track.children) self -= child->milliseconds;
  if (track.children.Count()) report += " | Self: " + toText(self, 3) + " ms";
  report += "\n";
  for (auto& [name, child] : track.children) Print(*child, depth + 1, report);
  for (auto& [name, milliseconds] : track.independentTracks)
    report += std::string(depth + 1, '\t') + "---I: <i>" + name + " : " + toText(milliseconds) + " ms</i> \n";
}

}  // namespace ladle::zeph::inline util
