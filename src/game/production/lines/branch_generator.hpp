/*
 * Maps the products of a line to branches and slots, and answers questions about the camera from
 * the number of branches made so far. Inject() fills in the services, and SetId() the line and the
 * places, so looking up a product or starting a preview has to wait until SetId() has got that
 * far. The middle and the preview point need at least one branch, as both read the list through
 * at(), which throws when it is empty.
 */
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "foundation/preview/previewer.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/branch.hpp"
#include "game/production/lines/productline_ui_channel.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world {

inline namespace decorations {
class QuorShaderGroupSkinManager;
}
inline namespace ui {
class DecorationSpotIndicatorUI;
}

/// Grows a line as its products are unlocked, two to a branch, and previews the next one under the line's identifier.
/// A line may be a decoration spot: then those meshes of its branches that are tagged "Skinned" wear the skin.
class ProductlineBranchGenerator final : public Component,
                                         public zeph::IPreviewable,
                                         public IProductlinePreviewDataProvider {
 public:
  using BranchFactory = Factory<ProductlineBranch, ProductlineBranchData>;
  INJECT(ProductlineBranchGenerator,
         (zeph::IZephLogger & logger, ProductLineContextAccessor& lines, ProductContextAccessor& products,
          ProductlineBranchItemProvider& provider, BranchFactory makeBranch, zeph::IPreviewer& previewer,
          ProductlineUIChannel& channel));

  Task<> SetId(std::string id);
  bool BranchesReady() const { return branchesReady_; }

  struct Place {
    ProductlineBranch& branch;
    int idxAtBranch;
  };
  /// Both throw std::out_of_range when there is no such branch.
  Place GetBranch(const std::string& productIdentifier) const;
  // A negative index becomes a huge one in the cast, so at() throws for it as well.
  ProductlineBranch& GetBranch(int index) const { return *generatedBranches_.at(std::size_t(index)); }

  Task<std::string> GetUniqueIdentifier() override { co_return identifier_; }
  Task<> ActivatePreview() override;
  Task<> DeactivatePreview() override;

  /// Those that were only previewed count too.
  int BranchCount() const override { return int(generatedBranches_.size()); }
  // Rounds down: 1 for four branches, 2 for five.
  int MiddleBranchIndex() const { return (BranchCount() - 1) / 2; }
  Object& MiddleTransform() const override { return GetBranch(MiddleBranchIndex()).CenterCameraPoint(); }
  Object& PreviewTransform() const override { return GetBranch(BranchCount() - 1).PreviewCameraPoint(); }
  // The integer division makes the size grow with every second branch: with the default values one
  // or two branches give 7.5, and three give 9.
  float CameraOrtSize() const override {
    return baseCameraOrtSize_ + float((BranchCount() + 1) / 2) * ortSizePerBranch_;
  }

 private:
  DESCRIBED(ProductlineBranchGenerator);
  void destroyed() override;
  void OnProductUnlocked(int position);
  Task<> DressNewMeshes();
  void GenerateBranch(int index);
  ProductlineBranch& CreateBranch(int index);
  void StartPreview(int index, int productCount, int connectedBranchCountForward);

  float unlockVisualDelay_ = 0.3f;
  std::vector<ProductlineBranchData> firstTwoBranchPositions_;
  float baseCameraOrtSize_ = 6, ortSizePerBranch_ = 1.5f;
  Colour colour_;
  Ref<BeltDrive> drive_;
  Ref<QuorShaderGroupSkinManager> skinManager_;
  Ref<DecorationSpotIndicatorUI> decorationSpotIndicator_;

  zeph::IZephLogger* logger_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  ProductlineBranchItemProvider* provider_ = nullptr;
  // Empty until Inject(), and used without a test when a branch is made.
  std::optional<BranchFactory> makeBranch_;
  Ref<zeph::IPreviewer> previewer_;
  Ref<ProductlineUIChannel> channel_;

  std::string identifier_;
  // Null until SetId() has found the line.
  ProductLineAccessor* line_ = nullptr;
  std::optional<ProductlineBranchItemDataCalculator> places_;
  std::vector<Owned<ProductlineBranch>> generatedBranches_;
  // These do not own: they point to branches held by generatedBranches_, and the list is emptied
  // when the preview ends.
  std::vector<ProductlineBranch*> branchesOnPreview_;
  // The meshes that the skin manager has been given so far.
  std::vector<Ref<MeshView>> dressed_;
  bool branchesReady_ = false;
  Subscriptions listening_;
};

}  // namespace ladle::world
