#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/data/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/world_core/forward.hpp"

/// The cards on which offers are bought. Each is set up once.
namespace ladle::world::inline ui {

class FloatingText;
class ShopInfoBox;
class ShopOfferTypeElement;
class ShopUI;
class SingleFlightManager;

/// What the card in the popup and those in the shop share. It shows three dots until the store has told the price.
class ShopOfferUIElementView : public Component {
 public:
  /// From a prefab of the offers' bundles, which must be loaded. Throws when that is no such card.
  template <class Card>
  static Card& Make(zeph::IAssetProvider& assets, const std::string& address, const std::string& name, Object& parent) {
    return dynamic_cast<Card&>(MakeAny(assets, address, name, parent));
  }

  void OnClick();
  /// Explains the manager, and leads back.
  void OnInfoButtonClicked();
  /// Shows the price of now; or, while the store is asked for this offer from anywhere, that he has to wait.
  void Refresh();
  bool IsPaying() const { return isPaying_; }
  /// It no longer follows the game.
  void Clear();

 protected:
  using Price = ShopOfferElementData::Price;
  DESCRIBED(ShopOfferUIElementView);
  void Setup(const ShopOfferAccessor& offer, ShopUI* shopUI);
  void ShowPrices();
  const std::string& ProductId() const;

  /// What the button shows, and the store is asked for.
  virtual Price PriceToPay() const = 0;
  virtual void Pay(std::string costProductId, PersistentPendingPurchaseData goods) = 0;
  virtual void OnStoreIsSlow() {}
  virtual void OnPurchaseSuccessful() {}
  virtual std::function<void()> WayBack() const = 0;

  const ShopOfferAccessor* offer_ = nullptr;
  Ref<ShopOfferTypeElement> typedElementComponent_;
  Ref<Label> buyButtonText_;
  Subscriptions listening_;

  ShopOfferShopDataLoaderSystem* prices_ = nullptr;
  StorePurchaseSystem* purchases_ = nullptr;
  ShopOfferManager* manager_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;

 private:
  static ShopOfferUIElementView& MakeAny(zeph::IAssetProvider& assets, const std::string& address,
                                         const std::string& name, Object& parent);
  PersistentPendingPurchaseData Goods(Price price) const;
  bool IsBeingPaid() const;
  Task<> WaitForTheStore();

  Ref<Object> oldPrice_;  // struck out
  Ref<Label> oldPriceText_;
  ShopOfferPlace place_ = ShopOfferPlace::Popup;
  bool isPaying_ = false;
  WANTS(ShopOfferUIElementView, prices_, purchases_, manager_, canvases_, screens_);
};

/// Sells at the discount for as long as it is shown, and is claimed where it stands.
class ShopOfferPopupCard final : public ShopOfferUIElementView {
 public:
  /// The popup's close button goes when there is something to claim, and is back if that fails.
  void Setup(const ShopOfferAccessor& offer, Object& closeButton);

  /// Why he has not got it.
  void Tell(const std::string& key);
  void OnClaimClicked();
  /// Claims what is paid for; who has tried that in vain may leave.
  void OnCloseClicked();
  /// False when there is a purchase that cannot be granted.
  bool Grant();

 private:
  DESCRIBED(ShopOfferPopupCard);
  Price PriceToPay() const override { return Price::Discounted; }
  void Pay(std::string costProductId, PersistentPendingPurchaseData goods) override;
  void OnStoreIsSlow() override;
  std::function<void()> WayBack() const override;
  void SwitchToClaimLayout();
  void StartFlights();

  std::vector<Ref<Object>> whileOffered_, whenPurchased_;
  Ref<Object> closeButton_;
  Ref<Rectangle> claimButton_;
  Ref<FloatingText> failureText_;
  Ref<ShopInfoBox> notice_;
  Ref<Label> noticeText_;

  std::vector<ShopOfferContentWrapper> goods_;  // that are paid for

  const ShopMappingAccessor* mapping_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  SignalBus* signals_ = nullptr;
  bool isOwed_ = false, hasFailed_ = false;
  WANTS(ShopOfferPopupCard, mapping_, flights_, signals_);
};

/// Sells at the discount while its offer is offered, and at the full price otherwise.
class ShopOfferShopCard final : public ShopOfferUIElementView {
 public:
  void Setup(const ShopOfferAccessor& offer, ShopUI& shopUI);
  void SetActiveRibbon(bool active);

 private:
  DESCRIBED(ShopOfferShopCard);
  Price PriceToPay() const override;
  void Pay(std::string costProductId, PersistentPendingPurchaseData goods) override;
  void OnPurchaseSuccessful() override;
  std::function<void()> WayBack() const override;

  Ref<Object> ribbon_;
  bool claimRewardsWithoutPopup_ = false;  // for the manager, who has a popup of her own
  Ref<ShopUI> shopUI_;
};

}  // namespace ladle::world::inline ui
