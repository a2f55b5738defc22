#pragma once
#include <vector>

namespace ladle {

class Canvas;
class Scene;

/// The canvases of a scene, inactive ones included: a part of it.
struct Canvases {
  explicit Canvases(Scene&) {}
  std::vector<Canvas*> all;
};

}  // namespace ladle
