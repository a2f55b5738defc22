#include "engine/ui/interface.hpp"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <ranges>
#include <tuple>
#include <typeinfo>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/input/input.hpp"
#include "engine/paint/painter.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/canvases.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle {
namespace {

constexpr float dragBegins = 24;  // canvas units that a finger may tremble
constexpr double secondTap = 0.6;

/// dynamic_cast, for what each component is asked in every frame: it looks through a class's bases once, and remembers.
template <class Role>
Role* roleOf(Component& component) {
  struct Answer {
    const std::type_info* type = nullptr;
    std::optional<std::ptrdiff_t> offset;  // of the role within such a component
  };
  static std::array<Answer, 256> answers;
  const std::type_info& type = typeid(component);
  Answer& answer = answers[reinterpret_cast<std::uintptr_t>(&type) / alignof(std::max_align_t) % answers.size()];
  auto* begin = reinterpret_cast<std::byte*>(&component);
  if (answer.type != &type) {
    auto* role = dynamic_cast<Role*>(&component);
    answer = {&type, {}};
    if (role) answer.offset = reinterpret_cast<std::byte*>(role) - begin;
  }
  return answer.offset ? reinterpret_cast<Role*>(begin + *answer.offset) : nullptr;
}

template <class T>
T* active(const Object& object) {
  T* found = object.get<T>();
  return found && found->isActive() ? found : nullptr;
}

template <class T>
void eachActive(const Object& object, auto visit) {
  for (auto& component : object.components()) {
    if (!component->isActive() || component->isEnding()) continue;
    if (T* found = roleOf<T>(*component)) visit(*found);
  }
}

/// A canvas inside another one has its own turn.
bool hasOwnTurn(const Object& object) {
  return active<Canvas>(object);
}

void place(Painter& painter, const Object& object) {
  const Pose& pose = object.localPose();
  painter.move(glm::vec2(pose.position));
  if (pose.rotation != glm::quat(1, 0, 0, 0)) painter.turn(toEuler(pose.rotation).z);
  if (pose.scale != glm::vec3(1)) painter.scale(glm::vec2(pose.scale));
}

void paintContent(Painter& painter, const Object& object);

void paintTree(Painter& painter, const Object& object) {
  if (!object.isActive() || object.isEnding() || hasOwnTurn(object)) return;
  Painter::Scope scope(painter);
  place(painter, object);
  paintContent(painter, object);
}

void paintContent(Painter& painter, const Object& object) {
  if (const auto* group = active<CanvasGroup>(object)) {
    if (group->alpha() <= 0) return;
    painter.fade(group->alpha());
  }
  if (const Rectangle* rectangle = Rectangle::of(object)) {
    Rect room = rectangle->rect();
    eachActive<Effect>(object, [&](Effect& effect) { effect.apply(painter, room); });
    eachActive<Graphic>(object, [&](Graphic& graphic) { graphic.paint(painter, room); });
    if (const auto* mask = active<Mask>(object)) painter.clip(mask->area(*rectangle), mask->radius());
  }
  for (auto& child : object.children()) paintTree(painter, *child);
}

/// What lies on a canvas under a point, collected from the lowest to the uppermost.
struct Search {
  glm::vec2 point;  // in the space of the object in question
  std::vector<Object*>& found;

  void tree(Object& object) const {
    if (!object.isActive() || object.isEnding() || hasOwnTurn(object)) return;
    Search within{toInside(object, point), found};
    within.content(object);
  }
  void content(Object& object) const {
    if (const auto* group = active<CanvasGroup>(object); group && !group->blocksTouches()) return;
    if (const Rectangle* rectangle = Rectangle::of(object)) {
      if (rectangle->rect().contains(point) && catches(object)) found.push_back(&object);
      if (const auto* mask = active<Mask>(object); mask && !mask->area(*rectangle).contains(point)) return;
    }
    for (auto& child : object.children()) tree(*child);
  }
  static bool catches(const Object& object) {
    for (auto& component : object.components()) {
      if (!component->isActive()) continue;
      auto* graphic = roleOf<Graphic>(*component);
      if (graphic && graphic->catchesTouches()) return true;
    }
    return false;
  }
  static glm::vec2 toInside(const Object& object, glm::vec2 point) {
    const Pose& pose = object.localPose();
    glm::vec3 there = glm::inverse(pose.rotation) * (glm::vec3(point, pose.position.z) - pose.position);
    return glm::vec2(there) / glm::max(glm::vec2(pose.scale), 1e-4f);
  }
};

bool isInteractable(const Object& object) {
  for (const Object* above = &object; above; above = above->parent()) {
    const auto* group = active<CanvasGroup>(*above);
    if (!group) continue;
    if (!group->isInteractable()) return false;
    if (group->ignoresGroupsAbove()) return true;
  }
  return true;
}

bool isInWorld(const Object& object) {
  const Canvas* canvas = object.getAbove<Canvas>();
  return canvas && canvas->root().space() == Canvas::Space::World;
}

bool canBePressed(const Component& component) {
  return isInteractable(component.object()) && dynamic_cast<const Pressable&>(component).isInteractable();
}

/// The nearest component at or above an object that can be pressed, dragged and so on.
template <class Role>
Component* nearest(Object* object, auto accepts) {
  for (; object; object = object->parent()) {
    for (auto& component : object->components()) {
      if (!component->isActive()) continue;
      auto* role = roleOf<Role>(*component);
      if (role && accepts(*role)) return component.get();
    }
  }
  return nullptr;
}

template <class Role>
void tell(const Ref<Component>& component, void (Role::*what)(const Pointer&), const Pointer& pointer) {
  if (!component) return;
  try {
    (dynamic_cast<Role&>(*component).*what)(pointer);
  } catch (...) {
    console::report(std::current_exception(), "touching \"" + component->object().path() + "\"");
  }
}

}  // namespace

Interface::Interface(Stage& stage, Input& input) : stage_(stage), input_(input) {
  touches_ = input.changed().add([this] { readTouches(); }, -100);
}

// Pictures

std::vector<Canvas*> Interface::canvases() const {
  // Canvases in the world cover each other as their objects do; the nearer one is the lower one on the screen.
  struct Place {
    bool isOnScreen;
    int order;
    float nearness;
    Canvas* canvas;
  };
  std::vector<Place> places;
  for (auto& scene : stage_.scenes()) {
    if (scene->isEnding()) continue;
    for (Canvas* canvas : scene->part<Canvases>().all) {
      if (!canvas->isActive() || canvas->isEnding()) continue;
      canvas->fit();
      if (!scene->part<Presence>().isShown) continue;
      const Canvas& root = canvas->root();
      bool isOnScreen = root.space() == Canvas::Space::Screen;
      places.push_back({isOnScreen, canvas->order(), isOnScreen ? 0 : -root.frame().middle.y, canvas});
    }
  }
  auto key = [](const Place& place) { return std::tie(place.isOnScreen, place.order, place.nearness); };
  std::stable_sort(places.begin(), places.end(), [&](auto& a, auto& b) { return key(a) < key(b); });

  std::vector<Canvas*> all;
  for (const Place& place : places) all.push_back(place.canvas);
  return all;
}

void Interface::paint(Painter& painter) {
  glm::vec2 screen = stage_.screen();
  float unit = Canvas::scaleOn(screen);
  painter.begin(screen / unit);
  for (Canvas* canvas : canvases()) {
    const Canvas& root = canvas->root();
    Canvas::Frame frame = root.frame();
    Painter::Scope scope(painter);
    painter.move(frame.middle / unit);
    painter.scale(glm::vec2(frame.scale / unit));
    std::vector<const Object*> way;
    for (const Object* object = &canvas->object(); object != &root.object(); object = object->parent())
      way.push_back(object);
    for (auto object = way.rbegin(); object != way.rend(); ++object) place(painter, **object);
    paintContent(painter, canvas->object());
  }
}

// Touches

std::vector<Object*> Interface::hits(glm::vec2 pixel) const {
  std::vector<Object*> found;
  for (Canvas* canvas : canvases()) {
    const Canvas& root = canvas->root();
    Canvas::Frame frame = root.frame();
    glm::vec2 point = (pixel - frame.middle) / frame.scale;
    std::vector<const Object*> way;
    for (const Object* object = &canvas->object(); object != &root.object(); object = object->parent())
      way.push_back(object);
    for (auto object = way.rbegin(); object != way.rend(); ++object) point = Search::toInside(**object, point);
    Search{point, found}.content(canvas->object());
  }
  std::reverse(found.begin(), found.end());
  return found;
}

bool Interface::holds(int finger) const {
  if (std::find(ended_.begin(), ended_.end(), finger) != ended_.end()) return true;
  return std::any_of(held_.begin(), held_.end(), [&](auto& held) { return held.pointer.finger == finger; });
}

void Interface::readTouches() {
  auto touches = input_.touches();
  ended_.clear();
  for (const Touch& touch : touches) {
    Pointer pointer{touch.finger, touch.position, touch.delta, touch.start, touch.startTime};
    if (touch.phase == Touch::Phase::Began) {
      auto under = hits(touch.position);
      if (under.empty()) continue;
      held_.push_back({pointer, under.front(), {}, {}});
      begin(held_.back());
      continue;
    }
    auto held = std::find_if(held_.begin(), held_.end(), [&](auto& one) { return one.pointer.finger == touch.finger; });
    if (held == held_.end()) continue;
    held->pointer = pointer;
    if (touch.delta != glm::vec2(0)) move(*held);
    if (held->isLeftToWorld) {
      held_.erase(held);
      continue;
    }
    if (touch.isDown()) continue;
    ended_.push_back(touch.finger);
    Held last = *held;
    held_.erase(held);
    end(last, touch.phase == Touch::Phase::Cancelled);
  }
  if (isViewPinched()) letGoOfSigns();
}

/// Two fingers on the world or its signs, of which one moves. One that only rests there keeps no sign from a tap.
bool Interface::isViewPinched() const {
  auto isOnView = [this](const Touch& touch) {
    auto held = std::ranges::find(held_, touch.finger, [](const Held& one) { return one.pointer.finger; });
    return touch.isDown() && (held == held_.end() || (held->target && isInWorld(*held->target)));
  };
  auto hasMoved = [this](const Touch& touch) { return isBeyondTremble(touch.start, touch.position); };
  auto onView = input_.touches() | std::views::filter(isOnView);
  return std::ranges::distance(onView) > 1 && std::ranges::any_of(onView, hasMoved);
}

bool Interface::isBeyondTremble(glm::vec2 start, glm::vec2 position) const {
  return glm::distance(start, position) >= dragBegins * Canvas::scaleOn(stage_.screen());
}

void Interface::letGoOfSigns() {
  std::erase_if(held_, [](Held& held) {
    if (!held.target || !isInWorld(*held.target)) return false;
    tell<Pressable>(held.pressed, &Pressable::released, held.pointer);
    return true;
  });
}

void Interface::begin(Held& held) {
  Object* target = held.target.get();
  bool isCaught = false;
  nearest<Draggable>(target, [&](Draggable& one) {
    isCaught |= one.caught(held.pointer);
    return false;  // all of them hear of it
  });
  if (isCaught) return;
  held.pressed = nearest<Pressable>(target, [](const Pressable&) { return true; });
  if (held.pressed && (!canBePressed(*held.pressed) || isMeantForAnother(held.pressed->object(), held.pointer.start)))
    held.pressed = nullptr;
  held.isPress = bool(held.pressed);
  tell<Pressable>(held.pressed, &Pressable::pressed, held.pointer);
}

void Interface::notePress(Object* pressed, glm::vec2 pixel) {
  const double now = Loop::current().clock().unscaledTime();
  std::erase_if(recent_, [&](const Press& press) { return now >= press.end + secondTap; });
  recent_.push_back({now, pixel, pressed});
}

bool Interface::isMeantForAnother(const Object& found, glm::vec2 pixel) const {
  const double now = Loop::current().clock().unscaledTime();
  return std::ranges::any_of(recent_, [&](const Press& press) {
    return now < press.end + secondTap && !isBeyondTremble(press.pixel, pixel) && press.object.get() != &found;
  });
}

void Interface::move(Held& held) {
  if (!held.isDragging) {
    if (!isBeyondTremble(held.pointer.start, held.pointer.position)) return;
    held.dragged =
        nearest<Draggable>(held.target.get(), [&](const Draggable& one) { return one.canDrag(held.pointer); });
    if (!held.dragged && held.target && isInWorld(*held.target)) {
      held.isLeftToWorld = true;
      return tell<Pressable>(std::exchange(held.pressed, {}), &Pressable::released, held.pointer);
    }
    if (!held.dragged || !isInteractable(held.dragged->object())) return;
    held.isDragging = true;
    tell<Pressable>(std::exchange(held.pressed, {}), &Pressable::released, held.pointer);
    tell<Draggable>(held.dragged, &Draggable::dragBegan, held.pointer);
  }
  tell<Draggable>(held.dragged, &Draggable::dragged, held.pointer);
}

void Interface::end(Held& held, bool isCancelled) {
  if (held.isDragging) tell<Draggable>(held.dragged, &Draggable::dragEnded, held.pointer);
  // Also what has gone under the finger, as a button that was held until there was nothing left to buy.
  if (held.isPress && !held.isDragging) notePress(held.pressed ? &held.pressed->object() : nullptr, held.pointer.start);
  if (!held.pressed) return;
  if (!isCancelled && canBePressed(*held.pressed)) {  // another finger may have changed that
    auto under = hits(held.pointer.position);
    if (!under.empty() && under.front()->isWithin(held.pressed->object())) {
      tapped_(*held.pressed);
      tell<Pressable>(held.pressed, &Pressable::tapped, held.pointer);
    }
  }
  tell<Pressable>(held.pressed, &Pressable::released, held.pointer);
}

bool Interface::wheel(glm::vec2 pixel, glm::vec2 by) {
  auto under = hits(pixel);
  if (under.empty()) return false;
  return nearest<Draggable>(under.front(), [&](Draggable& one) { return one.wheeled(by); });
}

std::vector<Interface::Touchable> Interface::touchables() const {
  std::vector<Touchable> all;
  auto canvases = this->canvases();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    const Object& root = (*canvas)->root().object();
    Canvas::Frame frame = (*canvas)->root().frame();
    for (Component* component : (*canvas)->object().getAllBelow<Component>(Object::Inactive::Skip)) {
      auto* pressable = roleOf<Pressable>(*component);
      if (!pressable || !component->isActive()) continue;
      Object& object = component->object();
      const Rectangle* rectangle = Rectangle::of(object);
      if (!rectangle) continue;
      Rect area = rectangle->rectIn(root);
      if (area.size.x <= 0 && rectangle->size().x > 0) continue;  // shrunk to nothing for now
      glm::vec2 corner = frame.middle + area.corner * frame.scale, size = area.size * frame.scale;
      auto under = hits(corner + size / 2.f);
      if (under.empty() || !under.front()->isWithin(object)) continue;  // covered, or scrolled away
      bool isKnown = std::any_of(all.begin(), all.end(), [&](auto& one) { return one.object == &object; });
      if (!isKnown) all.push_back({&object, corner, size, pressable->isInteractable() && isInteractable(object)});
    }
  }
  return all;
}

}  // namespace ladle
