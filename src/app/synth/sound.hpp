#pragma once
#include <map>
#include <string>
#include <vector>

#include "app/synth/layer.hpp"
#include "app/synth/signal.hpp"

namespace ladle::synth {

/// Something that is played: what it is made of, and when it is struck.
struct Track {
  std::vector<Layer> layers;
  float volume = 0;  // decibels
  float pan = 0;     // -1 left, 1 right

  /// Words with blanks between, one step each: "C4" a note, "C4+E4" several, "." silence, "-" the note before goes on.
  /// "!" behind a note plays it louder, "?" softer. "|" may part bars. Any other word is a phrase that stands for more.
  std::string notes = "A4";
  std::map<std::string, std::string> phrases;
  /// Every second step comes later by this part of a step.
  float swing = 0;
  /// 1: as a relaxed player would, up to 12 ms early or late and 3 dB softer or louder. 0: to the point.
  float loose = 0;

  DESCRIBED(Track);
};

/// A sound as its text file describes it. Most are a single track; a tune has more.
struct Sound : Track {
  std::vector<Track> tracks;
  float step = 0.25f;  // seconds

  /// Decibels that the ear takes its loudest moment for. Quieter if samples would not fit otherwise.
  float loudness = -20;
  int rate = 48000;
  /// So many seconds, played in a circle: what rings past the end is heard at the start. 0: played once.
  float loop = 0;
  /// Decibels of a small room's echo against the sound itself, and how long it lasts. -80: none.
  float room = -80;
  float roomTime = 0.5f;

  DESCRIBED(Sound);
};

/// Throws std::runtime_error when the description makes no sense. The same description gives the same samples.
Signal render(const Sound& sound);

}  // namespace ladle::synth
