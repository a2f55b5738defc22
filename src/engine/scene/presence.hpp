#pragma once
#include "engine/forward.hpp"

namespace ladle {

/// A part of a scene. One that is not shown runs as ever, but is neither drawn nor touched, nor are its canvases.
struct Presence {
  explicit Presence(Scene&) {}
  bool isShown = true;
};

}  // namespace ladle
