#pragma once

// What characters are made of, for headers that only name it.

namespace ladle::world {
class AnimatorManager;
class BehaviourAgent;
class Movement;
}  // namespace ladle::world
