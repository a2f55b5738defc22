#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/timeline/timeline.hpp"
#include "kernel/event.hpp"
#include "kernel/loop.hpp"

namespace ladle {

/// Plays a timeline from its start whenever it is enabled, in game time. What it drove stays as it was left.
///
///   "TimelinePlayer": {"timeline": "timelines/car-arrives.json", "enabled": false}
class TimelinePlayer final : public Component {
 public:
  const std::shared_ptr<const Timeline>& timeline() const { return timeline_; }

  /// From the start; nothing while it is inactive or has no timeline.
  void play();
  void stop();
  bool isPlaying() const { return bool(playing_); }
  float time() const { return time_; }
  /// Seen in the next frame; beyond the end, it ends there.
  void setTime(float seconds) { time_ = std::max(seconds, 0.f); }

  /// Once for each playing: it reached its end, was stopped or disabled.
  Event<TimelinePlayer&>& stopped() { return stopped_; }

 private:
  template <class, Phase>
  friend class PhaseList;
  DESCRIBED(TimelinePlayer);
  struct Playing;
  void created() override;
  void enabled() override;
  void disabled() override;
  void advance(double seconds);
  void show();

  std::string address_;
  bool loops_ = false;
  std::shared_ptr<const Timeline> timeline_;
  std::shared_ptr<Playing> playing_;
  float time_ = 0;
  Event<TimelinePlayer&> stopped_;
};

}  // namespace ladle
