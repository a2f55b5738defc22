#pragma once

namespace ladle {

class Host;
class Window;

/// How the frames fall on a display's beats: evenly, or the picture stutters, and as near above the wanted rate as that
/// allows.
struct Rhythm {
  /// Rates a second; 0 for a display that does not tell.
  Rhythm(int display, int wanted);
  /// What is left to sleep after a frame that took so long, its wait for the display included. None where the display
  /// keeps the time, even if it told its rate wrongly.
  double rest(double taken) const;

  int beats;       // of the display, for each frame
  double seconds;  // of these
};

/// Keeps the frames to the display's rhythm, and rests while nobody can see the game.
class Pace {
 public:
  Pace(Host& host, Window& window) : host_(host), window_(window) {}

  void begin();
  /// The frame has been light so far, and there is time for work that can wait.
  bool hasTimeToSpare() const;
  void end() const;

 private:
  double taken() const;

  Host& host_;
  Window& window_;
  Rhythm rhythm_{0, 0};
  double began_ = 0, nextLook_ = 0;
};

}  // namespace ladle
