/*
 * Builds the tweens that move, scale, turn and shake an object, or drive a plain number, all
 * through the run() of the scene's Tweens. An object's tween is a pair of closures: one reads the
 * starting value when the tween begins, the other sets the value for a progress t. They share the
 * starting value through a shared_ptr, and the reading has to come first, which
 * Tween::State::start sees to. Punches and shakes have no goal; they add an offset that is zero at
 * both ends.
 */
#include "engine/motion/object_tweens.hpp"

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/scene.hpp"
#include "kernel/random.hpp"

namespace ladle {
namespace {

/// From where the object is when the tween begins to `to`.
Tween change(Object& object, glm::vec3 (*get)(const Object&), void (*set)(Object&, const glm::vec3&),
             const glm::vec3& to, double seconds) {
  // Shared because each closure holds its own copy of what it captures. It is filled when the
  // tween begins, so after a delay of two seconds the way starts from where the object is then. An
  // ease that goes beyond 1 carries the value beyond `to` for a while.
  auto from = std::make_shared<glm::vec3>();
  return object.scene().part<Tweens>().run(
      object, seconds, [=, &object](float t) { set(object, *from + (to - *from) * t); },
      [=, &object] { *from = get(object); });
}

glm::vec3 localPosition(const Object& object) {
  return object.localPosition();
}
void setLocalPosition(Object& object, const glm::vec3& value) {
  object.setLocalPosition(value);
}
glm::vec3 localScale(const Object& object) {
  return object.localScale();
}
void setLocalScale(Object& object, const glm::vec3& value) {
  object.setLocalScale(value);
}

/// Back and forth in ever smaller swings, each softly turned.
float swing(float t, double seconds, const Punch& punch) {
  // At least two, so that there is a peak between the resting ends. A vibrato of 10 over 0.5
  // seconds makes 5 swings.
  int swings = std::max(2, int(std::round(punch.vibrato * seconds)));
  float place = std::clamp(t, 0.f, 1.f) * float(swings);
  // At t = 1 the place equals the number of swings; the limit keeps it in the last swing, whose
  // end is 0.
  int index = std::min(int(place), swings - 1);
  auto peak = [&](int i) {
    if (i <= 0 || i >= swings) return 0.f;
    // With 5 swings and elasticity 1 the peaks are 1, -0.8, 0.6 and -0.4. Elasticity 0 takes away
    // the negative ones.
    return (i % 2 ? 1.f : -punch.elasticity) * (1 - float(i - 1) / float(swings));
  };
  float within = place - float(index);
  return peak(index) + (peak(index + 1) - peak(index)) * ease(Ease::InOutSine, within);
}

/// Leaves the value where it was when it began.
Tween around(Object& object, glm::vec3 (*get)(const Object&), void (*set)(Object&, const glm::vec3&), double seconds,
             std::function<glm::vec3(float)> offset) {
  auto rest = std::make_shared<glm::vec3>();
  auto tween = object.scene().part<Tweens>().run(
      object, seconds, [=, &object](float t) { set(object, *rest + offset(t)); },
      [=, &object] { *rest = get(object); });
  // The offset already has its own shape; the default OutQuad would hurry its first swings and
  // stretch its last.
  return tween.ease(Ease::Linear);
}

}  // namespace

Tween moveTo(Object& object, const glm::vec3& position, double seconds) {
  return change(
      object, [](const Object& o) { return o.position(); }, [](Object& o, const glm::vec3& p) { o.setPosition(p); },
      position, seconds);
}
Tween moveLocalTo(Object& object, const glm::vec3& position, double seconds) {
  return change(object, localPosition, setLocalPosition, position, seconds);
}
Tween scaleTo(Object& object, const glm::vec3& scale, double seconds) {
  return change(object, localScale, setLocalScale, scale, seconds);
}

Tween jumpLocalTo(Object& object, const glm::vec3& position, float height, int jumps, double seconds) {
  auto from = std::make_shared<glm::vec3>();
  auto tween = object.scene().part<Tweens>().run(
      object, seconds,
      [=, &object](float t) {
        // The whole part of `hop` counts finished jumps, the fraction is the place within the
        // present one. At t = 1 the fraction is 0, so the object lands without any lift.
        float hop = t * float(std::max(jumps, 1)), within = hop - std::floor(hop);
        glm::vec3 place = *from + (position - *from) * t;
        // A parabola that is 0 at both ends of a jump and `height` in its middle: with two jumps,
        // t = 0.25 is the top of the first.
        place.y += 4 * height * within * (1 - within);
        object.setLocalPosition(place);
      },
      [=, &object] { *from = object.localPosition(); });
  return tween.ease(Ease::Linear);
}

Tween turnLocalTo(Object& object, const glm::vec3& degrees, double seconds) {
  auto from = std::make_shared<glm::quat>();
  glm::quat to = fromEuler(degrees);
  // The slerp takes the shorter arc, so a turn from 0 to 270 degrees about one axis goes back by
  // 90.
  return object.scene().part<Tweens>().run(
      object, seconds, [=, &object](float t) { object.setLocalRotation(glm::slerp(*from, to, t)); },
      [=, &object] { *from = object.localRotation(); });
}

Tween punchScale(Object& object, const glm::vec3& by, double seconds, Punch punch) {
  // The swing is added to the scale: from 1, a punch by 0.2 with 5 swings goes to 1.2, then to
  // 0.84.
  return around(object, localScale, setLocalScale, seconds, [=](float t) { return by * swing(t, seconds, punch); });
}

Tween shakePosition(Object& object, const glm::vec3& strength, double seconds, int vibrato, FadeOut fadeOut) {
  int knocks = std::max(2, int(std::round(vibrato * seconds)));
  // One point more than there are knocks. The first and last stay zero, so the shake begins and
  // ends at rest.
  auto where = std::make_shared<std::vector<glm::vec3>>(std::size_t(knocks) + 1, glm::vec3(0));
  Random random(std::uint64_t(object.id()));
  for (int i = 1; i < knocks; ++i) {
    // With 10 knocks the strength falls from 0.9 at the first point to 0.1 at the ninth.
    float left = fadeOut == FadeOut::Yes ? 1 - float(i) / float(knocks) : 1;
    for (int axis = 0; axis < 3; ++axis) (*where)[i][axis] = random.between(-1.f, 1.f) * strength[axis] * left;
  }
  return around(object, localPosition, setLocalPosition, seconds, [=](float t) {
    float place = std::clamp(t, 0.f, 1.f) * float(knocks);
    // Keeps index + 1 within the points when t is 1.
    int index = std::min(int(place), knocks - 1);
    return glm::mix((*where)[index], (*where)[index + 1], ease(Ease::InOutSine, place - float(index)));
  });
}

Tween tweenValue(const Component& owner, float from, float to, double seconds, std::function<void(float)> set) {
  // There is no reading at the beginning: `from` is fixed when the tween is made, even if it is
  // delayed.
  return owner.scene().part<Tweens>().run(owner, seconds, [=](float t) { set(from + (to - from) * t); });
}

}  // namespace ladle
