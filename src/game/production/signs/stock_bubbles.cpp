#include "game/production/signs/stock_bubbles.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ProductStockUI, iconSprite_, stockText_)
FIELDS_OF(ProductStockUIShowerView, UIOpenerMono, bubble_, stock_, openDuration_, closeDuration_, remainOpenDuration_,
          closeAfterAWhile_)
METHODS(ProductStockUIShowerView, GoToProduct)
FIELDS_OF(BoostedStockUIShowerView, ExpandableWorldUIShower, canvas_, productImage_, productCountText_,
          productNameText_)
FIELDS_OF(ProductCutUI, IconedWorldUIBase, iconSprite_, group_, height_)

// Over a basket

void ProductStockUI::SetIconAddress(const std::string& address) {
  iconSprite_->SetIcon(address);
}

void ProductStockUI::SetStock(int stock, int max) {
  stockText_->setText(std::to_string(stock) + "/" + std::to_string(max));
}

void ProductStockUIShowerView::Setup(const std::string& identifier) {
  if (identifier != identifier_) HideUI();
  identifier_ = identifier;
  stock_->SetIconAddress(products_->Get(identifier).IconAddress());
  RefreshCount();
}

void ProductStockUIShowerView::RefreshCount() {
  const ProductAccessor& product = products_->Get(identifier_);
  stock_->SetStock(product.OwnedAmount(), product.GetCurrentMaxStock());
}

void ProductStockUIShowerView::ShowUI() {
  if (isOpen_) return;
  RefreshCount();
  isOpen_ = true;
  panels_->UIOpened(*this);
  whileOpen_ += panels_->RegisterToOtherUIOpen(*this);
  whileOpen_ += products_->Get(identifier_).RegisterToStockChange([this](const std::string&) {
    if (!isEnding()) RefreshCount();
  });
  whileOpen_ += signals_->on<ProductlineUIOpenedEvent>([this](const ProductlineUIOpenedEvent&) { HideUI(); });
  PopIn(*bubble_, openDuration_);
  opening_ = {};
  StayOpen(opening_.token()).forget();
}

/// A finger that slips while it taps must not close it again.
Task<> ProductStockUIShowerView::StayOpen(CancelToken token) {
  if (!co_await seconds(openDuration_, token).quietly()) co_return;
  whileOpen_ += camera_->RegisterToCameraMove([this] { HideUI(); });
  if (!closeAfterAWhile_) co_return;
  if (co_await seconds(remainOpenDuration_, token).quietly()) HideUI();
}

void ProductStockUIShowerView::HideUI() {
  if (!std::exchange(isOpen_, false)) return;
  opening_.cancel();
  whileOpen_ = {};
  if (bubble_) PopOut(*bubble_, closeDuration_);
}

void ProductStockUIShowerView::GoToProduct() {
  OpenUI(canvasAccessor_->ProductLineUIIdentifier(),
         ProductLineContextData{products_->Get(identifier_).BelongingProductLine(), "ProductWorldUI", identifier_});
  HideUI();
}

// Over a shelf

void BoostedStockUIShowerView::ShowUI(const std::string& identifier) {
  const ProductAccessor& product = products_->Get(identifier);
  productImage_->SetIcon(product.IconAddress());
  productNameText_->setKey("World/" + product.ProductName());
  canvas_->setActive(true);
}

void BoostedStockUIShowerView::SetProductCount(int count) {
  productCountText_->setText("+" + std::to_string(count));
}

void BoostedStockUIShowerView::HideUI() {
  if (canvas_) canvas_->setActive(false);
}

// What rises

void ProductCutUI::SetIconAddress(const std::string& address) {
  iconSprite_->SetIcon(address);
}

Tween ProductCutUI::OpenAnim() {
  constexpr double duration = 1.5;
  group_->setAlpha(1);
  Tween fade = tweenValue(*this, 1, 0, duration, [this](float alpha) { group_->setAlpha(alpha); }).ease(Ease::InQuad);
  return Sequence(*this).append(FloatUp(height_, duration)).join(fade).play(scene());
}

}  // namespace ladle::world
