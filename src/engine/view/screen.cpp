#include "engine/view/screen.hpp"

#include <glm/glm.hpp>

#include "engine/gpu/texture.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/paint/icons.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/view/mesh_view.hpp"

namespace ladle {

Screen::Screen(Content& content, Atlas& atlas, Icons& icons, WorldRenderer::Smoothing smoothing)
    : meshes_(std::make_unique<Meshes>(content)), icons_(icons), renderer_(smoothing), painter_(atlas, icons) {}
Screen::~Screen() = default;

void Screen::draw(Stage& stage, Interface& interface, const DrawTarget& target) {
  frame_.clear();
  Scene* seen = nullptr;
  for (auto& scene : stage.scenes())
    if (!scene->isEnding() && Camera::of(*scene)) seen = scene.get();
  if (seen) look(*seen);
  renderer_.draw(frame_, target);
  interface.paint(painter_);
  painter_.draw(target);
}

void Screen::look(Scene& scene) {
  const Camera& camera = *Camera::of(scene);
  frame_.camera = {camera.object().position(), camera.object().rotation(), camera.reach()};
  auto& views = scene.part<Views>();
  for (MeshView* mesh : views.meshes) mesh->addTo(frame_.meshes, *meshes_);
  for (SpriteView* sprite : views.sprites) {
    SpriteInstance& instance = frame_.sprites.emplace_back();
    instance.centre = sprite->object().position();
    instance.colour = sprite->colour();
    if (!sprite->icon().empty()) {
      const Image& image = icons_.find(sprite->icon());
      const Texture& texture = image.sheet->texture();
      glm::vec2 size(texture.size());
      instance.texture = &texture;
      instance.low = glm::vec2(image.part.x, image.part.y) / size;
      instance.high = glm::vec2(image.part.z, image.part.w) / size;
    }
    instance.face(frame_.camera, sprite->size());
  }
}

}  // namespace ladle
