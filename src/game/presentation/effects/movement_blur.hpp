#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// While it is enabled, its target leaves fading ghosts of itself behind, at even distances. They are used again and
/// again, and have nothing but meshes.
class MovementBlur final : public Component {
 private:
  struct BlurCopy {
    struct Piece {
      Ref<Object> original, copy;
      Ref<MeshView> view;
    };
    Ref<Object> root;
    std::vector<Piece> pieces;  // the root's is the first
    float age = 0;              // seconds since it was left
  };

  DESCRIBED(MovementBlur);
  void enabled() override;
  void disabled() override;
  void lateUpdate() override;
  static Pose PoseOf(const Object& object);
  void Spawn(const Pose& pose, float age);
  void Copy(Object& original, Object& copy, BlurCopy& ghost) const;
  void Fade(BlurCopy& ghost) const;

  Ref<Object> target_;
  Colour colour_{1, 1, 1, 0.5f};  // of a new ghost
  float fadeoutTime_ = 0.3f, spawnIntervalInUnits_ = 0.7f;
  float destructionTimer_ = 3;  // for a ghost that is not needed
  float maximumTimeBetweenSpawns_ = 1;

  std::vector<BlurCopy> copies_;
  Pose last_;
  float sinceLast_ = 0;
};

}  // namespace ladle::world
