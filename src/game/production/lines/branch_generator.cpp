/*
 * Turns unlocks into branches and shows what the next purchase would bring. SetId() waits for the
 * provider and then listens to the products of the line; an unlock passes through
 * OnProductUnlocked() to GenerateBranch(), which also updates the branches behind the new one.
 * Previews draw on the same list: CreateBranch() may add a branch ahead of its purchase, and
 * GenerateBranch() later finds it there and sets it up. Inject() has to run before SetId().
 */
#include "game/production/lines/branch_generator.hpp"

#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/decoration/skins/quor_shader_skin_managers.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/production/lines/belt_drive.hpp"
#include "game/production/lines/pieces/branch_item_provider.hpp"
#include "kernel/contains.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ProductlineBranchGenerator, unlockVisualDelay_, firstTwoBranchPositions_, baseCameraOrtSize_, ortSizePerBranch_,
       colour_, drive_, skinManager_, decorationSpotIndicator_)

constexpr int perBranch = ProductlineBranch::capacity;

void ProductlineBranchGenerator::Inject(zeph::IZephLogger& logger, ProductLineContextAccessor& lines,
                                        ProductContextAccessor& products, ProductlineBranchItemProvider& provider,
                                        BranchFactory makeBranch, zeph::IPreviewer& previewer,
                                        ProductlineUIChannel& channel) {
  logger_ = &logger;
  lines_ = &lines;
  products_ = &products;
  provider_ = &provider;
  makeBranch_ = makeBranch;
  previewer_ = previewer;
  channel_ = channel;
}

Task<> ProductlineBranchGenerator::SetId(std::string id) {
  identifier_ = std::move(id);
  co_await when([this] { return provider_->ProviderReady(); });
  try {
    line_ = &lines_->Get(identifier_);
    // Filled before the registrations below, since the unlock handler asks it for the place of a
    // new branch.
    places_.emplace(firstTwoBranchPositions_);
    int position = 0;
    for (auto& product : line_->ProducedProducts())
      listening_ += products_->Get(product).RegisterToUnlock([this, at = position++] { OnProductUnlocked(at); });
    previewer_->RegisterPreviewable(*this).forget();
    channel_->RegisterPreviewDataProvider(*this).forget();
    // Set last: branches generated before this are simply there, and later ones drop in. After an
    // exception it stays false, and destroyed() then unregisters nothing.
    branchesReady_ = true;
  } catch (const std::exception& failure) {
    logger_->E("An exception occured while setting id for PLBranchGenerator: {0} || {1}",
               {identifier_, std::string(failure.what())});
  }
}

void ProductlineBranchGenerator::destroyed() {
  listening_.clear();
  branchesOnPreview_.clear();
  if (!branchesReady_) return;
  if (channel_) channel_->UnregisterPreviewDataProvider(*this);
  if (previewer_) previewer_->UnregisterPreviewable(*this);
}

ProductlineBranchGenerator::Place ProductlineBranchGenerator::GetBranch(const std::string& productIdentifier) const {
  const int position = line_->GetIndexOfProduct(productIdentifier);
  // Without this test a position of -1 would pass for branch 0, as -1 / 2 is 0.
  if (position < 0) throw std::out_of_range(identifier_ + " does not make " + productIdentifier);
  return {GetBranch(position / perBranch), position % perBranch};
}

// Growing

void ProductlineBranchGenerator::OnProductUnlocked(int position) {
  // A save from other content may own a product without those before it: then they get their places too.
  const int index = position / perBranch;
  // Position 5 needs branch 2, so branches 0 and 1 are generated first if they are missing or were
  // only previewed.
  for (int each = 0; each <= index; ++each)
    if (each >= BranchCount() || !GetBranch(each).IsCreated()) GenerateBranch(each);
  // The count is tested because a later branch may have filled this one already; another call
  // would then set its forward connections back to 0.
  if (position % perBranch && GetBranch(index).ProductCount() < perBranch)
    GetBranch(index).ChangeBranchModels(perBranch, 0);
  if (skinManager_) DressNewMeshes().forget();
}

Task<> ProductlineBranchGenerator::DressNewMeshes() {
  co_await nextFrame();  // a new spot has yet to read the player's choice, which a change would overwrite
  co_await endOfFrame();
  for (MeshView* mesh : object().getAllBelow<MeshView>()) {
    // The search runs over the meshes again after each unlock, and dressed_ keeps one from being
    // added twice.
    if (mesh->object().tag() != "Skinned" || contains(dressed_, Ref<MeshView>(mesh))) continue;
    skinManager_->AddRenderer({dressed_.emplace_back(mesh)});
  }
  const int skin = skinManager_->LatestSetSkinIndex();
  if (skinManager_->Validate(skinManager_->Cluster().skins.at(std::size_t(skin)).skinID))
    co_await skinManager_->Change(skin, {});
}

void ProductlineBranchGenerator::GenerateBranch(int index) {
  ProductlineBranch& branch = CreateBranch(index);
  branch.Setup(unlockVisualDelay_);
  if (branchesReady_) branch.DropIn();
  if (index >= 1) GetBranch(index - 1).ChangeBranchModels(perBranch, 1);
  // Branch 0 gets its first connection from branch 1 and its second from branch 2, while branch 1
  // stays at one when branch 3 comes.
  if (index >= 2 && index % 2 == 0) GetBranch(index - 2).ChangeBranchModels(perBranch, 2);
}

ProductlineBranch& ProductlineBranchGenerator::CreateBranch(int index) {
  if (index < BranchCount()) return GetBranch(index);
  if (index > BranchCount()) {
    throw std::out_of_range("ProductlineBranchGenerator: trying to generate new branch with wrong index: Index: " +
                            std::to_string(index) + " But there are " + std::to_string(BranchCount()) + " branches.");
  }
  ProductlineBranchData data = places_->GetData(index);
  data.branchIndex = index;
  data.productlineIdentifier = identifier_;
  ProductlineBranch& branch = *generatedBranches_.emplace_back((*makeBranch_)(data));
  branch.SetColour(colour_);
  drive_->Add(branch.GetRenderers());
  // Both values depend on the number of branches, which has just grown.
  if (decorationSpotIndicator_) decorationSpotIndicator_->OverrideZoomValues(MiddleTransform(), CameraOrtSize());
  return branch;
}

// Previews

Task<> ProductlineBranchGenerator::ActivatePreview() {
  const ProductAccessor* next = line_->GetFirstLockedProduct();
  if (!next) co_return;
  const int position = line_->GetIndexOfProduct(next->Identifier()), index = position / perBranch;
  // An odd position is the second product of a branch that is already there. An even one needs a
  // new branch, which stays in the list after the preview.
  if (position % perBranch) {
    StartPreview(index, perBranch, 0);
    co_return;
  }
  CreateBranch(index);
  StartPreview(index, 1, 0);
  // For position 4 this gives branch 1 a ghost joint that leads on to branch 2; for position 2
  // branch 0 is left as it is.
  if (index >= 1 && index % 2 == 0) StartPreview(index - 1, perBranch, 1);
}

void ProductlineBranchGenerator::StartPreview(int index, int productCount, int connectedBranchCountForward) {
  GetBranch(index).StartPreview(productCount, connectedBranchCountForward, index == BranchCount() - 1);
  branchesOnPreview_.push_back(&GetBranch(index));
}

Task<> ProductlineBranchGenerator::DeactivatePreview() {
  for (ProductlineBranch* branch : std::exchange(branchesOnPreview_, {})) branch->EndPreview().forget();
  co_return;
}

}  // namespace ladle::world
