/*
 * Turns paths and objects into presses and drags on the stage, and lets the game run between them.
 * A tap waits until its target can be touched and then presses the middle of it; the methods that
 * drag look again after each drag, since everything has moved. Waiting within a move goes through
 * wait, which throws WorldLeft once the active world is no longer the one that enterWorld noted,
 * so enterWorld has to come first. A move that cannot be made ends in a Mishap.
 */
#include "app/player/hands.hpp"

#include <algorithm>
#include <ranges>

#include <glm/common.hpp>

#include "app/host/finger.hpp"
#include "engine/scene/camera.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/recycling_list.hpp"
#include "engine/ui/scroller.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

constexpr double glance = 0.1, betweenTaps = 0.2, longestLoading = 90;  // seconds
constexpr int mostDrags = 12;

}  // namespace

// Looking

Object* Hands::uppermost() const {
  // Walked from the back, where the uppermost canvas is. Those without a Frame are passed over and
  // do not count as screens.
  const auto canvases = host_.interface().canvases();
  for (Canvas* canvas : canvases | std::views::reverse)
    if (canvas->object().get<Frame>()) return &canvas->object();
  return nullptr;
}

bool Hands::isUppermost(const std::string& screen) const {
  const Object* top = uppermost();
  // A screen that is still coming or going can be uppermost, but does not pass here until its
  // frame is open.
  return top && top->name() == screen && top->get<Frame>()->isOpen();
}

Object* Hands::shown(const std::string& path) const {
  const std::size_t slash = path.find('/');
  for (Canvas* canvas : host_.interface().canvases()) {
    Object& screen = canvas->object();
    // Only a root canvas can be the screen, so a nested canvas of the same name is not mistaken
    // for it. For "Menu/Panel/Close" this compares "Menu", and "Panel/Close" is looked up inside
    // it; a path without a slash means the screen itself.
    if (&canvas->root() != canvas || screen.name() != path.substr(0, slash)) continue;
    Object* found = slash == path.npos ? &screen : screen.find(path.substr(slash + 1));
    if (found && found->isActive()) return found;
  }
  return nullptr;
}

std::optional<glm::vec2> Hands::placeOf(const Object& object) const {
  // The first enabled touchable in the object or below it is taken, so a path may name a
  // container. A corner of (100, 40) and a size of (60, 20) give the place (130, 50).
  for (auto& one : touchables(host_))
    if (one.isEnabled && one.object->isWithin(object)) return one.corner + one.size / 2.f;
  return {};
}

// Touching

void Hands::tap(const std::string& path) {
  tapWhenThere(path, [&] { return shown(path); });
}

void Hands::tap(Object& object) {
  // The Ref becomes empty if the object is destroyed during the wait, so the search then finds
  // nothing instead of following a dead pointer.
  tapWhenThere(object.path(), [kept = Ref(object)] { return kept.get(); });
}

void Hands::tapWhenThere(const std::string& name, const std::function<const Object*()>& find) {
  std::optional<glm::vec2> place;
  expect("to reach " + name, [&] {
    const Object* object = find();
    // The assignment is meant: it keeps the place found by the very check that succeeds, so place
    // is filled once expect returns.
    return object && (place = placeOf(*object));
  });
  tapAt(*place / host_.stage().screen());
}

void Hands::tapAt(glm::vec2 share) {
  pressAt(host_, share * host_.stage().screen());
  wait(betweenTaps);
}

void Hands::drag(glm::vec2 from, glm::vec2 by) {
  dragAlong(host_, from, from + by, 0.25, 0.35);
  wait(glance);
}

void Hands::tapInTheWorld(Object& object) {
  const Ref kept(object);
  const std::string name = object.path();
  const glm::vec2 screen = host_.stage().screen(), middle = screen / 2.f, reach = screen * 0.4f;
  for (int drags = 0; kept && !uppermost() && drags < mostDrags; ++drags) {
    const Camera& camera = *Camera::of(object.scene());
    // He does not aim at what still glides by.
    const glm::vec2 before = camera.toScreen(object.position());
    // Two looks, one glance apart, tell whether the view rests: on a screen 1000 wide it must have
    // moved by less than 20.
    wait(glance);
    if (!kept) break;
    const glm::vec2 seen = camera.toScreen(object.position());
    if (glm::distance(before, seen) < screen.x / 50 && canTap(&object)) return tap(object);
    // A drag covers at most 0.4 of the screen each way and is centred on its middle, so the finger
    // stays on the screen. With a width of 1000 and the thing at 900, it goes from 700 to 300.
    const glm::vec2 way = glm::clamp(middle - seen, -reach, reach);
    if (glm::length(way) > screen.x / 10) drag(middle - way / 2.f, way);
  }
  throw Mishap("expected to bring " + name + " into view");
}

void Hands::tapInList(const std::string& path, int item, const std::string& part) {
  for (int drags = 0; drags < mostDrags; ++drags) {
    expect(path + " at rest", [&] {
      const RecyclingList* list = shown(path) ? shown(path)->get<RecyclingList>() : nullptr;
      return list && !list->isScrolling() && list->velocity() == glm::vec2(0);
    });
    const Object& window = *shown(path);
    const RecyclingList& list = *window.get<RecyclingList>();
    // Null while the list has no row for the item; the drag then goes by the item's number alone.
    Object* row = list.row(item);
    if (Object* wanted = row ? row->find(part) : nullptr; canTap(wanted)) return tap(*wanted);

    const Rect area = Rectangle::of(window)->rect();
    const glm::vec2 middle = Canvas::toScreen(window, area.middle());
    const float reach = (Canvas::toScreen(window, area.end()).y - middle.y) * 0.9f;
    const auto inSight = list.itemsInSight();
    if (inSight.empty()) break;
    // A known row is brought to the middle. Otherwise he drags a full reach, backwards if the item
    // comes before the first in sight and forwards if not.
    const float up = row ? middle.y - Canvas::toScreen(*row, Rectangle::of(*row)->rect().middle()).y
                         : (item < inSight.front() ? -reach : reach);
    const glm::vec2 way{0, std::clamp(up, -reach, reach)};
    // So short a drag would be taken for a tap.
    if (std::abs(way.y) > reach / 4 && canTap(&window))
      drag(middle - way / 2.f, way);
    else
      wait(2 * glance);
  }
  throw Mishap("expected to reach " + part + " in row " + toText(item) + " of " + path);
}

void Hands::tapInScrollView(const std::string& path) {
  const glm::vec2 screen = host_.stage().screen(), middle = screen / 2.f;
  for (int drags = 0; drags < mostDrags; ++drags) {
    // Kept outside the condition so that each check compares with the one before. The first check
    // has nothing to compare with and fails, so rest takes at least two.
    std::optional<float> height;  // a list also moves when it springs back from its end
    expect(path + " at rest", [&] {
      const Object* object = shown(path);
      if (!object || object->getAbove<ScrollView>()->isScrolling()) return false;
      const float now = Canvas::toScreen(*object, {0, 0}).y;
      const std::optional<float> before = std::exchange(height, now);
      return before && std::abs(now - *before) < 1;
    });
    const Object& wanted = *shown(path);
    if (canTap(&wanted)) return tap(path);
    const float up = middle.y - Canvas::toScreen(wanted, Rectangle::of(wanted)->rect().middle()).y;
    if (std::abs(up) < screen.y / 10) break;  // it is there, and something else is the matter
    const glm::vec2 way{0, std::clamp(up, -middle.y, middle.y)};
    drag(middle - way / 2.f, way);
  }
  // Still worth a last try: tap waits for the target itself, and throws the Mishap if it stays out
  // of reach.
  tap(path);
}

// Waiting

void Hands::wait(double seconds) {
  host_.loop().run(seconds);
  stayInWorld();
}

bool Hands::waitUntil(const std::function<bool()>& isSo, double seconds) {
  // The condition is tested before the time, so it may hold at once even with 0 seconds. With 0.25
  // seconds it is tested four times, with three glances between.
  for (double left = seconds; !isSo(); left -= glance) {
    if (left <= 0) return false;
    wait(glance);
  }
  return true;
}

void Hands::expect(const std::string& what, const std::function<bool()>& isSo, double seconds) {
  if (!waitUntil(isSo, seconds)) throw Mishap("expected " + what);
}

bool Hands::enterWorld() {
  // The loop is run directly, since wait would throw WorldLeft while no world is there.
  for (double left = longestLoading; !host_.isPlaying() && left > 0; left -= glance) host_.loop().run(glance);
  world_ = host_.activeWorld();
  return host_.isPlaying();
}

void Hands::stayInWorld() const {
  if (!world_ || world_.get() != host_.activeWorld()) throw WorldLeft();
}

}  // namespace ladle::player
