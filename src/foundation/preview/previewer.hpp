#pragma once
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

/// What is not there yet shows how it would look.
namespace ladle::zeph::inline preview {

/// Whatever implements it has a Lifetime.
class IPreviewable {
 public:
  virtual ~IPreviewable() = default;
  virtual Task<std::string> GetUniqueIdentifier() = 0;
  /// Each ends when the preview is shown, or hidden.
  virtual Task<> ActivatePreview() = 0;
  virtual Task<> DeactivatePreview() = 0;
};

/// Switches previews by their identifiers. Each carries out all its changes in order, one at a time. What is asked of
/// an identifier that nobody has is dropped.
class IPreviewer {
 public:
  virtual ~IPreviewer() = default;
  virtual Task<> RegisterPreviewable(Ref<IPreviewable> previewable) = 0;
  /// Its preview is still switched off.
  virtual void UnregisterPreviewable(IPreviewable& previewable) = 0;

  virtual void SetToState(const std::string& identifier, bool state) = 0;
  void ActivatePreview(const std::string& identifier) { SetToState(identifier, true); }
  void DeactivatePreview(const std::string& identifier) { SetToState(identifier, false); }
};

class Previewer final : public Lifetime, public IPreviewer {
 public:
  INJECTED(Previewer, (IZephLogger & logger)) : logger_(logger) {}

  Task<> RegisterPreviewable(Ref<IPreviewable> previewable) override;
  void UnregisterPreviewable(IPreviewable& previewable) override;
  void SetToState(const std::string& identifier, bool state) override;

 private:
  struct PreviewableWrapper;
  using Wrapper = std::shared_ptr<PreviewableWrapper>;

  void EnqueueState(Wrapper wrapper, bool state);
  Task<> TransitionLoop(Wrapper wrapper);

  IZephLogger& logger_;
  std::vector<Wrapper> previewables_;
};

}  // namespace ladle::zeph::inline preview
