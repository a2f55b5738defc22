#pragma once

namespace ladle::world {

/// While a tutorial has switched it on, every dish takes so many seconds, whatever its recipe or a boost says. It ends
/// with its world, so a tutorial that was cut short leaves nothing behind.
struct SadTutorialSolutions {
  bool CookSpeedOverrideActive = false;
  float CookSpeedOverride = 5;
};

}  // namespace ladle::world
