#pragma once

namespace ladle::world {

/// While a tutorial has switched it on, every dish takes so many seconds, whatever its recipe or a boost says.
struct SadTutorialSolutions {
  static inline bool CookSpeedOverrideActive = false;
  static inline float CookSpeedOverride = 5;
};

}  // namespace ladle::world
