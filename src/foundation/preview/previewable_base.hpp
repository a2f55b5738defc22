#pragma once
#include <string>

#include "engine/scene/object.hpp"
#include "foundation/preview/previewer.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline preview {

/// Tells one of many like objects from the others.
class IPreviewIdentityProvider {
 public:
  virtual ~IPreviewIdentityProvider() = default;
  virtual Task<std::string> GetIdentifier() = 0;
};

/// A component that can be previewed under a key while it is active. With `useIdentityProvider`, "{id}" in the key
/// stands for what the component on `provider` answers.
class PreviewableBase : public Component, public IPreviewable {
 public:
  INJECT(PreviewableBase, (IPreviewer & previewer));

  Task<std::string> GetUniqueIdentifier() override;

 protected:
  /// It was registered, and no longer is.
  virtual void Initialize() = 0;
  virtual void Exit() = 0;
  void enabled() override;
  void disabled() override;

  std::string key_;

 private:
  DESCRIBED(PreviewableBase);
  Task<> Enter(CancelToken token);
  IPreviewIdentityProvider& Provider() const;

  bool useIdentityProvider_ = false;
  Ref<Object> provider_;
  bool hasIdentity_ = false;
  Ref<IPreviewer> previewer_;
  CancelSource entering_;
};

}  // namespace ladle::zeph::inline preview
