/*
 * Puts a pointer beside a target and dims what surrounds it, for steps that want the player to tap
 * something. Showing either starts a tracker on the target and leaves the undo actions in the
 * caller's CleanUp. Those actions hold the node's this pointer, so the CleanUp must not outlive
 * the node. Waiting for the tap is a separate call, which throws when the target stays out of
 * reach.
 */
#include "game/tutorials/nodes/pointing_node.hpp"

#include <algorithm>

#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/world_touches.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "kernel/after_seconds.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline tutorials {

FIELDS_OF(PointingNode, TutorialFlowNode, targetMovesOnScreen_, hasPointer_, pointerSettings_, pointerPadding_)
FIELDS_OF(SpotlightNode, PointingNode, useColorOnOutside_, outsideColor_, colorPadding_)

zeph::UITracker& PointingNode::Track(const Target& target, zeph::Padding padding, CleanUp& cleanUp) const {
  // std::function needs a copyable callable, so the tracker's owner sits in a shared pointer; the
  // copy in the clean-up action keeps it alive after this method returns.
  auto tracker = std::make_shared<Owned<zeph::UITracker>>(makeOwned<zeph::UITracker>(
      zeph::UITracker::Targets{target}, zeph::UITrackerSettings{!targetMovesOnScreen_, padding, 0.01f}));
  (*tracker)->StartTracking();
  cleanUp += [tracker] { (*tracker)->StopTracking(); };
  return **tracker;
}

void PointingNode::ShowPointer(const Target& target, CleanUp& cleanUp, float paddingScale) {
  if (!hasPointer_) return;
  pointerManager_->Activate(Track(target, pointerPadding_ * paddingScale, cleanUp), pointerSettings_.GetFullSettings());
  // Added after Track has added its own action, so in reverse order the pointer is switched off
  // before its tracker stops.
  cleanUp += [this] { pointerManager_->Deactivate(); };
}

// The spotlight

glm::vec2 SpotlightNode::ScreenSize() const {
  return stage_->screen();
}

void SpotlightNode::ShowSpotlight(const Target& target, CleanUp& cleanUp, float paddingScale) {
  ShowPointer(target, cleanUp, paddingScale);
  if (!useColorOnOutside_) return visualBlocker_->Deactivate();
  visualBlocker_->SetTarget(Track(target, colorPadding_ * paddingScale, cleanUp));
  visualBlocker_->SetColor(outsideColor_);
  keepsTint_ = false;
  // The flag is read when the clean-up runs, not now, so a HandOverTint in between can keep the
  // tint.
  cleanUp += [this] {
    if (!keepsTint_) visualBlocker_->Deactivate();
  };
}

Task<> SpotlightNode::WaitForTap(std::function<bool()> isTapped, Ref<Object> target, CancelToken token) {
  constexpr int patience = 5;  // looks, a second apart
  // The misses must come in a row: after four, one look at which CanGoOn holds sets the count back
  // to 0, while a fifth miss ends the loop and throws. A target that is gone counts as a miss.
  for (int misses = 0; misses < patience; misses = target && CanGoOn(*target) ? 0 : misses + 1) {
    const auto isTimeToLook = afterSeconds(1);
    co_await nextFrameWhen([&] { return isTapped() || isTimeToLook(); }, token);
    if (isTapped()) co_return;
  }
  throw std::runtime_error("The player cannot reach " + (target ? target->path() : "what is gone"));
}

/// He can tap it, or has first to see to what lies over the tutorial, such as an advertisement or a warning.
bool SpotlightNode::CanGoOn(const Object& target) const {
  constexpr int aboveTutorials = 550;
  const Rect screen{{0, 0}, ScreenSize()};
  auto isTarget = [&](const Interface::Touchable& one) {
    return one.isEnabled && one.object->isWithin(target) && screen.contains(one.corner + one.size / 2.f);
  };
  auto liesAbove = [](const Object* hit) { return Ref(hit->getAbove<Canvas>())->order() >= aboveTutorials; };
  return std::ranges::any_of(interface_->touchables(), isTarget) ||
         std::ranges::any_of(worldTouches_->touchables(), isTarget) ||
         std::ranges::any_of(interface_->hits(screen.middle()), liesAbove);
}

}  // namespace ladle::world::inline tutorials
