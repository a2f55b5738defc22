/*
 * A development tool that goes through a list of products and gives the animated model below each
 * the same position.
 */
#include "game/presentation/development/development_script.hpp"
#include "game/production/lines/cuttable_product.hpp"
#include "kernel/class.hpp"

namespace ladle::world {

/// Puts the animated models of several products in one place.
class ProductPrefabTransformFixer final : public DevelopmentScript {
 public:
  void FixTheTransform() {
    // Products without a ProductAnimationManager below them are passed over; the others have only
    // that model moved, not the product itself.
    for (auto& product : targetProducts_)
      if (auto* model = product->object().getBelow<ProductAnimationManager>())
        model->object().setPosition(targetVector_);
  }

 private:
  DESCRIBED(ProductPrefabTransformFixer);
  glm::vec3 targetVector_{0};
  std::vector<Ref<CuttableProduct>> targetProducts_;
};

FIELDS(ProductPrefabTransformFixer, targetVector_, targetProducts_)
METHODS(ProductPrefabTransformFixer, FixTheTransform)

}  // namespace ladle::world
