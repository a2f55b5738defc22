#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline util {

class TrackEnd;

/// Tells how long the steps of something long take, each within the one that was running when it began:
///
///   auto track = tester.AutoTrack("SceneLoading");  // until the end of the block
///   ...
///   console::info(tester.End());
class ISpeedTester {
 public:
  virtual ~ISpeedTester() = default;

  virtual void StartTrack(const std::string& name) = 0;
  virtual void EndTrack() = 0;
  /// Begins anew, also after End().
  virtual void Reset() = 0;
  /// Ends all that runs, and answers with the report.
  virtual std::string End() = 0;
  /// Stands beside the steps of the running one and may overlap them. It must end while that one is the innermost.
  virtual void StartIndependentTrack(const std::string& name) = 0;
  virtual void EndIndependentTrack(const std::string& name) = 0;

  TrackEnd AutoTrack(const std::string& name);
  TrackEnd AutoIndependentTrack(const std::string& name);
};

/// Ends a track when it ends itself.
class [[nodiscard]] TrackEnd {
 public:
  /// An empty name means the innermost step.
  explicit TrackEnd(ISpeedTester& tester, std::string independent = "")
      : tester_(&tester), independent_(std::move(independent)) {}
  TrackEnd(const TrackEnd&) = delete;
  TrackEnd& operator=(const TrackEnd&) = delete;
  ~TrackEnd() { independent_.empty() ? tester_->EndTrack() : tester_->EndIndependentTrack(independent_); }

 private:
  ISpeedTester* tester_;
  std::string independent_;
};

class SpeedTester final : public ISpeedTester {
 public:
  INJECTED(SpeedTester, (Clock & clock));
  ~SpeedTester() override;

  void StartTrack(const std::string& name) override;
  void EndTrack() override;
  void Reset() override;
  std::string End() override;
  void StartIndependentTrack(const std::string& name) override;
  void EndIndependentTrack(const std::string& name) override;

 private:
  struct SpeedTrack;
  static void Print(const SpeedTrack& track, std::size_t depth, std::string& report);
  double Milliseconds() const;

  const Clock& clock_;
  std::vector<std::shared_ptr<SpeedTrack>> active_, roots_;  // the innermost last
};

/// For players' builds.
class NoSpeedTester final : public ISpeedTester {
 public:
  void StartTrack(const std::string&) override {}
  void EndTrack() override {}
  void Reset() override {}
  std::string End() override { return ""; }
  void StartIndependentTrack(const std::string&) override {}
  void EndIndependentTrack(const std::string&) override {}
};

}  // namespace ladle::zeph::inline util
