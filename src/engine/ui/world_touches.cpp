/*
 * Picks the world component under a touch and sends it pressed, then tapped if the touch stayed a
 * tap, then released. The constructor ties read() to the input's changes; read() first sorts out
 * the free fingers, then follows the first touch, with pressed_ holding the component between
 * calls. find() and findNear() seek a target by casting rays from the scenes' cameras, and
 * isCovered() asks the interface whether a graphic lies in the way. touchables() lists targets by
 * the same tests.
 */
#include "engine/ui/world_touches.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/scene/camera.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/pointer.hpp"
#include "engine/world/box_collider.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle {
namespace {

Component* pressableAt(Object* object) {
  // Climbs from the collider's object through its parents, so the closest active Pressable wins.
  for (; object; object = object->parent())
    for (auto& component : object->components())
      if (component->isActive() && dynamic_cast<Pressable*>(component.get())) return component.get();
  return nullptr;
}

bool isInteractable(const Component& component) {
  return dynamic_cast<const Pressable&>(component).isInteractable();
}

void tell(const Ref<Component>& component, void (Pressable::*what)(const Pointer&), const Touch& touch) {
  if (!component) return;
  Pointer pointer{touch.finger, touch.position, touch.delta, touch.start, touch.startTime};
  // A handler that throws is reported here, so read() can still send released after a tapped that
  // failed.
  try {
    (dynamic_cast<Pressable&>(*component).*what)(pointer);
  } catch (...) {
    console::report(std::current_exception(), "touching \"" + component->object().path() + "\"");
  }
}

}  // namespace

WorldTouches::WorldTouches(Stage& stage, Input& input, Interface& interface)
    : stage_(stage), input_(input), interface_(interface) {
  touches_ = input.changed().add([this] { read(); });
}

Component* WorldTouches::find(glm::vec2 pixel) const {
  for (auto scene = stage_.scenes().rbegin(); scene != stage_.scenes().rend(); ++scene) {
    const Camera* camera = (*scene)->isEnding() ? nullptr : Camera::of(**scene);
    if (!camera || !(*scene)->part<Presence>().isShown) continue;
    // A hit that leads to no Pressable does not block: the next hit, then the next scene, is
    // tried.
    for (auto& hit : (*scene)->part<Colliders>().castAll(camera->ray(pixel)))
      if (Component* found = pressableAt(&hit.collider->object())) return found;
  }
  return nullptr;
}

Component* WorldTouches::findNear(glm::vec2 pixel) const {
  const glm::vec2 screen = stage_.screen();
  // On a screen of 1080 by 1920 the reach is about 39 pixels, so the rings lie at about 13, 26 and
  // 39, and the innermost is tried first.
  const float reach = std::min(screen.x, screen.y) * fingertip;
  constexpr int rings = 3, directions = 12;
  for (int i = 0; i < rings * directions; ++i) {
    const float angle = glm::two_pi<float>() / directions * float(i % directions);
    const glm::vec2 near =
        pixel + reach / rings * float(i / directions + 1) * glm::vec2(std::cos(angle), std::sin(angle));
    if (isCovered(near)) continue;
    Component* found = find(near);
    if (found && isInteractable(*found)) return found;
  }
  return nullptr;
}

void WorldTouches::lookThrough(const Canvas& canvas, bool isOpen) {
  // Erased in either case, so a canvas opened twice is still listed once.
  std::erase(open_, &canvas);
  if (isOpen) open_.push_back(&canvas);
}

bool WorldTouches::isCovered(glm::vec2 pixel) const {
  auto covers = [this](const Object* object) {
    const Canvas& canvas = Ref(object->getAbove<Canvas>())->root();
    return object->tag() != openTag && std::find(open_.begin(), open_.end(), &canvas) == open_.end();
  };
  auto hits = interface_.hits(pixel);
  return std::any_of(hits.begin(), hits.end(), covers);
}

bool WorldTouches::isBlocked(glm::vec2 pixel) const {
  // Stricter than isCovered(): a canvas opened by lookThrough() still blocks here.
  return std::ranges::any_of(interface_.hits(pixel), [](const Object* hit) { return hit->tag() != openTag; });
}

void WorldTouches::wheel(glm::vec2 pixel, float notches) {
  auto isSign = [](const Object* hit) { return Ref(hit->getAbove<Canvas>())->root().space() == Canvas::Space::World; };
  // front() is asked only after isBlocked() found a hit, so the list is not empty.
  if (notches != 0 && (!isBlocked(pixel) || isSign(interface_.hits(pixel).front()))) wheeled_(pixel, notches);
}

void WorldTouches::dropTaps() {
  interface_.letGoOfSigns();
  // With pressed_ emptied, the end of this touch finds nothing to tap.
  if (!input_.touches().empty()) tell(std::exchange(pressed_, {}), &Pressable::released, input_.touches().front());
}

void WorldTouches::read() {
  free_.clear();
  for (const Touch& touch : input_.touches()) {
    bool isHeld = interface_.holds(touch.finger);
    if (touch.phase == Touch::Phase::Began) {
      // An entry left by an earlier touch with the same number goes first. What is decided here
      // holds until that finger begins anew.
      std::erase(passing_, touch.finger);
      if (isHeld && !isBlocked(touch.position)) passing_.push_back(touch.finger);
    }
    if (!isHeld || std::ranges::count(passing_, touch.finger)) free_.push_back(touch);
  }

  if (input_.touches().empty()) return;
  Touch touch = input_.touches().front();
  bool isAlone = input_.touches().size() == 1;
  if (touch.phase == Touch::Phase::Began && isAlone) {
    if (isCovered(touch.position)) return;
    Component* component = find(touch.position);
    if (!component) component = findNear(touch.position);
    if (!component || !isInteractable(*component)) return;
    pressed_ = component;
    return tell(component, &Pressable::pressed, touch);
  }
  const Clock& clock = Loop::current().clock();
  // A frame of 0.3 seconds stretches the limit to 0.45; with one of 0.1 it stays at 0.25.
  const double longest = std::max(tapSeconds, 1.5 * clock.unscaledDelta());  // a frame may be longer than a tap
  const bool isShort = clock.unscaledTime() - touch.startTime < longest;
  bool isTap = isAlone && isShort && glm::distance(touch.position, touch.start) < tapPixels;
  // It may still become a tap, so wait. A second finger, too long a hold or too far a way goes on
  // below and releases without a tap.
  if (isTap && touch.isDown()) return;
  // Emptied before the handlers run, so one press is released once.
  Ref<Component> pressed = std::exchange(pressed_, {});
  if (isTap && touch.phase == Touch::Phase::Ended && !isCovered(touch.position)) {
    if (pressed) interface_.notePress(&pressed->object(), touch.start);
    tell(pressed, &Pressable::tapped, touch);
  }
  tell(pressed, &Pressable::released, touch);
}

std::vector<Interface::Touchable> WorldTouches::touchables() const {
  std::vector<Interface::Touchable> all;
  for (auto scene = stage_.scenes().rbegin(); scene != stage_.scenes().rend(); ++scene) {
    const Camera* camera = (*scene)->isEnding() ? nullptr : Camera::of(**scene);
    if (!camera) continue;
    for (BoxCollider* collider : (*scene)->getAll<BoxCollider>()) {
      Component* component = collider->isActive() ? pressableAt(&collider->object()) : nullptr;
      if (!component) continue;
      Bounds bounds = collider->bounds();
      glm::vec2 low(1e9f), high(-1e9f);
      // The three bits of i choose low or high for x, y and z, which gives the box's eight
      // corners.
      for (int i = 0; i < 8; ++i) {
        glm::vec3 corner(i & 1 ? bounds.low.x : bounds.high.x, i & 2 ? bounds.low.y : bounds.high.y,
                         i & 4 ? bounds.low.z : bounds.high.z);
        glm::vec2 seen = camera->toScreen(corner);
        low = glm::min(low, seen);
        high = glm::max(high, seen);
      }
      glm::vec2 middle = (low + high) / 2.f, screen = stage_.screen();
      bool isOnScreen = middle.x >= 0 && middle.y >= 0 && middle.x < screen.x && middle.y < screen.y;
      // find() must answer this very component at the middle, so a target hidden behind another,
      // or in a scene that is not shown, is left out.
      if (!isOnScreen || isCovered(middle) || find(middle) != component) continue;
      // An object with several colliders is listed once, with the first box that passed.
      bool isKnown = std::any_of(all.begin(), all.end(), [&](auto& one) { return one.object == &component->object(); });
      if (isKnown) continue;
      all.push_back({&component->object(), low, high - low, isInteractable(*component)});
    }
  }
  return all;
}

}  // namespace ladle
