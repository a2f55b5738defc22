#pragma once
#include "engine/gpu/picture.hpp"

namespace ladle {

/// What stands before a plain ground, which has the colour of the picture's corner: alone, and fitted into a square.
/// Throws when there is nothing but ground.
Picture cutOut(const Picture& picture, int side);

}  // namespace ladle
