#pragma once
#include "engine/forward.hpp"
#include "game/agents/forward.hpp"

/// How those who come by car get in and out. Their object has a Movement.
namespace ladle::world {

/// He rides along from now on, and is hidden with the car. Without a seat he is hidden at once.
void TakeSeat(Object& passenger, Object* seat);
/// He hops out, and can walk again.
void GetOut(Object& passenger, Object& place);

}  // namespace ladle::world
