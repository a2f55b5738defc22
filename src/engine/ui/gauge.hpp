#pragma once
#include "engine/ui/graphic.hpp"

namespace ladle {

namespace look {
struct Hue;
}

/// Shows how full something is. It can glide to a new share.
class Gauge : public Graphic {
 public:
  /// What the filled part is painted in.
  enum class Tone { Buy, Claim, Info, Alert, Boost, TooDear, Plain, Teal };
  friend ENUM(Tone, Buy, Claim, Info, Alert, Boost, TooDear, Plain, Teal);

  /// From 0 to 1.
  float share() const { return share_; }
  void setShare(float share);
  /// In so many seconds of real time; what is shown follows, the share is there at once.
  void glideTo(float share, double seconds);
  void setTone(Tone tone) { tone_ = tone; }

 protected:
  DESCRIBED(Gauge);
  float shownShare() const;
  const look::Hue& hue() const;

 private:
  float share_ = 0;
  Tone tone_ = Tone::Buy;
  float from_ = 0;
  double glideBegan_ = -1e9, glideSeconds_ = 0;
};

/// A bar that fills from the left.
class Bar final : public Gauge {
 public:
  /// Up to this share it is pale where it is not filled: what would come next.
  void setPreview(float share) { preview_ = share; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Bar);
  bool hasOutline_ = true;
  float preview_ = 0;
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
