#pragma once

namespace ladle::world {

/// A world that is open for a while only, such as an event's.
class IClosingWorld {
 public:
  virtual ~IClosingWorld() = default;
  /// It closes so soon that the player should pay for nothing that he needs time to use.
  virtual bool IsClosing() const = 0;
};

}  // namespace ladle::world
