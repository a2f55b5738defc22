#pragma once
#include <memory>
#include <vector>

namespace ladle {

class SoundClip;

/// How a clip is heard: volume and pitch are factors.
struct Voicing {
  float volume = 1, pitch = 1;
  bool loops = false;
  bool operator==(const Voicing&) const = default;
};

/// Plays clips on the device. The Mixer uses it; nobody else needs to. It lasts as long as the device does: when that
/// is gone, another Speakers is opened.
class Speakers {
 public:
  /// Looks for the device on another thread, since that can take a second.
  static std::unique_ptr<Speakers> open();
  /// What would be heard is fetched with render(): for tests and recordings. One Speakers at a time.
  static std::unique_ptr<Speakers> toMemory();

  virtual ~Speakers() = default;
  /// Once gone, it stays so. Nothing below may be called before it is ready.
  enum class State { Opening, Ready, Gone };
  virtual State state() = 0;

  /// Starts so many seconds into the clip and returns the voice's number; 0 while a long clip is still being read, and
  /// when the device can do no more: ask again.
  virtual int start(const std::shared_ptr<const SoundClip>& clip, double position, const Voicing& how) = 0;
  virtual void change(int voice, const Voicing& how) = 0;
  /// The number is free again after this. A voice that is cut falls silent within a few milliseconds, without a click;
  /// one that rings out plays what is left of its clip.
  enum class Ending { Cut, RingOut };
  virtual void end(int voice, Ending ending) = 0;

  /// All stands still while the game is out of sight.
  virtual void setResting(bool isResting) = 0;
  /// Once a frame.
  virtual void update() = 0;
  /// The next seconds, left and right in turn. Nothing where a device plays them.
  virtual std::vector<float> render(double seconds) = 0;
};

}  // namespace ladle
