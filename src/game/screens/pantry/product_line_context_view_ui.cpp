/*
 * Fills a sheet with one row for each product of a line and moves the camera to that line. Opening
 * and the arrows both go through SetupForProductLine, which clears away the former line, builds
 * the rows, scrolls and then waits for the next unlock. That unlock locks the panel, moves the
 * camera and asks for the celebration canvas; when the celebration closes, AwaitNextProduct frees
 * the panel and waits again. The pointer line_ is shared by nearly all steps, and those that
 * build, scroll or wait need it set.
 */
#include <algorithm>
#include <map>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/preview/previewer.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/scrollable_holder.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/production/lines/productline_ui_channel.hpp"
#include "game/screens/pantry/single_product_ui.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The pantry: the products of one line, on which the camera rests meanwhile. Arrows lead to the other lines that the
/// player owns. When he unlocks a line's next product, the panel waits while it is built and celebrated.
class ProductLineContextViewUI final : public UICanvasBase<ProductLineContextData> {
 public:
  void NextProductLineClicked() { Step(1); }
  void PreviousProductLineClicked() { Step(-1); }
  /// No touch gets through to it meanwhile.
  void LockUI(bool locked) { uiLock_->setActive(locked); }

 private:
  DESCRIBED(ProductLineContextViewUI);
  void OnAwake() override;
  void OnUIOpened(const ProductLineContextData& data) override;
  void OnUIClosed(bool closedByFullscreen) override;
  ProductLineContextData Sample() override { return {.OpenType = "Footer"}; }

  std::vector<ProductLineAccessor*> UnlockedLines() const;
  float HeightFor(std::size_t products) const;
  void ShowArrows();
  void FitTo(const ProductLineAccessor& line);
  void SetHeight(float height);
  int UnlockableRow(const ProductLineAccessor& line) const;
  ProductLineAccessor& ChooseLine() const;
  void Step(int by);
  void SetupForProductLine(ProductLineAccessor& line, const std::string& product);
  void CleanupForProductLine();

  void FillList();
  // The height depends on the lock alone, so a row has to be measured again when its product is
  // unlocked.
  float HeightOf(const ProductUIData& data) const { return data.IsUnlocked ? rowHeight_ : lockedRowHeight_; }
  void ProductDataChanged(int row);
  void Scroll(const std::string& product);
  void SetProductUnlockDataText();

  void AwaitNextProduct();
  void SetPreview(bool isShown);
  Task<> PlayUnlockAnimation(CancelToken token);
  IProductlinePreviewDataProvider* LineInTheRoom() const;

  Ref<Label> title_, unlockedText_;
  Ref<zeph::AssetIcon> titleIcon_;
  Ref<ScrollableList> list_;
  Ref<Rectangle> panel_, view_;  // the second is what the first leaves free
  Ref<Object> arrows_, uiLock_;
  Ref<HCSpendUI> hcSpendUI_;
  Ref<SingleFlightManager> flights_;
  float rowHeight_ = 288, lockedRowHeight_ = 262;
  float headHeight_ = 150, rowPitch_ = 304, mostHeight_ = 1240, arrowsAbove_ = 230;
  float scrollOffset_ = 0.45f, scrollPivot_ = 0.5f, scrollSeconds_ = 1;
  float cameraSpeedForFocusBranch_ = 5, cameraSpeedForFocusPL_ = 6, productUnlockedCameraLockOrtSize_ = 9;
  float delayUntilSuccessfulUnlockUI_ = 1;

  ProductLineContextAccessor* lines_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  ProductlineUIChannel* channel_ = nullptr;
  zeph::IPreviewer* previewer_ = nullptr;
  CameraManager* camera_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;

  ProductLineAccessor* line_ = nullptr;  // none while it is closed
  // The subscriptions in whileShown_ point into these elements, so the vector may not grow, shrink
  // or be cleared while they last.
  std::vector<ProductUIDataConstructor> rows_;
  // Keyed by the line's identifier and kept after closing, so that a line can be shown again where
  // the player left it.
  std::map<std::string, ScrollHistoryHolder> scrollHistory_;
  // Set by AwaitNextProduct, and null when the line has no locked product left. Once it is
  // unlocked, ProductDataChanged holds the count back.
  const ProductAccessor* firstLockedProduct_ = nullptr;
  bool previewIsActive_ = false;
  float highest_ = 0;  // of the sheets of all lines that the player owns
  Tween fitting_;
  // Stops the wait inside PlayUnlockAnimation. Each unlock gets a new source, since a cancelled
  // one would stop the next animation too.
  CancelSource unlocking_;
  Subscriptions whileShown_;
  Subscription nextUnlock_, sentToShop_;
  WANTS(ProductLineContextViewUI, lines_, products_, channel_, previewer_, camera_, canvases_, screens_);
};

FIELDS_OF(ProductLineContextViewUI, CanvasUI, title_, unlockedText_, titleIcon_, list_, arrows_, uiLock_, hcSpendUI_,
          flights_, rowHeight_, lockedRowHeight_, panel_, view_, headHeight_, rowPitch_, mostHeight_, arrowsAbove_,
          scrollOffset_, scrollPivot_, scrollSeconds_, cameraSpeedForFocusBranch_, cameraSpeedForFocusPL_,
          productUnlockedCameraLockOrtSize_, delayUntilSuccessfulUnlockUI_)
METHODS(ProductLineContextViewUI, NextProductLineClicked, PreviousProductLineClicked, LockUI)

// Opening and closing

void ProductLineContextViewUI::OnAwake() {
  sentToShop_ = hcSpendUI_->RequestClose().add([this] { RequestClose(); });
  auto bind = [this](Object& row, int item) {
    need<SingleProductUI>(row).Setup(rows_.at(std::size_t(item)).Data(), {hcSpendUI_, flights_, ScreenSequenceID()});
  };
  list_->List().setRows({.bind = bind, .release = [](Object& row, int) { need<SingleProductUI>(row).Exit(); }});
  list_->List().prepare(4);
}

void ProductLineContextViewUI::OnUIOpened(const ProductLineContextData& data) {
  // This comes before the line is set up, because SetHeight places the arrows by the highest_ that
  // is worked out here.
  ShowArrows();
  const std::string& line = data.ProductLineIdentifier;
  SetupForProductLine(line.empty() ? ChooseLine() : lines_->Get(line), data.ProductIdentifier);
  whileOpen_ += Signals().on<SuccessfulProductUnlockClosed>([this] { AwaitNextProduct(); });
  Signals().fire(ProductlineUIOpenedEvent{});
}

// Without a line there is nothing to clear and the camera is left alone.
void ProductLineContextViewUI::OnUIClosed(bool) {
  if (!line_) return;
  CleanupForProductLine();
  camera_->CameraLockDeactivated();
}

// The line that is shown

std::vector<ProductLineAccessor*> ProductLineContextViewUI::UnlockedLines() const {
  std::vector<ProductLineAccessor*> unlocked;
  lines_->ForAllProductLineAccessors([&](ProductLineAccessor& line) {
    if (line.IsUnlocked()) unlocked.push_back(&line);
  });
  return unlocked;
}

// A line with fewer than two products gets the sheet of two, and long lines stop at the limit and
// scroll. With the default sizes, one product gives 150 + 2 * 304 = 758, three give 1062, and four
// would give 1366 but are held to 1240.
float ProductLineContextViewUI::HeightFor(std::size_t products) const {
  return std::min(headHeight_ + float(std::max(products, std::size_t(2))) * rowPitch_, mostHeight_);
}

/// Above the highest sheet that they lead to, so that they stay under the finger.
void ProductLineContextViewUI::ShowArrows() {
  std::vector<ProductLineAccessor*> unlocked = UnlockedLines();
  arrows_->setActive(unlocked.size() > 1);
  highest_ = 0;
  for (const ProductLineAccessor* line : unlocked)
    highest_ = std::max(highest_, HeightFor(line->ProducedProducts().size()));
}

/// No paper covers the room in vain.
void ProductLineContextViewUI::FitTo(const ProductLineAccessor& line) {
  const float height = HeightFor(line.ProducedProducts().size());
  fitting_.kill();
  // Here line_ is still the former line. If there is none, the panel is just opening and takes its
  // height at once; otherwise it glides from the height it has now, even if an earlier glide was
  // cut short.
  if (!line_) return SetHeight(height);
  fitting_ = tweenValue(*this, panel_->sizeDelta().y, height, 0.2, [this](float now) { SetHeight(now); });
  fitting_.realTime();
}

void ProductLineContextViewUI::SetHeight(float height) {
  panel_->setSizeDelta({0, height});
  view_->setOffsets({0, height}, view_->offsetMax());
  // With highest_ at 1240, a sheet of 758 puts the arrows at 230 + 482 = 712, and 758 + 712 is the
  // same 1470 as 1240 + 230. The lower limit of zero matters when the sheet is higher than
  // highest_, which counts unlocked lines only.
  need<Rectangle>(*arrows_).setAnchoredPosition({0, arrowsAbove_ + std::max(highest_ - height, 0.f)});
}

/// The first product that the player can unlock now, or -1.
int ProductLineContextViewUI::UnlockableRow(const ProductLineAccessor& line) const {
  // The result is used as a row number, so the line's index of a product must agree with the order
  // of ProducedProducts, in which FillList makes the rows.
  for (const std::string& identifier : line.ProducedProducts())
    if (products_->Get(identifier).CanBePurchased()) return line.GetIndexOfProduct(identifier);
  return -1;
}

// Takes the first owned line with something to unlock now, else the line of index 0, whether or
// not it is owned.
ProductLineAccessor& ProductLineContextViewUI::ChooseLine() const {
  for (ProductLineAccessor* line : UnlockedLines())
    if (UnlockableRow(*line) >= 0) return *line;
  return lines_->Get(lines_->GetProductLineIdentifierFromIndex(0));
}

void ProductLineContextViewUI::Step(int by) {
  std::vector<ProductLineAccessor*> unlocked = UnlockedLines();
  if (!line_ || unlocked.empty()) return;
  // Both numbers are signed, so a step back from the first line works: with three lines, (0 - 1 +
  // 3) % 3 is 2, the last one. A line that is not among the unlocked ones is found at the end, and
  // then either arrow leads to the first.
  auto count = std::ssize(unlocked), shown = std::ranges::find(unlocked, line_) - unlocked.begin();
  SetupForProductLine(*unlocked[std::size_t(shown == count ? 0 : (shown + by + count) % count)], "");
}

// The order matters. FitTo must see the former line to know whether to glide, the cleanup needs
// that line as well, and everything after the assignment works on the new one.
void ProductLineContextViewUI::SetupForProductLine(ProductLineAccessor& line, const std::string& product) {
  FitTo(line);
  CleanupForProductLine();
  line_ = &line;
  title_->setKey("World/" + line.DisplayName());
  titleIcon_->SetIcon(line.IconAddress());
  FillList();
  Scroll(product);
  AwaitNextProduct();
}

// Does nothing when no line is shown, so it can be called before the first line too. The scroll
// position is saved before FillList empties the list. The lock is lifted here because a cancelled
// unlock animation returns without doing so. The pointer is cleared last, since SetPreview may
// still need the line's identifier.
void ProductLineContextViewUI::CleanupForProductLine() {
  if (!line_) return;
  scrollHistory_[line_->Identifier()] = list_->History();
  whileShown_.clear();
  nextUnlock_.end();
  unlocking_.cancel();
  LockUI(false);
  hcSpendUI_->CloseUI();
  SetPreview(false);
  line_ = nullptr;
}

// Its rows

void ProductLineContextViewUI::FillList() {
  // The list lets go of its rows before their data is destroyed, because binding a row reads
  // rows_. The old subscriptions must have ended by now, which CleanupForProductLine sees to.
  list_->List().setItems(0);
  rows_.clear();
  std::vector<float> heights;
  for (const std::string& product : line_->ProducedProducts())
    heights.push_back(HeightOf(rows_.emplace_back(products_->Get(product)).Data()));
  list_->List().setItems(std::move(heights));
  // Subscribing waits until all rows are in place: a growing vector moves its elements, and each
  // handler keeps the address of its own. The counter is copied into each handler, so each one
  // knows its row.
  for (int row = 0; ProductUIDataConstructor & one : rows_)
    whileShown_ += one.RegisterToEvents([this, row = row++] { ProductDataChanged(row); });
}

// The new height goes in before the refresh, as an unlocked row is taller than a locked one.
void ProductLineContextViewUI::ProductDataChanged(int row) {
  list_->List().setHeight(row, HeightOf(rows_[std::size_t(row)].Data()));
  list_->List().refresh(row);
  // The line's next product counts when it has been celebrated.
  if (!firstLockedProduct_ || !firstLockedProduct_->IsUnlocked()) SetProductUnlockDataText();
}

/// To what was asked for, else to what can be unlocked now, else to where the player was, else to what comes next.
void ProductLineContextViewUI::Scroll(const std::string& product) {
  if (rows_.empty()) return;
  int row = product.empty() ? UnlockableRow(*line_) : line_->GetIndexOfProduct(product);
  // A line that was not shown before gets an empty entry here. A remembered place is used only if
  // its row is unlocked now; otherwise the search goes on to the next locked product.
  const ScrollHistoryHolder& left = scrollHistory_[line_->Identifier()];
  if (row < 0 && left.Index >= 0 && rows_.at(std::size_t(left.Index)).Data().IsUnlocked) return list_->ReturnTo(left);
  if (row < 0) {
    // When nothing is locked any more, the last row is taken: row 4 of five.
    const ProductAccessor* next = line_->GetFirstLockedProduct();
    row = next ? line_->GetIndexOfProduct(next->Identifier()) : int(rows_.size()) - 1;
  }
  list_->List().scrollToItem(row, scrollSeconds_, {scrollOffset_, scrollPivot_});
}

void ProductLineContextViewUI::SetProductUnlockDataText() {
  unlockedText_->setText(toText(products_->GetUnlockedProductAmount()) + "/" +
                         toText(int(products_->GetAllProductIdentifiers().size())));
}

// Its next product

/// The whole line in sight, with the ghost of a branch that would come.
void ProductLineContextViewUI::AwaitNextProduct() {
  // Runs for a new line, after a celebration, and when a celebration could not be opened, so it
  // has to undo the lock from the animation first.
  LockUI(false);
  SetProductUnlockDataText();
  ProductAccessor* next = line_->GetFirstLockedProduct();
  firstLockedProduct_ = next;
  // Only products with an even index get the preview: index 4 shows it, index 5 does not.
  SetPreview(next && next->ProductIndex() % 2 == 0);
  if (next) {
    nextUnlock_ = next->RegisterToUnlock([this] {
      // The fresh source is put in place before the old one is cancelled, and the token is then
      // taken from the fresh one.
      std::exchange(unlocking_, {}).cancel();
      PlayUnlockAnimation(unlocking_.token()).forget();
    });
  }
  if (auto* built = LineInTheRoom())
    camera_->CameraStableLock(built->MiddleTransform(), built->CameraOrtSize(), {}, cameraSpeedForFocusBranch_);
}

void ProductLineContextViewUI::SetPreview(bool isShown) {
  // The previewer hears of real changes only, and line_ is read only then. Repeated calls with the
  // same value therefore do nothing.
  if (std::exchange(previewIsActive_, isShown) != isShown) previewer_->SetToState(line_->Identifier(), isShown);
}

Task<> ProductLineContextViewUI::PlayUnlockAnimation(CancelToken token) {
  SetPreview(false);
  LockUI(true);
  if (auto* built = LineInTheRoom())
    camera_->CameraStableLock(built->PreviewTransform(), productUnlockedCameraLockOrtSize_, {}, cameraSpeedForFocusPL_);
  // When the line is changed or the panel closed during the wait, the animation ends here and the
  // cleanup has already lifted the lock.
  if (!co_await seconds(delayUntilSuccessfulUnlockUI_, token).quietly()) co_return;

  const std::string& celebration = screens_->SuccessfulProductUnlockedUIIdentifier();
  try {
    canvases_->RequestCanvas(celebration, CanvasOpenType::Additive);
  } catch (const std::exception& failure) {
    Logger().E("Exception at ProductLineContextViewUI.PlayUnlockAnimation : {0}", {std::string(failure.what())});
  }
  // If the celebration did not open, no signal of its closing will come and the panel would stay
  // locked, so the wait for the next product starts at once. The request may also have closed this
  // panel, hence the look at line_.
  if (line_ && !canvases_->IsCanvasOpen(celebration)) AwaitNextProduct();
}

/// None while there is nothing of it to look at.
IProductlinePreviewDataProvider* ProductLineContextViewUI::LineInTheRoom() const {
  IProductlinePreviewDataProvider* built = channel_->GetProvider(line_->Identifier());
  return built && built->BranchCount() > 0 ? built : nullptr;
}

}  // namespace ladle::world::inline ui
