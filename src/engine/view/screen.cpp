#include "engine/view/screen.hpp"

#include <utility>

#include <glm/glm.hpp>

#include "engine/gpu/texture.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/paint/icons.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"

namespace ladle {

Screen::Screen(Content& content, Atlas& atlas, Icons& icons, WorldRenderer::Smoothing smoothing)
    : meshes_(std::make_unique<Meshes>(content)), icons_(icons), renderer_(smoothing), painter_(atlas, icons) {}
Screen::~Screen() = default;

void Screen::draw(Stage& stage, Interface& interface, const DrawTarget& target) {
  interface.paint(painter_);
  Scene* seen = nullptr;
  for (auto& scene : stage.scenes())
    if (!scene->isEnding() && scene->part<Presence>().isShown && Camera::of(*scene)) seen = scene.get();
  // A new scene is drawn once under what covers it: so its meshes and shaders are on the device when it appears.
  const bool isNew = std::exchange(seen_, seen) != seen;
  figures_ = {};
  if (isNew || !painter_.coversAll()) {
    frame_.clear();
    if (seen) look(*seen);
    renderer_.draw(frame_, target);
    figures_ = renderer_.figures();
  }
  painter_.draw(target);
}

void Screen::look(Scene& scene) {
  const Camera& camera = *Camera::of(scene);
  frame_.camera = {camera.object().position(), camera.object().rotation(), camera.reach()};
  auto& views = scene.part<Views>();
  // All icons first: one that is new may make its sheet grow, and a texture found before would be gone.
  for (SpriteView* sprite : views.sprites) lookOf(sprite->icon());
  for (ParticleView* particles : views.particles)
    if (particles->effect()) lookOf(particles->effect()->icon);
  frame_.light = views.light;
  for (LampView* lamp : views.lamps) {
    glm::vec3 place = lamp->object().position();
    frame_.light.lamps.push_back({{place.x, place.z}, lamp->size()});
  }
  for (MeshView* mesh : views.meshes) mesh->addTo(frame_.meshes, *meshes_);
  for (SpriteView* sprite : views.sprites) {
    auto picture = lookOf(sprite->icon());
    SpriteInstance& instance = frame_.sprites.emplace_back();
    instance.texture = picture.texture;
    instance.low = picture.low;
    instance.high = picture.high;
    instance.centre = sprite->object().position();
    instance.colour = sprite->colour();
    instance.face(frame_.camera, sprite->size() * glm::length(glm::vec3(sprite->object().matrix()[0])));
  }
  for (ParticleView* particles : views.particles) {
    const ParticleEffect* effect = particles->effect();
    if (!effect) continue;
    auto looks = lookOf(effect->icon);
    if (!effect->mesh.empty()) looks.mesh = meshes_->get(effect->mesh).get();
    particles->addTo(frame_, looks);
  }
}

ParticleEmitter::Looks Screen::lookOf(const std::string& icon) {
  if (icon.empty()) return {};
  const Image& image = icons_.find(icon);
  glm::vec4 part = image.coordinates();
  return {nullptr, &image.sheet->texture(), {part.x, part.y}, {part.z, part.w}};
}

}  // namespace ladle
