#pragma once

// The settled classes of this folder, for headers that only name them.

namespace ladle::world::inline accessors {
class CanvasUIsAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world::inline ui {
class Invitations;
class UILoader;
}  // namespace ladle::world::inline ui
