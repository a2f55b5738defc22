#pragma once
#include <functional>
#include <memory>

#include "engine/forward.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/pointer_settings.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "kernel/colour.hpp"

namespace ladle::world::inline tutorials {

class IUIVisualBlockerManager;

/// Base of the steps that can put the hand beside a target. Paddings are pixels.
class PointingNode : public TutorialFlowNode, public ITutorialBackgroundUserNode {
 protected:
  DESCRIBED(PointingNode);
  using Target = std::shared_ptr<zeph::ITrackerTarget>;
  /// It runs until the clean-up.
  zeph::UITracker& Track(const Target& target, zeph::Padding padding, CleanUp& cleanUp) const;
  void ShowPointer(const Target& target, CleanUp& cleanUp, float paddingScale = 1);

 private:
  bool targetMovesOnScreen_ = false, hasPointer_ = false;
  SimplePointerSettings pointerSettings_;
  zeph::Padding pointerPadding_;

  IUIPointerManager* pointerManager_ = nullptr;
  WANTS(PointingNode, pointerManager_);
};

/// Base of those that can also dim all else.
class SpotlightNode : public PointingNode {
 protected:
  DESCRIBED(SpotlightNode);
  /// With the pointer.
  void ShowSpotlight(const Target& target, CleanUp& cleanUp, float paddingScale = 1);
  /// The step has got what it wanted: the tint stays if the next one goes on with it.
  void HandOverTint() { keepsTint_ = BackgroundUserIsNext(); }
  /// Throws when nothing of the target could be tapped for some seconds, rather than lock the player in.
  Task<> WaitForTap(std::function<bool()> isTapped, Ref<Object> target, CancelToken token);
  glm::vec2 ScreenSize() const;

 private:
  bool CanGoOn(const Object& target) const;

  bool useColorOnOutside_ = false;
  Colour outsideColor_{0, 0, 0, 0};
  zeph::Padding colorPadding_;

  IUIVisualBlockerManager* visualBlocker_ = nullptr;
  const Interface* interface_ = nullptr;
  const WorldTouches* worldTouches_ = nullptr;
  const Stage* stage_ = nullptr;
  bool keepsTint_ = false;
  WANTS(SpotlightNode, visualBlocker_, interface_, worldTouches_, stage_);
};

}  // namespace ladle::world::inline tutorials
