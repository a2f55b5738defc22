#pragma once
#include <memory>
#include <optional>
#include <string>

#include <glm/vec2.hpp>

#include "engine/gpu/texture.hpp"

struct SDL_Window;

namespace ladle {

struct Picture;

/// The game's window and the graphics device behind it; or a picture off the screen, for machines without a display.
/// There is one at a time. Everything else in this folder needs it to be open; what still exists when it closes is
/// gone with it, and must be destroyed before another one opens.
class Window {
 public:
  enum class Kind { OnScreen, OffScreen };

  /// On the screen it has the size's shape, but no more than the desktop has room for.
  /// Throws std::runtime_error saying what is missing where there is no display or no OpenGL ES 3. The game can run on
  /// without drawing. A program whose first window was off the screen can't open one on it later.
  Window(const std::string& title, glm::ivec2 size, Kind kind);
  ~Window();
  Window(const Window&) = delete;

  /// Where a frame is drawn, with its size in pixels. Ask anew each frame: windows change their size, and on dense
  /// displays they have more pixels than the points that touches are told in.
  DrawTarget target();
  /// Pixels for each point of the window's own size.
  float density() const;
  /// Takes effect off the screen at once; on the screen the desktop may object.
  void resize(glm::ivec2 size);
  /// For the title bar and the desktop's list of programs.
  void setIcon(const Picture& icon);

  /// Shows what was drawn. On the screen this waits for the display's beat, where it keeps any.
  void present();
  /// Beats a second of the display that the window is on; 0 if nobody knows. Takes too long to be asked in every frame.
  int displayRate() const;
  /// So many beats of the display belong to each picture.
  void setBeats(int beats);

  bool isMinimised() const;
  /// The player's keys go here.
  bool hasFocus() const;
  /// Whether the screen stays bright and unlocked while nobody touches it.
  void keepAwake(bool isAwake);
  /// The display has ended, as when the player logs out. All that is left to do is to end as well.
  static bool isGone();

  Kind kind() const { return kind_; }
  /// The device's own name for itself, for logs.
  std::string deviceName() const;
  /// The processor draws, for want of a graphics device or of its driver.
  bool isSoftware() const;

 private:
  struct Closer {
    void operator()(SDL_Window* window) const;
    void operator()(void* context) const;
  };

  Kind kind_;
  std::unique_ptr<SDL_Window, Closer> window_;
  std::unique_ptr<void, Closer> context_;
  int beats_ = 1;
  std::optional<FrameBuffer> picture_;  ///< stands in for the window off the screen
};

}  // namespace ladle
