#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/component.hpp"
#include "game/missions/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle {
class Gauge;
}

namespace ladle::world {

inline namespace missions {
struct MissionProgressChanged;
}

inline namespace ui {

/// The toast of one mission: its text, a bar, and a flourish at the goal. It is off while it has nothing to say.
class MissionNotificationItem final : public Component {
 public:
  void Open(std::string text, float progress);
  void ShowProgress(float progress, bool isGoalReached);
  /// It fades so long times its usual time.
  void Close(float fadeTimeMultiplier);
  void Clicked() { Knock(-0.15f, 1, {.vibrato = 4, .elasticity = 0.5f}); }

 private:
  DESCRIBED(MissionNotificationItem);
  void Knock(float by, float seconds, Punch how = {});
  void ShowCompletion(bool isComplete);
  Tween& Fade(float alpha, float seconds);

  Ref<Label> textField_;
  Ref<Gauge> slider_;
  Ref<CanvasGroup> canvasGroup_;
  Ref<Object> completionImage_, completionGround_;
  float openTime_ = 0.2f, closeTime_ = 0.4f, sliderAnimationTime_ = 0.4f, punchStrength_ = 0.06f, punchTime_ = 0.5f;
  Tween fade_, completion_, knock_;
};

/// Tells of missions that have got further, one toast for each, in the highest place that is free.
class MissionNotificationHandler final : public Component {
  struct Place {
    Ref<MissionNotificationItem> item;
    std::string mission;  // empty while it is free
    double end = 0;       // in unscaled time
  };

  DESCRIBED(MissionNotificationHandler);
  void started() override;
  void OnProgress(const MissionProgressChanged& change);
  bool IsNews(const MissionProgressChanged& change) const;
  /// The first that shows this mission; for none, the first free one. Beyond the last when there is no such place.
  std::size_t PlaceOf(const std::string& mission) const;
  void AddPlace();
  Task<> Expire(std::size_t index);

  std::string toast_;
  float upperPadding_ = 0, spacing_ = 10, awakeTime_ = 2.5f;
  int steps_ = 10;  // in which a mission is told of; each dish would keep the toast there for good

  SignalBus* signals_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  MissionContextAccessor* missions_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::vector<Place> places_;
  Subscriptions listening_;
  WANTS(MissionNotificationHandler, signals_, prefabs_, missions_, screens_);
};

}  // namespace ui
}  // namespace ladle::world
