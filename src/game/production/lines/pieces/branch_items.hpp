#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/world/box_collider.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/pieces/branch_data.hpp"
#include "game/production/lines/pieces/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// Has people walk round a collider that has come to stand in the room.
void UpdateGroundUnder(const BoxCollider& collider);

/// A piece of a branch. There is a prefab of each for both sides, and of its ghost.
class ProductlineBranchItemBase : public Component {
 public:
  ProductlineBranchDirection Direction() const { return direction_; }
  /// Those that take the line's colour, and move if they are belts.
  const std::vector<Ref<MeshView>>& Renderers() const { return renderers_; }
  /// As soon as it is shown, people walk round it.
  Task<> BakeForAStar();
  void PlayParticle();

 protected:
  DESCRIBED(ProductlineBranchItemBase);

 private:
  ProductlineBranchDirection direction_ = ProductlineBranchDirection::Left;
  Ref<BoxCollider> colliderPL_;
  Ref<ParticleView> particleSystemPL_;
  std::vector<Ref<MeshView>> renderers_;
};

/// Where a branch leaves its line.
class ProductlineBranchJoint final : public ProductlineBranchItemBase {
 public:
  /// By how many branches follow: 0, 1 or 2.
  void ChangeModel(int connectedBranchCountForward);
  Object& RotationPivot() const { return *rotationPivot_; }
  Object& CameraPoint() const { return *cameraPoint_; }

 private:
  DESCRIBED(ProductlineBranchJoint);
  std::vector<Ref<Object>> modelsByBranchCountForward_;  // one may serve several counts
  Ref<Object> rotationPivot_, cameraPoint_;
};

/// The end of a branch: a board, or a machine that unpacks and peels, with places for the cutter and the baskets.
class ProductlineBranchCutPoint final : public ProductlineBranchItemBase {
 public:
  void SetIsUnpack(bool isUnpack);
  bool IsUnpack() const { return isUnpack_; }
  /// Throws std::invalid_argument unless it is 1 or 2.
  void ChangeModel(int productCountOnBranch);
  void OnCut(const ProductAccessor& product);

  Object& GetAnimPoint() const { return isUnpack_ ? *unpackAnimPoint_ : *cuttableAnimPoint_; }
  Object& GetStockPoint() const { return *stockPoint_; }
  Object& CutterPoint() const { return *cutterPoint_; }
  Object& CutterUnpackPoint() const { return *cutterUnpackPoint_; }
  Object& CameraPoint() const { return *cameraPoint_; }

 private:
  DESCRIBED(ProductlineBranchCutPoint);
  Ref<Object> unpackMachine_, legsParent_, singleModel_, doubleModel_;
  Ref<Object> cuttableAnimPoint_, unpackAnimPoint_, stockPoint_, cutterPoint_, cutterUnpackPoint_, cameraPoint_;
  Ref<PreparationSounds> sounds_;  // a ghost has none
  bool isUnpack_ = false;
};

}  // namespace ladle::world
