#pragma once
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::room {

/// Drives along its parent's x again and again.
class Traffic final : public Component {
 private:
  DESCRIBED(Traffic);
  void update() override;
  float speed_ = 7, from_ = -60, to_ = 60;
};

}  // namespace ladle::room
