#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/speakers.hpp"

namespace ladle {

class Clock;
class Content;
class SoundSource;

/// Volumes in decibels: 0 leaves a sound as it is, -6 halves it, -80 and below is silence.
float toFactor(float decibels);

/// Sounds that are turned up and down together, with those of the groups below.
class SoundGroup {
 public:
  SoundGroup(std::string name, const SoundGroup* parent, float volume);

  const std::string& name() const { return name_; }
  const SoundGroup* parent() const { return parent_; }
  float volume() const { return volume_; }
  void setVolume(float decibels);
  /// What all the groups above leave of a sound, as a factor.
  float factor() const;
  /// Hertz: the lowest of its own and those above.
  float lowPass() const;

 private:
  friend class Mixer;
  std::string name_;
  const SoundGroup* parent_;
  float volume_, own_;
  float lowPass_ = Voicing::open;
  float share_ = 1, shareFrom_ = 1, shareTo_ = 1;  // factors: what the snapshots leave of it
};

/// How a single sound is played; SoundSource tells what these mean.
struct Shot {
  const SoundGroup* group = nullptr;  // none: the default group
  float volume = 1, pitch = 1;
  int priority = 0;
  int scene = 0;
  bool ignoresPause = false;
};

/// All that can be heard. Without speakers everything goes on as if there were some; they may also come and go.
class Mixer {
 public:
  /// Groups are those of the content's "mixer.json". Speakers are looked for by calling `open`: &Speakers::open for the
  /// device's own, nothing for silence. Clock and content must outlive the mixer.
  Mixer(Clock& clock, Content& content, std::function<std::unique_ptr<Speakers>()> open = {});
  ~Mixer();

  /// nullptr when there is none of that name. Groups last as long as the mixer.
  SoundGroup* group(std::string_view name) const;
  /// For sounds that name none; nullptr when there is no such group.
  const SoundGroup* defaultGroup() const { return defaultGroup_; }
  /// The volume (decibels) or low-pass (hertz) that has this name; none when there is no such parameter.
  std::optional<float> parameter(std::string_view name) const;
  /// What it was at the start.
  std::optional<float> initialParameter(std::string_view name) const;
  /// False when there is no such parameter.
  bool setParameter(std::string_view name, float value);
  /// All parameters, and the balance, are as they were at the start.
  void reset();
  /// Fades from the present balance to a snapshot's, in unscaled seconds. False when there is no such snapshot.
  bool fadeToSnapshot(std::string_view name, double seconds);

  /// The game's sounds by name: "tap" is sounds/tap.wav in the content. nullptr when there is none, which the console
  /// tells once.
  std::shared_ptr<const SoundClip> clip(std::string_view name);

  /// Plays a clip once, and forgets it. The same clip twice in a frame is heard once; the oldest ends when a clip is
  /// heard too many times at once.
  void play(std::shared_ptr<const SoundClip> clip, const Shot& how = {});
  void play(std::string_view name, const Shot& how = {}) { play(clip(name), how); }

  void stopAll();
  void stopScene(int id);
  /// Its sounds go on unheard.
  void setSceneMuted(int id, bool isMuted);

  /// Sources stand still, except those that ignore it.
  bool isPaused() const { return isPaused_; }
  void setPaused(bool isPaused);
  /// While the game is out of sight and runs no frames.
  void setResting(bool isResting);

  /// Once a frame, when all else has moved: the speakers follow what changed.
  void update();

 private:
  friend class SoundSource;
  struct Parameter {
    std::string name;
    SoundGroup* group;
    bool isLowPass;
    float initial;
  };

  void stopIf(const std::function<bool(const SoundSource&)>& condition);
  void forget(SoundSource& source);
  void followDevice();
  void fade();
  void choose();
  void dropEchoes();
  void hear(SoundSource& source);
  void silence(SoundSource& source, Speakers::Ending ending);

  Clock& clock_;
  Content& content_;
  std::map<std::string, std::shared_ptr<const SoundClip>, std::less<>> clips_;
  std::vector<std::unique_ptr<SoundGroup>> groups_;
  const SoundGroup* defaultGroup_ = nullptr;
  std::vector<Parameter> parameters_;
  std::map<std::string, std::map<std::string, float>, std::less<>> snapshots_;
  std::string firstSnapshot_;
  double fadeStart_ = 0, fadeSeconds_ = 0;
  std::vector<SoundSource*> playing_;  // paused ones too
  std::vector<SoundSource*> wanted_;   // kept for its memory
  std::vector<std::unique_ptr<SoundSource>> shots_;
  std::vector<int> mutedScenes_;
  std::size_t voices_;
  long plays_ = 0;
  bool isPaused_ = false, isResting_ = false;

  std::function<std::unique_ptr<Speakers>()> open_;
  std::unique_ptr<Speakers> speakers_;
  int lastVoice_ = 0;
  bool isReady_ = false, isSilenceTold_ = false;
  double nextLook_ = 0, patience_ = 1;  // seconds of unscaled time
};

}  // namespace ladle
