/*
 * Makes a scene from a prefab file; in Single mode closeAll() comes before open(), or it would
 * close the new scene too.
 */
#include "engine/bundles/scene_loading.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"

namespace ladle {

Scene& openScene(Stage& stage, Prefabs& prefabs, std::string name, std::string_view file, SceneLoadMode mode) {
  if (mode == SceneLoadMode::Single) stage.closeAll();
  Scene& scene = stage.open(std::move(name));
  prefabs.make(file, scene);
  return scene;
}

}  // namespace ladle
