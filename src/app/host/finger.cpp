#include "app/host/finger.hpp"

#include <algorithm>

#include "app/host/host.hpp"
#include "kernel/clock.hpp"

namespace ladle {

std::vector<Interface::Touchable> touchables(Host& host) {
  auto all = host.interface().touchables();
  auto world = host.world().touchables();
  all.insert(all.end(), world.begin(), world.end());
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
