#pragma once
#include <glm/vec2.hpp>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Rectangle;

/// Content that is larger than the rectangle it is seen through, and follows the finger. Let go, it glides on; pulled
/// beyond its ends, it springs back. What all scrolling views have in common.
///
/// Offsets count the units that have gone by since the content's upper left corner was to be seen: to the right and
/// down. A Mask beside it hides what lies outside, and a graphic catches the touches between the content's own ones.
class Scroller : public Component, public Draggable {
 public:
  virtual glm::vec2 offset() const = 0;
  /// At once; beyond the ends it is cut. What glided stands still.
  void setOffset(glm::vec2 offset);
  /// The largest offset.
  glm::vec2 range() const;
  /// The offset as a share of the range, 0 to 1.
  glm::vec2 share() const;
  void setShare(glm::vec2 share) { setOffset(share * range()); }

  /// In so many seconds of real time. A finger or another call ends it early.
  Tween scrollTo(glm::vec2 offset, double seconds);
  /// Whether scrollTo() is still at work.
  bool isScrolling() const { return scrolling_.isAlive(); }

  glm::vec2 velocity() const { return velocity_; }

  /// Whether a finger may move it, and whether the mouse's wheel may.
  void setDraggable(bool draggable) { isDraggable_ = draggable; }
  bool isDraggable() const { return isDraggable_; }
  void setScrollable(bool scrollable) { isScrollable_ = scrollable; }

  Event<>& dragStarted() { return dragStarted_; }
  /// Once in every frame in which it moved, whoever moved it.
  Event<>& scrolled() { return scrolled_; }

 protected:
  Scroller(bool isHorizontal, bool isVertical) : isHorizontal_(isHorizontal), isVertical_(isVertical) {}
  DESCRIBED(Scroller);
  virtual void move(glm::vec2 offset) = 0;
  virtual glm::vec2 contentSize() const = 0;
  /// To the offset that `target` answers, which may change on the way.
  Tween scrollTowards(std::function<glm::vec2()> target, double seconds);
  void update() override;

  bool isHorizontal_, isVertical_;

 private:
  bool caught(const Pointer& pointer) override;
  bool canDrag(const Pointer& pointer) const override;
  void dragBegan(const Pointer& pointer) override;
  void dragged(const Pointer& pointer) override;
  void dragEnded(const Pointer& pointer) override;
  bool wheeled(glm::vec2 by) override;
  void disabled() override;
  glm::vec2 axes() const { return {isHorizontal_, isVertical_}; }

  bool isDraggable_ = true, isScrollable_ = true;
  int finger_ = -1;        // that drags it
  glm::vec2 pulled_{0};    // where it would be without ends
  glm::vec2 velocity_{0};  // of the offset, a second
  glm::vec2 last_{0};      // the offset in the last frame
  Tween scrolling_;
  Event<> dragStarted_, scrolled_;
};

/// Scrolls an object below it: the first child, unless the data names another.
class ScrollView final : public Scroller {
 public:
  ScrollView() : Scroller(false, true) {}
  glm::vec2 offset() const override;

 private:
  DESCRIBED(ScrollView);
  Rectangle* content() const;
  void move(glm::vec2 offset) override;
  glm::vec2 contentSize() const override;
  Ref<Object> content_;
};

}  // namespace ladle
