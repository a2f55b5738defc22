#pragma once
#include <memory>
#include <vector>

namespace ladle {

class SoundClip;

/// How a clip is heard: volume and pitch are factors.
struct Voicing {
  float volume = 1, pitch = 1;
  bool loops = false;
  /// What is higher than so many hertz is muffled.
  float lowPass = open;
  static constexpr float open = 22000;
  bool operator==(const Voicing&) const = default;
};

/// Plays clips on the device. The Mixer uses it; nobody else needs to. It lasts as long as the device does: when that
/// is gone, another Speakers is opened.
class Speakers {
 public:
  /// The device's own. They are looked for and served on another thread, so no call ever waits for the device.
  static std::unique_ptr<Speakers> open();
  /// What would be heard is fetched with render(): for tests and recordings. One Speakers at a time.
  static std::unique_ptr<Speakers> toMemory();
  static constexpr int memoryRate = 48000;  // samples a second on each side

  virtual ~Speakers() = default;
  /// Once gone, it stays so. Nothing below may be called before it is ready.
  enum class State { Opening, Ready, Gone };
  virtual State state() = 0;

  /// Starts so many seconds into the clip. The caller numbers the voices.
  virtual void start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) = 0;
  virtual void change(int voice, const Voicing& how) = 0;
  /// A voice that is cut falls silent within a few milliseconds, without a click; one that rings out plays what is left
  /// of its clip.
  enum class Ending { Cut, RingOut };
  virtual void end(int voice, Ending ending) = 0;

  /// All stands still while the game is out of sight.
  virtual void setResting(bool isResting) = 0;
  /// Once a frame: what was asked for since the last time happens now.
  virtual void update() = 0;
  /// The next seconds, left and right in turn. Nothing where a device plays them.
  virtual std::vector<float> render(double seconds) = 0;
};

}  // namespace ladle
