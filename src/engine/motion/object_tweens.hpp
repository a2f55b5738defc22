#pragma once
#include <glm/vec3.hpp>

#include "engine/motion/tween.hpp"

/// Tweens of objects. Each belongs to its object and runs in its scene; see Tween for what can be set.
namespace ladle {

class Component;
class Object;

Tween moveTo(Object& object, const glm::vec3& position, double seconds);
Tween moveLocalTo(Object& object, const glm::vec3& position, double seconds);
/// Lands there after so many jumps.
Tween jumpLocalTo(Object& object, const glm::vec3& position, float height, int jumps, double seconds);
/// The shortest way to these Euler degrees.
Tween turnLocalTo(Object& object, const glm::vec3& degrees, double seconds);
Tween scaleTo(Object& object, const glm::vec3& scale, double seconds);

/// Knocked in a direction, swings back to where it was. Elasticity 0 to 1 is how far it swings to the other side.
struct Punch {
  int vibrato = 10;
  float elasticity = 1;
};
Tween punchScale(Object& object, const glm::vec3& by, double seconds, Punch punch = {});

enum class FadeOut { No, Yes };
Tween shakePosition(Object& object, const glm::vec3& strength, double seconds, int vibrato = 10,
                    FadeOut fadeOut = FadeOut::Yes);

/// Any number on its way, told to `set`; it belongs to the component.
Tween tweenValue(const Component& owner, float from, float to, double seconds, std::function<void(float)> set);

}  // namespace ladle
