#include "engine/prefab/prefabs.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/content_cell.hpp"
#include "game/shop/ui/purchased_items_data.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// Shows what the player has got in the shop. A purchase is granted by the claim, and by any other way out of the
/// screen.
class ShopPurchasedItemsUI final : public UICanvasBase<ShopPurchasedItemsUIData> {
 public:
  void OnClaimClicked();

 private:
  DESCRIBED(ShopPurchasedItemsUI);
  void OnUIOpened(const ShopPurchasedItemsUIData& data) override;
  void OnUIClosed(bool) override { EndShowing(); }
  void OnDismissed() override;
  ShopPurchasedItemsUIData Sample() override { return {.currenciesToClaim = {{"HC", 500}, {"BT", 10}, {"DT", 120}}}; }

  void EndShowing();
  ShopOfferSingleCurrencyItem& AddRow();
  /// False when there is a purchase that cannot be granted.
  bool Grant();

  Ref<Rectangle> claimButton_;
  std::string singleCurrencyItemPrefab_;
  Ref<Object> itemsParent_;
  Ref<ImageView> picture_;
  Ref<FloatingText> failureText_;

  StorePurchaseSystem* purchases_ = nullptr;
  const ShopMappingAccessor* mapping_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  Prefabs* prefabs_ = nullptr;

  std::string owedProductId_;
  std::vector<CurrencyValue> currencies_;  // that are still to fly
  std::vector<Ref<Object>> rows_;
  bool hasFailed_ = false;
  WANTS(ShopPurchasedItemsUI, purchases_, mapping_, flights_, prefabs_);
};

FIELDS_OF(ShopPurchasedItemsUI, CanvasUI, claimButton_, singleCurrencyItemPrefab_, itemsParent_, picture_, failureText_)
METHODS(ShopPurchasedItemsUI, OnClaimClicked)

/// No chest shows what is not in it.
static std::string PictureOf(const std::vector<CurrencyValue>& currencies,
                             const std::vector<ShopOfferContentWrapper>& contents) {
  if (currencies.size() == 1) return CurrencyLooks::Of(currencies[0].Identifier()).Hoard(5);
  if (!currencies.empty() || contents.empty()) return "drawings/hoards/mixed-5.png";
  const bool isManager = contents[0].OfferContentData.contentType == ShopContentType::ManagerOffer;
  return isManager ? "drawings/people/manager.png" : "drawings/offers/double-revenue.png";
}

void ShopPurchasedItemsUI::OnUIOpened(const ShopPurchasedItemsUIData& data) {
  EndShowing();  // it may have been open
  owedProductId_ = data.productId;
  currencies_ = data.currenciesToClaim;
  hasFailed_ = false;

  for (auto& row : std::exchange(rows_, {})) row->destroy();
  for (const CurrencyValue& currency : currencies_) {
    AddRow().Setup(currency);
    flights_->HoldBack(currency.Identifier(), currency.Amount());  // he has what was free
  }
  if (!data.productId.empty()) Logger().I("Purchased Items UI Opening. ProductID: " + data.productId);
  const auto contents = mapping_->ContentsOf(data.productId, data.isOffer);
  for (const ShopOfferContentWrapper& content : contents) {
    AddRow().Setup(content);
    if (content.OfferContentData.contentType == ShopContentType::CurrencyOffer)
      currencies_.push_back(content.OfferContentData.currencyContent.GetCurrencyValue().Abs());
  }
  picture_->setPicture(PictureOf(currencies_, contents));
}

void ShopPurchasedItemsUI::EndShowing() {
  Grant();
  for (const CurrencyValue& currency : currencies_) flights_->HoldBack(currency.Identifier(), 0);
}

ShopOfferSingleCurrencyItem& ShopPurchasedItemsUI::AddRow() {
  Object& row = prefabs_->make(singleCurrencyItemPrefab_, scene(), itemsParent_.get());
  row.setName(std::to_string(rows_.size()));
  rows_.push_back(row);
  return *Ref<ShopOfferSingleCurrencyItem>(row.get<ShopOfferSingleCurrencyItem>());
}

void ShopPurchasedItemsUI::OnClaimClicked() {
  hasFailed_ = !Grant();
  if (hasFailed_) return failureText_->Float();
  for (const CurrencyValue& currency : std::exchange(currencies_, {}))
    flights_->QueueFlight(currency.Identifier(), currency.Amount(), claimButton_.get());
  RequestClose();
}

/// Who has tried in vain may leave: the purchase stays pending for the next start.
void ShopPurchasedItemsUI::OnDismissed() {
  if (hasFailed_)
    RequestClose();
  else
    OnClaimClicked();
}

bool ShopPurchasedItemsUI::Grant() {
  if (owedProductId_.empty()) return true;
  if (purchases_->IsPending(owedProductId_) && !purchases_->Claim(owedProductId_)) return false;
  owedProductId_.clear();
  Signals().fire(ShopPurchasedItemsUIClosedEvent{});
  return true;
}

}  // namespace ladle::world::inline ui
