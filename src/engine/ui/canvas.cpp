/*
 * Fits root canvases to the screen and converts points between pixels and the spaces of objects on
 * a canvas. Both conversions use the frame of the outermost canvas and then the objects' matrices,
 * so nested canvases need no frames of their own. A canvas is in the scene's list from attached()
 * to detached(), and raise() changes nothing but its place there.
 */
#include "engine/ui/canvas.hpp"

#include <algorithm>

#include <glm/glm.hpp>

#include "engine/scene/camera.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvases.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle {
namespace {
constexpr glm::vec2 smallest{1080, 1920};
}

FIELDS(Canvas, space_, order_)

float Canvas::scaleOn(glm::vec2 screen) {
  // The smaller ratio wins, so neither side falls short: 1536 by 2048 pixels give 1.42 and 1.07,
  // and the canvas becomes 1440 by 1920 units. The lower limit of 0.01 keeps fit() and toLocal()
  // from dividing by 0 on a screen without size.
  glm::vec2 fits = screen / smallest;
  return std::max(std::min(fits.x, fits.y), 0.01f);
}

const Canvas& Canvas::root() const {
  const Canvas* outermost = this;
  for (const Object* above = object().parent(); above; above = above->parent())
    if (const Canvas* canvas = above->get<Canvas>()) outermost = canvas;
  return *outermost;
}

void Canvas::attached() {
  // fit() needs the rectangle, so it has to be there first.
  if (!object().get<Rectangle>()) object().add<Rectangle>();
  scene().part<Canvases>().all.push_back(this);
  fit();
}

void Canvas::detached() {
  std::erase(scene().part<Canvases>().all, this);
}

void Canvas::raise() {
  auto& all = scene().part<Canvases>().all;
  // Only a canvas found in the list goes to its end, so a detached one does not come back in.
  if (std::erase(all, this)) all.push_back(this);
}

/// A screen's canvas covers the screen, with its origin in the middle; one inside another is an ordinary rectangle.
void Canvas::fit() {
  if (space_ == Space::World || &root() != this) return;
  glm::vec2 screen = scene().screen();
  Rectangle& room = need<Rectangle>(object());
  room.setSizeDelta(screen / scaleOn(screen));
}

Canvas::Frame Canvas::frame() const {
  glm::vec2 screen = scene().screen();
  if (space_ == Space::Screen) return {screen / 2.f, scaleOn(screen)};
  const Camera* camera = Camera::of(scene());
  // Without a camera the canvas lies far off the screen, and a scale of 1 still lets toLocal()
  // divide.
  if (!camera) return {{-1e6f, -1e6f}, 1};
  return {camera->toScreen(object().position()),
          camera->pixelsPerUnit() * glm::length(glm::vec3(object().matrix()[0]))};
}

glm::vec2 Canvas::toLocal(const Object& object, glm::vec2 pixel) {
  const Canvas* canvas = object.getAbove<Canvas>();
  if (!canvas) return pixel;
  const Canvas& root = canvas->root();
  Frame frame = root.frame();
  glm::vec2 point = (pixel - frame.middle) / frame.scale;
  // Read from the right: the point goes from the root's space to the world, then into the
  // object's.
  return glm::vec2(glm::inverse(object.matrix()) * root.object().matrix() * glm::vec4(point, 0, 1));
}

glm::vec2 Canvas::toScreen(const Object& object, glm::vec2 local) {
  const Canvas* canvas = object.getAbove<Canvas>();
  if (!canvas) return local;
  const Canvas& root = canvas->root();
  Frame frame = root.frame();
  glm::vec2 point(glm::inverse(root.object().matrix()) * object.matrix() * glm::vec4(local, 0, 1));
  return frame.middle + point * frame.scale;
}

}  // namespace ladle
