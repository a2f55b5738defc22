#pragma once
#include "kernel/completion.hpp"

namespace ladle {

/// The scene that the game begins with. To load it again is to begin anew without leaving the program.
class BootScene {
 public:
  virtual ~BootScene() = default;
  /// Ends all other scenes with what was made for them; the project's own objects and the lasting scene stay. Announces
  /// when the boot scene is there, or why it could not be loaded.
  virtual Completion<> load() = 0;
};

}  // namespace ladle
