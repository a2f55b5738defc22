#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Runs the stripes on the belts of one line, as fast as its products ride.
class BeltDrive final : public Component {
 public:
  /// Units a second, without a boost.
  static constexpr float beltSpeed = 0.7565820217f;

  void Add(const std::vector<Ref<MeshView>>& belts) { belts_.insert(belts_.end(), belts.begin(), belts.end()); }
  void SetSpeedFactor(float factor) { factor_ = factor; }

 private:
  DESCRIBED(BeltDrive);
  void lateUpdate() override;

  std::vector<Ref<MeshView>> belts_;
  float factor_ = 1, travelled_ = 0;
};

}  // namespace ladle::world
