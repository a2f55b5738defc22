#pragma once
#include <string>
#include <vector>

#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// The side of its line to which a branch grows, as the products see it.
enum class ProductlineBranchDirection { Left, Right };
ENUM(ProductlineBranchDirection, Left, Right)

/// Where one branch stands.
struct ProductlineBranchData {
  Ref<Object> jointPosition, branchCutPointPosition;
  ProductlineBranchDirection direction = ProductlineBranchDirection::Left;
  std::string productlineIdentifier{};
  int branchIndex = 0;
  DESCRIBED(ProductlineBranchData);
};

/// Goes on where the places of a prefab end: each further branch is like the last but one, a step along the line.
class ProductlineBranchItemDataCalculator {
 public:
  /// At least three: the step is that from the first to the third.
  explicit ProductlineBranchItemDataCalculator(std::vector<ProductlineBranchData> first);
  ProductlineBranchData GetData(int idx);

 private:
  Object& StepFrom(const Object& anchor, std::string name) const;

  std::vector<ProductlineBranchData> generatedTransforms_;
  glm::vec3 threeJointDifferenceVector_;
};

}  // namespace ladle::world
