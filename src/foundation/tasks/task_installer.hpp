#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline util {

/// A queue of its own for everybody who asks for an Owned<AsyncTaskQueue>.
class ZephTaskInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline util
