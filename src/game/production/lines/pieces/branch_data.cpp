/*
 * Generates the places of further branches on demand and keeps them, so that an index asked for
 * twice gives the same objects. Fewer than three places at the start make the constructor throw
 * from at(2).
 */
#include "game/production/lines/pieces/branch_data.hpp"

#include <stdexcept>

namespace ladle::world {

FIELDS(ProductlineBranchData, jointPosition, branchCutPointPosition, direction)

ProductlineBranchItemDataCalculator::ProductlineBranchItemDataCalculator(std::vector<ProductlineBranchData> first)
    : generatedTransforms_(std::move(first)),
      threeJointDifferenceVector_(generatedTransforms_.at(2).jointPosition->position() -
                                  generatedTransforms_.at(0).jointPosition->position()) {}

ProductlineBranchData ProductlineBranchItemDataCalculator::GetData(int idx) {
  if (idx < 0)
    throw std::out_of_range("PLBranchCalculator: invalid index to generate transforms: " + std::to_string(idx));
  // Fills every gap up to idx: with three places given, GetData(4) makes 3 from 1, then 4 from 2.
  // Taking the last but one keeps the direction alternating if the given ones do.
  for (std::size_t i = generatedTransforms_.size(); i <= std::size_t(idx); ++i) {
    const ProductlineBranchData source = generatedTransforms_[i - 2];
    generatedTransforms_.push_back({StepFrom(*source.jointPosition, "J" + std::to_string(i)),
                                    StepFrom(*source.branchCutPointPosition, "C" + std::to_string(i)),
                                    source.direction});
  }
  return generatedTransforms_[std::size_t(idx)];
}

Object& ProductlineBranchItemDataCalculator::StepFrom(const Object& anchor, std::string name) const {
  Object& next = anchor.parent()->addChild(std::move(name));
  // Gives rotation and scale. The position follows in world space, where the step was measured; in
  // the other order this line would undo it.
  next.setLocalPose(anchor.localPose());
  next.setPosition(anchor.position() + threeJointDifferenceVector_);
  return next;
}

}  // namespace ladle::world
