#pragma once
#include <string_view>

#include <glm/vec2.hpp>

namespace ladle {

/// A finger in the interface. Positions are pixels from the bottom left corner of the screen.
struct Pointer {
  int finger = 0;
  glm::vec2 position{0}, delta{0}, start{0};
  double startTime = 0;  // unscaled seconds
};

/// A component that can be pressed. Every pressed() is followed by one released(); tapped() comes before that, when the
/// finger leaves the screen where it came down.
class Pressable {
 public:
  virtual bool isInteractable() const { return true; }
  virtual void pressed(const Pointer&) {}
  virtual void tapped(const Pointer&) {}
  virtual void released(const Pointer&) {}
  /// The name of what a tap sounds like, or none.
  virtual std::string_view sound() const { return {}; }

 protected:
  ~Pressable() = default;
};

/// A component that can be dragged; what was pressed within it is released then. Of several above each other the
/// nearest one that wants the finger gets it, when the finger has moved far enough to show where it goes.
class Draggable {
 public:
  /// A finger came down within it. True if that was all it meant, as when it stops a list that glides: nothing is
  /// pressed then.
  virtual bool caught(const Pointer&) { return false; }
  virtual bool canDrag(const Pointer&) const { return true; }
  virtual void dragBegan(const Pointer&) {}
  virtual void dragged(const Pointer&) = 0;
  virtual void dragEnded(const Pointer&) {}
  /// The mouse's wheel turned over it, by so many pixels to the right and up. False leaves it to others.
  virtual bool wheeled(glm::vec2) { return false; }

 protected:
  ~Draggable() = default;
};

}  // namespace ladle
