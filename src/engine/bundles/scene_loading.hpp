#pragma once
#include <string>
#include <string_view>

namespace ladle {

class Prefabs;
class Scene;
class Stage;

/// Whether a new scene takes the place of all others or stands beside them.
enum class SceneLoadMode { Single, Additive };

/// A scene that is being loaded; its id is there when it is done, and 0 when that failed.
struct SceneLoading {
  bool isDone = false;
  float progress = 0;
  int scene = 0;
};

/// Opens a scene of that name, with the prefab in this file in it.
Scene& openScene(Stage& stage, Prefabs& prefabs, std::string name, std::string_view file, SceneLoadMode mode);

}  // namespace ladle
