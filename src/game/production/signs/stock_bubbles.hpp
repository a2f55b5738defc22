#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/production/signs/expandable_world_ui_shower.hpp"
#include "game/production/signs/iconed_world_ui_base.hpp"
#include "game/production/signs/single_open_ensurer.hpp"
#include "game/world_core/interfaces/camera.hpp"

namespace ladle::world {

/// A product's icon, and how much there is of it.
class ProductStockUI final : public Component {
 public:
  void SetIconAddress(const std::string& address);
  void SetStock(int stock, int max);

 private:
  DESCRIBED(ProductStockUI);
  Ref<zeph::AssetIcon> iconSprite_;
  Ref<Label> stockText_;
};

/// Over a basket that was tapped: how much there is of its product, and the way to its line's panel. It closes after a
/// while, when the floor is dragged, and when another one or that panel opens.
class ProductStockUIShowerView final : public UIOpenerMono, public ISingleOpenableUI {
 public:
  void Setup(const std::string& identifier);
  void ShowUI();
  void HideUI();
  void GoToProduct();

  std::string GetUniqueIdentifier() const override { return identifier_; }
  void OnOtherUIOpened(const std::string&) override { HideUI(); }

 private:
  DESCRIBED(ProductStockUIShowerView);
  void RefreshCount();
  Task<> StayOpen(CancelToken token);

  Ref<Object> bubble_;
  Ref<ProductStockUI> stock_;
  float openDuration_ = 0.2f, closeDuration_ = 0.14f, remainOpenDuration_ = 4;
  bool closeAfterAWhile_ = true;

  ProductContextAccessor* products_ = nullptr;
  ICameraRegistry* camera_ = nullptr;
  UISingleOpenEnsurer* panels_ = nullptr;
  SignalBus* signals_ = nullptr;
  std::string identifier_;
  bool isOpen_ = false;
  CancelSource opening_;
  Subscriptions whileOpen_;
  WANTS(ProductStockUIShowerView, products_, camera_, panels_, signals_);
};

/// Over a shelf, for as long as it holds what a boost has brought.
class BoostedStockUIShowerView final : public ExpandableWorldUIShower {
 public:
  void ShowUI(const std::string& identifier);
  void SetProductCount(int count);
  void HideUI();

 private:
  DESCRIBED(BoostedStockUIShowerView);
  Ref<Object> canvas_;
  Ref<zeph::AssetIcon> productImage_;
  Ref<Label> productCountText_, productNameText_;
  ProductContextAccessor* products_ = nullptr;
  WANTS(BoostedStockUIShowerView, products_);
};

/// A product that has just been made: with ShowIcon() it rises and fades.
class ProductCutUI final : public IconedWorldUIBase {
 public:
  void SetIconAddress(const std::string& address);

 private:
  DESCRIBED(ProductCutUI);
  Tween OpenAnim() override;

  Ref<zeph::AssetIcon> iconSprite_;
  Ref<CanvasGroup> group_;
  float height_ = 5;
};

}  // namespace ladle::world
