#pragma once
#include <functional>
#include <vector>

#include "engine/scene/object.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Canvas;
class Input;
class Painter;
class Stage;

/// All canvases of all scenes: paints them in their order and brings touches to what lies under them.
class Interface {
 public:
  Interface(Stage& stage, Input& input);
  Interface(const Interface&) = delete;
  Interface& operator=(const Interface&) = delete;

  /// The active ones, the lowest first.
  std::vector<Canvas*> canvases() const;
  void paint(Painter& painter);

  /// All that catches touches at a point of the screen, the uppermost first.
  std::vector<Object*> hits(glm::vec2 pixel) const;
  /// Whether the finger came down on the interface, so that the world behind should leave it alone; still true in the
  /// frame in which it goes up. One that came down on a sign in the world is let go as soon as it drags.
  bool holds(int finger) const;
  /// Leaves the fingers on signs in the world to that, since they have turned out to mean the view.
  void letGoOfSigns();

  /// Who taps twice means what he saw, not what has opened under his finger since. So for 0.6 seconds after the finger
  /// has left this, nothing else of the interface can be pressed on that spot. The world's things are noted here too.
  void notePress(Object* pressed, glm::vec2 pixel);

  /// A player tapped something: the place to make all buttons sound.
  Event<Component&>& tapped() { return tapped_; }
  /// For the mouse's wheel, in pixels to the right and up. False where nothing under it can scroll.
  bool wheel(glm::vec2 pixel, glm::vec2 by);

  /// What a player could press now, uppermost canvas first.
  struct Touchable {
    Object* object;
    glm::vec2 corner, size;  // on the screen
    bool isEnabled;
  };
  std::vector<Touchable> touchables() const;

 private:
  struct Held {
    Pointer pointer;
    Ref<Object> target;
    Ref<Component> pressed, dragged;
    bool isDragging = false, isLeftToWorld = false, isPress = false;
  };
  struct Press {
    double end;
    glm::vec2 pixel;
    Ref<Object> object;  // it may be gone by now
  };
  void readTouches();
  void begin(Held& held);
  void move(Held& held);
  void end(Held& held, bool isCancelled);
  bool isViewPinched() const;
  bool isBeyondTremble(glm::vec2 start, glm::vec2 position) const;
  bool isMeantForAnother(const Object& found, glm::vec2 pixel) const;

  Stage& stage_;
  Input& input_;
  std::vector<Held> held_;
  std::vector<Press> recent_;
  std::vector<int> ended_;  // fingers that went up in this frame
  Event<Component&> tapped_;
  Subscription touches_;
};

}  // namespace ladle
