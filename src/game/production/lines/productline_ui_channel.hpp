#pragma once
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// What a screen needs of a line to have the camera show it. Whatever implements it has a Lifetime.
class IProductlinePreviewDataProvider {
 public:
  virtual ~IProductlinePreviewDataProvider() = default;
  /// The middle of the whole line, and its newest branch. Both throw while it has no branch.
  virtual Object& MiddleTransform() const = 0;
  virtual Object& PreviewTransform() const = 0;
  virtual int BranchCount() const = 0;
  virtual Task<std::string> GetUniqueIdentifier() = 0;
  virtual float CameraOrtSize() const = 0;
};

/// Where screens find the lines that stand in the room.
class ProductlineUIChannel final : public Lifetime {
 public:
  INJECTED(ProductlineUIChannel, (zeph::IZephLogger & logger)) : logger_(logger) {}

  /// The first under an identifier keeps it.
  Task<> RegisterPreviewDataProvider(Ref<IProductlinePreviewDataProvider> provider);
  void UnregisterPreviewDataProvider(const IProductlinePreviewDataProvider& provider);
  /// None for a line that is not there.
  IProductlinePreviewDataProvider* GetProvider(const std::string& identifier) const;

 private:
  zeph::IZephLogger& logger_;
  std::map<std::string, Ref<IProductlinePreviewDataProvider>> providers_;
};

}  // namespace ladle::world
