#pragma once
#include <optional>
#include <string>

#include "engine/scene/component.hpp"
#include "engine/sound/source.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Lets its object sound, for as long as that is active: a stove that sizzles, a knife whose clip events call play.
///
///   "SoundEmitter": {"sound": "sizzle", "group": "World", "loops": true, "playsAtOnce": true}
class SoundEmitter final : public Component {
 public:
  INJECT(SoundEmitter, (Mixer & mixer));

  /// From the beginning; nothing while the object is inactive.
  void play();
  void stop();
  /// For all else: its volume, place, pitch. There once the component has its dependencies.
  SoundSource& source() { return *source_; }

 private:
  DESCRIBED(SoundEmitter);
  void enabled() override;
  void disabled() override { stop(); }

  std::string sound_, group_;
  float volume_ = 1, pitch_ = 1;
  int priority_ = 0;
  bool loops_ = false, playsAtOnce_ = false;
  std::optional<SoundSource> source_;
};

}  // namespace ladle
