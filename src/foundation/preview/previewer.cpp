/*
 * Keeps one wrapper for each registered previewable and turns requests into a queue of states.
 * Both SetToState and UnregisterPreviewable go through EnqueueState, which starts a TransitionLoop
 * unless the wrapper already has one running. The loop shares ownership of its wrapper, so one
 * that has left the list can still be switched off.
 */
#include "foundation/preview/previewer.hpp"

#include <algorithm>
#include <optional>

#include "engine/scene/scene_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline preview {

CLASS_SPACE("ZephPlugins.ZephPreview")

class ZephPreviewInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bind<Previewer>().asInterfaces(); }

 private:
  DESCRIBED(ZephPreviewInstaller);
};

FIELDS(ZephPreviewInstaller)

struct Previewer::PreviewableWrapper {
  Ref<IPreviewable> previewable;
  std::optional<std::string> identifier;  // none while it is awaited
  bool currentState = false, latestStateTarget = false;
  std::deque<bool> queuedTransitions;
  bool isLoopActive = false;
};

/// It is entered before its identifier is known, so that it can leave again meanwhile.
Task<> Previewer::RegisterPreviewable(Ref<IPreviewable> previewable) {
  // This copies the shared pointer. A reference into the vector could dangle, since others may
  // register or leave during the wait below.
  auto wrapper = previewables_.emplace_back(std::make_shared<PreviewableWrapper>());
  wrapper->previewable = previewable;
  wrapper->identifier = co_await previewable->GetUniqueIdentifier();
}

void Previewer::UnregisterPreviewable(IPreviewable& previewable) {
  std::erase_if(previewables_, [](auto& one) { return !one->previewable; });
  auto found = std::ranges::find_if(previewables_, [&](auto& one) { return one->previewable == &previewable; });
  if (found == previewables_.end()) return;
  Wrapper leaving = std::move(*found);
  previewables_.erase(found);
  EnqueueState(std::move(leaving), false);
}

void Previewer::SetToState(const std::string& identifier, bool state) {
  // A wrapper still waiting for its identifier holds none and so matches no text. With duplicates,
  // only the first one registered is switched.
  auto found =
      std::ranges::find_if(previewables_, [&](auto& one) { return one->previewable && one->identifier == identifier; });
  if (found != previewables_.end()) EnqueueState(*found, state);
}

void Previewer::EnqueueState(Wrapper wrapper, bool state) {
  // Compares with the last request, not with the state reached: on, on, off queues just on and
  // off. The target starts as false, so switching off what was never switched on queues nothing.
  if (std::exchange(wrapper->latestStateTarget, state) == state) return;
  wrapper->queuedTransitions.push_back(state);
  if (!wrapper->isLoopActive) TransitionLoop(std::move(wrapper)).forget();
}

/// A change that fails or is cancelled leaves the state as it was; those behind it still have their turn.
Task<> Previewer::TransitionLoop(Wrapper wrapper) {
  wrapper->isLoopActive = true;
  while (!wrapper->queuedTransitions.empty() && wrapper->previewable) {
    bool state = wrapper->queuedTransitions.front();
    wrapper->queuedTransitions.pop_front();
    // Queued states alternate, so this is met only after a change did not succeed: if on fails,
    // the off behind it has nothing left to do.
    if (state == wrapper->currentState) continue;
    try {
      Task<> change = state ? wrapper->previewable->ActivatePreview() : wrapper->previewable->DeactivatePreview();
      if (co_await std::move(change).quietly()) wrapper->currentState = state;
    } catch (const std::exception& failure) {
      logger_.E("Error at PreviewableWrapper.TransitionLoop: {0}", {failure.what()});
    }
  }
  wrapper->isLoopActive = false;
}

}  // namespace ladle::zeph::inline preview
