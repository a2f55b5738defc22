#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline tutorials {

class IDialogueManager;
class IUIBlockerManager;
class IUIPointerManager;
class IUIVisualBlockerManager;

/// A component on the tutorial canvas that shows itself during some tutorials only.
class ITutorialCanvasPart {
 public:
  virtual void SetUpCanvas(const std::string& identifier) = 0;

 protected:
  ~ITutorialCanvasPart() = default;
};

/// The root of all that lies over the game while tutorials run.
class TutorialCanvas final : public Component {
 public:
  /// Before each tutorial.
  void SetUpCanvas(const std::string& identifier);
  /// After each: takes away whatever its steps have left in the player's way.
  void Clear();

 private:
  DESCRIBED(TutorialCanvas);
  IUIBlockerManager* blocker_ = nullptr;
  IUIVisualBlockerManager* visualBlocker_ = nullptr;
  IUIPointerManager* pointer_ = nullptr;
  IDialogueManager* dialogue_ = nullptr;
  IWorldClickableFilterer* taps_ = nullptr;
  WANTS(TutorialCanvas, blocker_, visualBlocker_, pointer_, dialogue_, taps_);
};

}  // namespace ladle::world::inline tutorials
