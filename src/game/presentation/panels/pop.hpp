#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"

namespace ladle::world::inline ui {

/// How small things come and go, such as bubbles, badges and toasts. Each call takes over from the one before.
///
/// Switches the object on and lets it grow to its size, a little beyond on the way.
Tween PopIn(Object& object, double seconds = 0.2);
/// Lets it shrink to nothing and switches it off.
Tween PopOut(Object& object, double seconds = 0.14);
/// Swells to so many times its size and back, from its own size whatever it was doing.
void Pulse(Object& object, float scale, double seconds = 0.16);
void KillTweens(Object& object);

}  // namespace ladle::world::inline ui
