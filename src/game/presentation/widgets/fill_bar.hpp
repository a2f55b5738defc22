#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "foundation/forward.hpp"

namespace ladle::world::inline ui {

/// How a FillBar takes a value.
struct Filling {
  bool forceInstant = false;
  bool useParticles = true;
  bool max = false;                      // there is no more to come: a bar that would empty when full stays full
  bool overrideForceIfDisabled = false;  // it glides when it is next seen
};

/// Lets a Bar or Ring glide to whole numbers out of a maximum, shown in whole percent.
class FillBar final : public Component {
 public:
  /// Which way it glides. The other way it jumps, or, if it loops, runs over its top.
  enum class AnimationDirection { Increase, Decrease, Both };
  friend ENUM(AnimationDirection, Increase, Decrease, Both);

  void SetMaxValue(int maxValue) { maxValue_ = maxValue; }
  void SetValue(int value, Filling how = {});
  /// Called in every frame in which it rests at its value.
  Subscription RegisterToLoopComplete(std::function<void()> callback) { return atRest_.add(std::move(callback)); }

 private:
  DESCRIBED(FillBar);
  void enabled() override;
  void disabled() override { ShowParticles(false); }
  void update() override;
  float GetNormalized(int value);
  bool IsAgainstDirection(float change) const;
  void Glide(float distance);
  void SetSlider(float share);
  void ShowParticles(bool isShown);

  Ref<Gauge> slider_;
  bool instantFill_ = false, reversed_ = false, looping_ = false;
  AnimationDirection animDirection_ = AnimationDirection::Increase;
  float baseSpeed_ = 1;  // bars a second
  Curve speedByDistance_ = Curve::level(1);
  Ref<CanvasParticles> fillParticle_;  // they come while it moves
  bool forceIfDisabled_ = false;       // what it is given while inactive is there at once
  bool stopParticleOnEnable_ = false;
  int maxValue_ = 100;
  bool useMaxReachField_ = false;  // it empties when it is full
  bool debugabble_ = false;

  zeph::IZephLogger* logger_ = nullptr;
  float currentValue_ = 0;
  int targetValue_ = 0, loopsToComplete_ = 0;
  bool maxReached_ = false, isEmitting_ = false, hasComplained_ = false;
  Event<> atRest_;
  WANTS(FillBar, logger_);
};

/// A bar between what was and what comes next.
class ProgressArea final : public Component {
 public:
  void SetFill(int value, Filling how = {}) { fillBar_->SetValue(value, how); }
  void SetPrevious(std::string text);
  void SetNext(std::string text);
  void SetText(std::string previous, std::string next);
  void Set(int fillValue, std::string previous, std::string next);

 private:
  DESCRIBED(ProgressArea);
  Ref<FillBar> fillBar_;
  Ref<Label> previousText_, nextText_;
};

}  // namespace ladle::world::inline ui
