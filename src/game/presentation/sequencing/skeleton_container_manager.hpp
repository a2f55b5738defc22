#pragma once
#include "engine/scene/call.hpp"
#include "game/presentation/sequencing/skeleton_controller.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline skeletons {

struct SkeletonControllerContainer {
  float delay = 0;  // seconds
  Ref<SkeletonWorldController> controller;
  std::vector<Call> onAnimationStart, onAnimationEnd;
  DESCRIBED(SkeletonControllerContainer);
};

/// Lets the skeletons of one ornament appear one after the other, each with its pack of the same key.
class SkeletonControllerContainerManager final : public Component {
 public:
  struct Trigger {
    bool usesDelay = true, invokeEvents = false;
    /// Called once, the first time that the last of the main containers tells of an animation's end.
    std::function<void()> onAnimationsFinished{};
    /// When all have begun.
    std::function<void()> onComplete{};
  };

  /// The key "Preview" has containers of its own. Those that have not begun when the token is cancelled stay hidden.
  Task<> TriggerAnimations(CancelToken token, std::string triggerKey, Trigger how);
  void Debug(const std::string& text);

 private:
  DESCRIBED(SkeletonControllerContainerManager);
  Task<> TriggerOne(const SkeletonControllerContainer* container, CancelToken token, std::string key, Trigger how);
  void TellEnd(const SkeletonControllerContainer& container);

  std::vector<SkeletonControllerContainer> controllers_, controllersPreview_;
  std::function<void()> lastAction_;
};

}  // namespace ladle::world::inline skeletons
