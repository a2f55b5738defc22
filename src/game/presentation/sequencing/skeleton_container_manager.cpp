/*
 * Starts a group of skeletons, each after its own delay, and passes on their animation events.
 * TriggerAnimations makes a task for each container that has a controller; TriggerOne hides the
 * body, waits, shows it and plays the pack. The tasks and end callbacks keep pointers into the
 * container vectors, so these must not be resized meanwhile.
 */
#include "game/presentation/sequencing/skeleton_container_manager.hpp"

#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline skeletons {

FIELDS(SkeletonControllerContainer, delay, controller, onAnimationStart, onAnimationEnd)
FIELDS(SkeletonControllerContainerManager, controllers_, controllersPreview_)
METHODS(SkeletonControllerContainerManager, Debug)

Task<> SkeletonControllerContainerManager::TriggerAnimations(CancelToken token, std::string triggerKey, Trigger how) {
  // A callback from an earlier trigger that has not fired yet stays in place if this one brings
  // none.
  if (how.onAnimationsFinished) lastAction_ = how.onAnimationsFinished;
  std::vector<Task<>> triggers;
  for (auto& container : triggerKey == "Preview" ? controllersPreview_ : controllers_)
    if (container.controller) triggers.push_back(TriggerOne(&container, token, triggerKey, how));
  for (Task<>& trigger : triggers) co_await std::move(trigger).quietly();
  if (how.onComplete) how.onComplete();
}

Task<> SkeletonControllerContainerManager::TriggerOne(const SkeletonControllerContainer* container, CancelToken token,
                                                      std::string key, Trigger how) {
  Ref<Object> body = container->controller->MeshRenderer();
  if (body) body->setActive(false);
  co_await seconds(how.usesDelay ? container->delay : 0, token);
  if (body) body->setActive(true);
  // Asked again, since the controller may have gone during the wait.
  if (!container->controller) co_return;
  if (!how.invokeEvents) co_return container->controller->PlayAnimationPack(key);

  container->controller->PlayAnimationPack(key, [self = Ref(this), container] {
    if (self) self->TellEnd(*container);
  });
  for (const Call& call : container->onAnimationStart) call();
}

void SkeletonControllerContainerManager::TellEnd(const SkeletonControllerContainer& container) {
  for (const Call& call : container.onAnimationEnd) call();
  // Compares addresses: of three main containers just the third fires the action, and a preview
  // container never does. It is emptied before the call, so later passes do not repeat it.
  if (lastAction_ && !controllers_.empty() && &container == &controllers_.back()) std::exchange(lastAction_, {})();
}

void SkeletonControllerContainerManager::Debug(const std::string& text) {
  console::info(text);
}

}  // namespace ladle::world::inline skeletons
