#include "game/universe/ui/universe_scene_installer.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"

namespace ladle::universe {
namespace {

struct SceneStart final : IInitializable {
  INJECTED(SceneStart, (Ref<Object> root)) : root(std::move(root)) {}
  void Initialize() override { root->setActive(true); }
  Ref<Object> root;
};

}  // namespace

void UniverseSceneInstaller::Install(Container& container) {
  Scene& scene = stage_.open("Universe");
  scene.setInjector([&container](Component& component) { container.inject(component); });
  Object& root = prefabs_.make("scenes/universe.json", scene);
  for (SceneInstaller* installer : scene.getAll<SceneInstaller>()) container.install(*installer);
  container.bind<SceneStart>().given(Ref(root)).asInterfaces().atStart();
}

}  // namespace ladle::universe
