#pragma once
#include <vector>

#include <glm/vec2.hpp>

#include "engine/ui/interface.hpp"

// For those who play the game without a screen. Points are pixels from the bottom left corner, and time passes.
namespace ladle {

class Host;

/// Whether it lies in a list, and no scrolling would bring its middle into the list's part of the screen.
bool isBeyondScrolling(Host& host, const Object& object);

/// What a player could touch now, in the interface and in the world.
std::vector<Interface::Touchable> touchables(Host& host);

void pressAt(Host& host, glm::vec2 at, double seconds = 0.05);
/// A finger that rests before it leaves does not throw what it has dragged.
void dragAlong(Host& host, glm::vec2 from, glm::vec2 to, double seconds, double rest = 0);

}  // namespace ladle
