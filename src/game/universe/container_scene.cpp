/*
 * Builds a world's scene from a prefab, with its own container, and takes it down again. Install
 * leaves the objects inactive and the scene hidden, Start sets them going, and SetShown governs
 * visibility apart from that.
 */
#include "game/universe/container_scene.hpp"

#include <stdexcept>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "engine/world/path_walker.hpp"

namespace ladle::universe {

void ContainerScene::Install(Prefabs& prefabs, const std::string& name, const std::string& address, glm::vec3 centre) {
  // Checked before the scene opens, so a failure leaves none behind.
  if (!prefabs.resolved(address)) throw std::runtime_error("Couldn't find scene " + address);
  scene_ = stage_.open(name);
  // Must be set before the prefab is made, so that its components can be injected.
  scene_->setInjector([this](Component& component) { container_.inject(component); });
  scene_->part<Ground>().grid().setCentre(centre);
  SetShown(false);
  root_ = prefabs.make(address, *scene_, nullptr, [&](Object& root) {
    root.setActive(false);
    root.setPosition(root.position() + centre);
  });
  for (SceneInstaller* installer : scene_->getAll<SceneInstaller>()) container_.install(*installer);
}

void ContainerScene::Start() {
  // The container starts before the root's objects become active.
  container_.start();
  root_->setActive(true);
  scene_->part<Ground>().grid().scan();
}

void ContainerScene::SetShown(bool isShown) {
  if (scene_) scene_->part<Presence>().isShown = isShown;
}

void ContainerScene::Close() {
  container_.dispose();
  // There is no scene if Install threw early or never ran.
  if (scene_) stage_.close(*scene_);
}

}  // namespace ladle::universe
