#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/animation.hpp"
#include "engine/motion/placement_overlay.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/class.hpp"
#include "kernel/event.hpp"
#include "kernel/loop.hpp"

namespace ladle {

/// Plays a controller's clips on the object's parts. Time, states and clip events run on every frame, also where
/// nothing is drawn; a pose is only worked out when somebody looks at a part. Whenever the animator becomes active, it
/// starts anew.
class Animator final : public Component, private PlacementOverlay {
 public:
  Animator() = default;
  ~Animator();

  void setController(std::shared_ptr<const AnimatorController> controller);
  const AnimatorController* controller() const { return controller_.get(); }

  // By name; unknown ones are ignored, as several controllers share their callers.
  void setTrigger(std::string_view name) { set(name, 1); }
  void resetTrigger(std::string_view name) { set(name, 0); }
  void setBool(std::string_view name, bool value) { set(name, value); }
  void setInteger(std::string_view name, int value) { set(name, float(value)); }
  void setFloat(std::string_view name, float value) { set(name, value); }
  float value(std::string_view name) const;

  /// 0 pauses.
  void setSpeed(float speed) { speed_ = speed; }
  float speed() const { return speed_; }
  /// Empty without a controller.
  std::string_view stateName() const;
  /// How often the present state's clip has played, with its fraction.
  float progress() const;
  /// Goes to a state at once.
  void play(std::string_view state);

  /// From 0, which all begin with, to 1. Layer 0 is the states, and always whole. A layer's clip begins when it gets
  /// weight; its events are not told.
  void setLayerWeight(int layer, float weight);

  /// Every event of the clips, in order. The method that an event names is called first, on the component of this
  /// object that has it; then the event is told here.
  Event<const ClipEvent&>& clipEvents() { return clipEvents_; }

 private:
  template <class, Phase>
  friend class PhaseList;
  DESCRIBED(Animator);
  static constexpr float atOnce = -1e30f, never = 1e30f;
  struct Part {
    Ref<Object> object;
    Pose rest;
    Placement* beneath;  // decides how the part rests, such as the interface's layout
  };
  struct Layer {
    float weight = 0, time = 0;
  };
  void created() override;
  void enabled() override;
  void disabled() override;
  void set(std::string_view name, float value);
  void advance(double seconds);
  void takeDueStep();
  void follow(const AnimatorController::Step& step);
  bool isDue(const AnimatorController::Step& step) const;
  void fireEvents(float from, float to);
  void call(const ClipEvent& event);
  void bind();
  void unbind();
  void settle(Object& object) override;
  void moved(Object& object, const glm::vec3& position) override;
  Placement*& beneath(const Object& object) override;
  void overlay(int state, const Layer& layer);
  void pose(int state, float time, float weight);

  std::string address_;  // of a controller, for prefabs
  std::shared_ptr<const AnimatorController> controller_;
  std::vector<float> values_;
  int state_ = 0, last_ = -1;
  float time_ = 0, lastTime_ = 0, fade_ = 0, faded_ = 0;
  float speed_ = 1;
  float quietUntil_ = atOnce;  // the state's time before which no step can be due, unless a value changes
  std::vector<Layer> layers_;
  std::vector<Part> parts_;
  std::vector<std::vector<int>> trackParts_;  // for each state, the part of each of its clip's tracks
  bool isStale_ = false;
  Event<const ClipEvent&> clipEvents_;
  struct KnownCall {
    const ClipEvent* event;
    Ref<Component> component;  // whose method it is
    BoundMethod method;
    std::size_t searched = 0;  // so many components in vain
  };
  std::vector<KnownCall> calls_;
};

}  // namespace ladle
