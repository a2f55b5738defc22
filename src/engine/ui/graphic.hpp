#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle {

class Painter;
class Rectangle;
struct Rect;

/// Something that can be seen in the interface. Of an object's graphics the later ones lie above, and its children
/// above those.
class Graphic : public Component {
 public:
  /// The painter's origin is the object's own, and `room` the object's rectangle there.
  virtual void paint(Painter& painter, const Rect& room) = 0;

  /// What a player can read there, without tags.
  virtual std::string shownText() const { return {}; }

  /// Whether touches end here rather than at what lies behind. Being transparent does not matter.
  bool catchesTouches() const { return catchesTouches_; }

 protected:
  DESCRIBED(Graphic);
  bool catchesTouches_ = true;
};

/// Changes how its object and all below it are shown, as a button that gives way. Touches don't notice.
class Effect {
 public:
  virtual void apply(Painter& painter, const Rect& room) const = 0;

 protected:
  ~Effect() = default;
};

/// Shows and touches a part of the interface as one: fades it, switches it off.
class CanvasGroup final : public Component {
 public:
  float alpha() const { return alpha_; }
  void setAlpha(float alpha) { alpha_ = alpha; }
  bool isInteractable() const { return isInteractable_; }
  void setInteractable(bool interactable) { isInteractable_ = interactable; }
  bool blocksTouches() const { return blocksTouches_; }
  void setBlocksTouches(bool blocks) { blocksTouches_ = blocks; }
  bool ignoresGroupsAbove() const { return ignoresGroupsAbove_; }
  void setIgnoresGroupsAbove(bool ignores) { ignoresGroupsAbove_ = ignores; }

 private:
  DESCRIBED(CanvasGroup);
  float alpha_ = 1;
  bool isInteractable_ = true, blocksTouches_ = true, ignoresGroupsAbove_ = false;
};

/// Hides what its children show outside of its rectangle, and lets touches there pass.
class Mask final : public Component {
 public:
  /// Moves the mask's edges inwards: left, bottom, right, top.
  void setInsets(float left, float bottom, float right, float top);
  Rect area(const Rectangle& rectangle) const;
  float radius() const { return radius_; }

 private:
  DESCRIBED(Mask);
  float left_ = 0, bottom_ = 0, right_ = 0, top_ = 0, radius_ = 0;
};

}  // namespace ladle
