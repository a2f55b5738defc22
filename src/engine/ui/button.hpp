#pragma once
#include <string>

#include "engine/scene/call.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// How things give way under a finger and spring back.
class PressMotion {
 public:
  void press();
  void release();
  float scale() const;

 private:
  double pressed_ = -1e9, released_ = -1e9;  // unscaled seconds
};

/// Can be pressed in all of its rectangle, also where it shows nothing. Looks grey while it is switched off.
class Button final : public Graphic, public Pressable, public Effect {
 public:
  Event<>& clicked() { return clicked_; }
  /// True when a finger comes down on it; false when that leaves or begins to drag, which is after its click.
  Event<bool>& held() { return held_; }
  /// As if a player had pressed it, also while it is switched off.
  void click();

  bool isInteractable() const override { return isInteractable_; }
  void setInteractable(bool interactable) { isInteractable_ = interactable; }
  std::string_view sound() const override { return sound_; }

  void paint(Painter&, const Rect&) override {}
  void apply(Painter& painter, const Rect& room) const override;

 private:
  DESCRIBED(Button);
  void pressed(const Pointer&) override;
  void released(const Pointer&) override;
  void tapped(const Pointer&) override { click(); }

  bool isInteractable_ = true, turnsGrey_ = true;
  std::string sound_ = "button";
  Call call_;
  PressMotion motion_;
  Event<> clicked_;
  Event<bool> held_;
};

/// A switch that is on or off. It paints a sliding knob, unless it has a mark: an object that is shown while it is on.
class Toggle final : public Graphic, public Pressable, public Effect {
 public:
  bool isOn() const { return isOn_; }
  void setOn(bool on);
  /// Without telling anybody.
  void setQuietly(bool on);
  Event<bool>& changed() { return changed_; }

  bool isInteractable() const override { return isInteractable_; }
  void setInteractable(bool interactable) { isInteractable_ = interactable; }
  std::string_view sound() const override { return "tap"; }

  void paint(Painter& painter, const Rect& room) override;
  void apply(Painter& painter, const Rect& room) const override;

 private:
  DESCRIBED(Toggle);
  void created() override;
  void pressed(const Pointer&) override { motion_.press(); }
  void released(const Pointer&) override { motion_.release(); }
  void tapped(const Pointer&) override { setOn(!isOn_); }

  bool isOn_ = false, isInteractable_ = true;
  Ref<Object> mark_, offMark_;
  Call call_;  // with whether it is on, unless the data gives something else
  PressMotion motion_;
  double turned_ = -1e9;
  Event<bool> changed_;
};

}  // namespace ladle
