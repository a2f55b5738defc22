#pragma once
#include <memory>

#include "engine/gpu/world_frame.hpp"
#include "engine/gpu/world_renderer.hpp"
#include "engine/paint/painter.hpp"
#include "engine/particles/particle_emitter.hpp"

namespace ladle {

class Content;
class Icons;
class Interface;
class Meshes;
class Scene;
class Stage;

/// Draws what a player sees: the world through the uppermost scene's camera, then the interface over it. Needs an open
/// Window.
class Screen {
 public:
  Screen(Content& content, Atlas& atlas, Icons& icons, WorldRenderer::Smoothing smoothing);
  ~Screen();

  void draw(Stage& stage, Interface& interface, const DrawTarget& target);

  /// Zero while the interface covers the world, which is not drawn then.
  const WorldRenderer::Figures& figures() const { return figures_; }
  Painter& painter() { return painter_; }

 private:
  void look(Scene& scene);
  ParticleEmitter::Looks lookOf(const std::string& icon);

  std::unique_ptr<Meshes> meshes_;
  Icons& icons_;
  WorldRenderer renderer_;
  Painter painter_;
  WorldFrame frame_;
  WorldRenderer::Figures figures_;
  const Scene* seen_ = nullptr;  ///< in the last frame; it may be gone
};

}  // namespace ladle
