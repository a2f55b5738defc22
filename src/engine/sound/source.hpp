#pragma once
#include <memory>

#include "engine/sound/speakers.hpp"

namespace ladle {

class Mixer;
class SoundClip;
class SoundGroup;

/// Plays one clip at a time. What it answers comes from the game's clock alone, so it is the same on a device without
/// sound. It counts unscaled time: sounds go on while the game is slowed or stopped.
/// Once the mixer is gone, it may only be stopped and destroyed.
class SoundSource {
 public:
  explicit SoundSource(Mixer& mixer);
  ~SoundSource();
  SoundSource(const SoundSource&) = delete;
  SoundSource& operator=(const SoundSource&) = delete;

  /// From where it was paused or put, else from the beginning. Without a clip it does nothing.
  void play();
  /// At once, and back to the beginning.
  void stop();
  void pause();
  /// Also true while the listener is paused.
  bool isPlaying() const;

  /// Seconds into the clip; 0 again at its end.
  double position() const;
  void setPosition(double seconds);

  const std::shared_ptr<const SoundClip>& clip() const { return clip_; }
  /// Stops the clip before.
  void setClip(std::shared_ptr<const SoundClip> clip);
  /// A factor: 1 is the clip as it is.
  float volume() const { return volume_; }
  void setVolume(float volume) { volume_ = volume < 0 ? 0 : volume; }
  /// A factor of the clip's speed, with what the last play() has made of it.
  float pitch() const { return pitch_ * bend_; }
  void setPitch(float pitch);
  /// Each play() is higher or lower by up to so many semitones, so that what repeats does not sound like a machine.
  void setDetune(float semitones) { detune_ = semitones; }
  bool loops() const { return loops_; }
  void setLoops(bool loops);
  /// Where it is heard through; nullptr: as it is.
  const SoundGroup* group() const { return group_; }
  void setGroup(const SoundGroup* group) { group_ = group; }

  /// When more sounds play than can be heard, those with the highest priority are, then the loudest, then the newest.
  /// The others go on unheard.
  int priority() const { return priority_; }
  void setPriority(int priority) { priority_ = priority; }
  /// Whether it is among those that can be heard, as of the last frame. For tests and tools.
  bool isHeard() const { return isHeard_; }
  /// Goes on while the listener is paused.
  bool ignoresPause() const { return ignoresPause_; }
  void setIgnoresPause(bool ignores);
  /// The id of the scene it belongs to, for Mixer::stopScene(); 0: none.
  int scene() const { return scene_; }
  void setScene(int id) { scene_ = id; }

 private:
  friend class Mixer;
  enum class State : unsigned char { Stopped, Playing, Paused };

  bool isMoving() const;
  double reached() const;
  /// From now on the position counts anew, whatever changes next.
  void settle();
  float loudness() const;

  Mixer& mixer_;
  std::shared_ptr<const SoundClip> clip_;
  const SoundGroup* group_ = nullptr;
  float volume_ = 1, pitch_ = 1, detune_ = 0, bend_ = 1;
  int priority_ = 0, scene_ = 0;
  bool loops_ = false, ignoresPause_ = false;

  State state_ = State::Stopped;
  double place_ = 0, since_ = 0;  // it was at this place at that time
  long order_ = 0;                // which play() of the mixer's it was

  // What the mixer makes of it.
  bool isHeard_ = false, isShot_ = false;
  int voice_ = 0;
  Voicing voicing_;
};

}  // namespace ladle
