#pragma once
#include <deque>
#include <vector>

#include <glm/vec2.hpp>

#include "kernel/event.hpp"

namespace ladle {

class Loop;

/// A finger on the screen, in one frame. Positions are pixels from the bottom left corner.
struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
  int finger = 0;
  Phase phase = Phase::Began;
  glm::vec2 position{0}, delta{0};
  glm::vec2 start{0};
  double startTime = 0;  // unscaled
  bool isDown() const { return phase != Phase::Ended && phase != Phase::Cancelled; }
};

/// The fingers on the screen. The window tells what it hears, the driver what it plays; both go the same way. What
/// comes between two frames is read in the next one, and a finger changes its phase once a frame, so that the quickest
/// tap is seen to begin and to end. The mouse is finger 0.
class Input {
 public:
  explicit Input(Loop& loop);

  // From the device
  void press(int finger, const glm::vec2& position);
  void move(int finger, const glm::vec2& position);
  void release(int finger, const glm::vec2& position);
  void cancelAll();
  /// Two fingers around a point move apart (factor above 1) or together, over a few frames. They are this one and the
  /// next, which no device has.
  static constexpr int pinching = 100;
  void pinch(const glm::vec2& around, float factor);

  // For readers, in every phase of the frame
  const std::vector<Touch>& touches() const { return touches_; }
  bool isIdle() const { return touches_.empty() && coming_.empty(); }
  /// A finger did more since the last frame than this one could tell.
  bool isBehind() const { return !coming_.empty() && coming_.front().kind != Message::Kind::Wait; }
  /// After the touches of a frame are known.
  Event<>& changed() { return changed_; }

 private:
  struct Message {
    enum class Kind { Press, Move, Release, Cancel, Wait } kind;
    int finger;
    glm::vec2 position;
  };
  void read();
  bool take(const Message& message, std::vector<int>& settled);

  Loop& loop_;
  std::deque<Message> coming_;
  std::vector<Touch> touches_;
  Event<> changed_;
  Subscription phase_;
};

}  // namespace ladle
