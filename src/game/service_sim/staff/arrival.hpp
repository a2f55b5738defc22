#pragma once
#include "engine/forward.hpp"
#include "engine/scene/object.hpp"

/// How staff and their furniture come into the room.
namespace ladle::world {

enum class Arrival { WithTheWorld, JustBought };

/// Gives a person the face of his number, and lets a new one drop in.
void Welcome(Object& person, int number, Arrival arrival);

}  // namespace ladle::world
