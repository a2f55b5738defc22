#pragma once
#include <cstdint>
#include <memory>

#include <glm/vec2.hpp>

namespace ladle {

struct DrawTarget;
struct WorldFrame;

/// Draws frames of the world: equal meshes together, in the light of the sun, which throws shadows, and of lamps,
/// which don't; then faded ones and sprites from the back to the front. Needs an open Window, and every mesh it was
/// ever shown to stay alive.
class WorldRenderer {
 public:
  /// DoubleSize draws four times as many pixels and shrinks them: for still pictures, and for devices made of software,
  /// whose samples leave holes between triangles. Off has hard shadows too: a processor that draws alone needs a third
  /// of the time.
  enum class Smoothing { Off, Samples, DoubleSize };

  explicit WorldRenderer(Smoothing smoothing);
  ~WorldRenderer();
  WorldRenderer(const WorldRenderer&) = delete;

  /// Fills the whole target.
  void draw(const WorldFrame& frame, const DrawTarget& target);

  /// What the last frame took. Instances and triangles are counted without the pass for the shadows.
  struct Figures {
    int instances = 0, triangles = 0, drawCalls = 0;
  };
  const Figures& figures() const;

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace ladle
