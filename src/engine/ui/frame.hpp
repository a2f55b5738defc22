#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {

class Mixer;

/// What a screen stands in: it comes and goes with motion and sound, and hears when the player wants it gone. It lies
/// beside the screen's Canvas and a CanvasGroup; the prefabs in screens/kit/ have all three. How each part moves is
/// told by the Entrance on it.
///
/// It opens whenever its object is switched on, above the other screens of its order. Nothing in it can be pressed
/// while it moves. It counts unscaled time.
class Frame final : public Component {
 public:
  /// Of the awning or the ribbon.
  enum class Hue { Red, Gold, Violet, Teal, Blue };
  friend ENUM(Hue, Red, Gold, Violet, Teal, Blue);
  enum class Sound { Play, Mute };

  /// Both turn round a frame that is on its way, and change nothing where it goes the right way already. They answer
  /// true once it has arrived, and false if it was turned round or switched off by somebody else before that.
  Task<bool> open(Sound sound = Sound::Play);
  /// Switches the object off at the end.
  Task<bool> close(Sound sound = Sound::Play);
  /// Also while it still comes; no longer when it goes.
  bool isOpen() const { return state_ == State::Opening || state_ == State::Open; }
  /// How far it has come, evenly in time: 0 is gone, 1 is there.
  float way() const { return way_; }
  /// One that is coming is there at once. Its `skipButton`, if it has one, is only there meanwhile.
  void skip();

  /// The player has tapped the close button or the backdrop. Whoever listens decides what comes of it; while nobody
  /// does, the frame closes.
  Event<>& dismissed() { return dismissed_; }
  void dismiss();
  /// One that is not hides its close button, and ignores taps on its backdrop.
  void setDismissible(bool dismissible);
  /// None while it is not.
  const Object* closeButton() const { return isDismissible_ ? closeButton_.get() : nullptr; }

  Hue hue() const { return hue_; }
  void setHue(Hue hue) { hue_ = hue; }

 private:
  enum class State { Closed, Opening, Open, Closing };
  DESCRIBED(Frame);
  void created() override { setDismissible(isDismissible_); }
  void enabled() override;
  void update() override;
  void disabled() override;
  void setOut(State state);
  void enter(State state);
  Task<bool> arrival();

  Hue hue_ = Hue::Red;
  bool isDismissible_ = true;
  Ref<Object> closeButton_, skipButton_;
  float openSeconds_ = 0.22f, closeSeconds_ = 0.14f;
  std::string openSound_, closeSound_;

  Mixer* mixer_ = nullptr;
  State state_ = State::Closed;
  float way_ = 0;
  int journey_ = 0;          // grows each time it sets out or is stopped on its way
  bool isSoundDue_ = false;  // played with the first step, so a screen that is made and hidden at once stays silent
  Event<> dismissed_;
  WANTS(Frame, maybe(mixer_));
};

}  // namespace ladle
