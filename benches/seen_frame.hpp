#pragma once
#include "app/host/host.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "game/universe/world_manager.hpp"

namespace ladle {

/// What the main thread does for a picture of the restaurant before the graphics device takes over.
class SeenFrame {
 public:
  explicit SeenFrame(Host& host) : host_(host), meshes_(host.content()) {}

  void look() {
    frame_.clear();
    if (!host_.activeWorld()) return;
    auto& views = host_.activeWorld()->WorldScene().part<Views>();
    for (MeshView* mesh : views.meshes) mesh->addTo(frame_.meshes, meshes_);
    for (ParticleView* particles : views.particles) particles->addTo(frame_, {});
  }
  std::size_t objects() const { return frame_.meshes.size(); }

 private:
  Host& host_;
  Meshes meshes_;
  WorldFrame frame_;
};

}  // namespace ladle
