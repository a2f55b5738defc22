#pragma once
#include "engine/ui/graphic.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/event.hpp"

namespace ladle {

namespace look {
struct Hue;
}

/// A value between two ends and how full that looks. It can glide to a new value.
class Gauge : public Graphic {
 public:
  /// What the filled part is painted in.
  enum class Tone { Buy, Claim, Info, Alert, Boost, TooDear, Plain, Teal };
  friend ENUM(Tone, Buy, Claim, Info, Alert, Boost, TooDear, Plain, Teal);

  float value() const { return least_ + (most_ - least_) * share_; }
  /// The value as a share of the way from the least to the most.
  float share() const { return share_; }
  void setShare(float share);
  /// In so many seconds of real time; what is shown follows, the value is there at once.
  void glideTo(float share, double seconds);
  /// Told after every change, also one by code.
  Event<float>& changed() { return changed_; }
  void setTone(Tone tone) { tone_ = tone; }

 protected:
  DESCRIBED(Gauge);
  float shownShare() const;
  const look::Hue& hue() const;

 private:
  float least_ = 0, most_ = 1, share_ = 0;
  Tone tone_ = Tone::Buy;
  float from_ = 0;
  double glideBegan_ = -1e9, glideSeconds_ = 0;
  Event<float> changed_;
};

/// A bar that fills from the left.
class Bar : public Gauge {
 public:
  /// Up to this share it is pale where it is not filled: what would come next.
  void setPreview(float share) { preview_ = share; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Bar);
  bool hasOutline_ = true;
  float preview_ = 0;
};

/// A bar with a knob, which a finger moves.
class Slider final : public Bar, public Pressable, public Draggable {
 public:
  bool isInteractable() const override { return isInteractable_; }
  void setInteractable(bool interactable) { isInteractable_ = interactable; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Slider);
  void pressed(const Pointer& pointer) override { follow(pointer); }
  bool canDrag(const Pointer& pointer) const override;
  void dragged(const Pointer& pointer) override { follow(pointer); }
  void follow(const Pointer& pointer);
  bool isInteractable_ = true;
};

/// A ring that fills clockwise from the top.
class Ring final : public Gauge {
 public:
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Ring);
  float width_ = 12;
  bool hasTrack_ = true;
};

}  // namespace ladle
