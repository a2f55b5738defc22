#include "app/host/finger.hpp"

#include <algorithm>
#include <optional>

#include "app/host/host.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/scroller.hpp"
#include "kernel/clock.hpp"

namespace ladle {

bool isBeyondScrolling(Host& host, const Object& object) {
  const Rectangle* rectangle = Rectangle::of(object);
  if (!rectangle) return false;
  // All the places to which the lists that it lies in can take it, and the outermost one's window
  glm::vec2 low = Canvas::toScreen(object, rectangle->rect().middle()), high = low;
  std::optional<Rect> window;
  for (const Object* list = object.parent(); list; list = list->parent()) {
    const Scroller* scroller = list->get<Scroller>();
    if (!scroller || !Rectangle::of(*list)) continue;
    const Rect area = Rectangle::of(*list)->rect();
    const glm::vec2 corner = Canvas::toScreen(*list, area.corner);
    auto pixels = [&](glm::vec2 units) { return Canvas::toScreen(*list, area.corner + units) - corner; };
    const glm::vec2 behind = pixels(scroller->offset()), ahead = pixels(scroller->range()) - behind;
    low -= glm::vec2(ahead.x, behind.y);
    high += glm::vec2(behind.x, ahead.y);
    window = Rect{corner, pixels(area.size)}.common({{0, 0}, host.stage().screen()});
  }
  return window && Rect{low, high - low}.inset(-1).common(*window).isEmpty();
}

std::vector<Interface::Touchable> touchables(Host& host) {
  auto all = host.interface().touchables(), world = host.world().touchables();
  all.insert(all.end(), world.begin(), world.end());
  const Rect screen{{0, 0}, host.stage().screen()};
  std::erase_if(all, [&](auto& one) { return !screen.contains(one.corner + one.size / 2.f); });
  return all;
}

void pressAt(Host& host, glm::vec2 at, double seconds) {
  host.input().press(0, at);
  host.loop().frame();
  host.loop().run(seconds);
  host.input().release(0, at);
  host.loop().frame();
}

void dragAlong(Host& host, glm::vec2 from, glm::vec2 to, double seconds, double rest) {
  Loop& loop = host.loop();
  Input& input = host.input();
  input.press(0, from);
  loop.frame();
  double start = loop.clock().unscaledTime();
  for (double share = 0; share < 1;) {
    share = seconds > 0 ? std::min((loop.clock().unscaledTime() - start + 1.0 / 60) / seconds, 1.0) : 1;
    input.move(0, from + (to - from) * float(share));
    loop.frame();
  }
  if (rest > 0) loop.run(rest);
  input.release(0, to);
  loop.frame();
}

}  // namespace ladle
