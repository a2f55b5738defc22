#include <map>
#include <set>

#include "engine/scene/need.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"
#include "game/shop/offers/ui/offer_card.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// A frame for the card of one offer, as high as that. What is paid for is granted by any way out of it.
class ShopOfferUICanvasView final : public UICanvasBase<ShopOfferUICanvasData> {
 public:
  INJECT(ShopOfferUICanvasView, (const ShopOfferContextAccessor& offers, Owned<zeph::ITrackableAssetProvider> assets,
                                 universe::IShopOfferWorldManager& bundles, const universe::IWorldManager& world,
                                 StorePurchaseSystem& purchases, ITimeline& timeline)) {
    offers_ = &offers;
    assets_ = std::move(assets);
    bundles_ = &bundles;
    world_ = &world;
    cover_ = RestaurantCover(timeline);
    listening_ = purchases.Answered().add([this](auto& goods, auto& answer) { OnAnswered(goods, answer); });
  }

 private:
  DESCRIBED(ShopOfferUICanvasView);
  void OnUIOpened(const ShopOfferUICanvasData& data) override;
  void OnUIClosed(bool) override;
  void OnDismissed() override { card_ ? card_->OnCloseClicked() : RequestClose(); }
  ShopOfferUICanvasData Sample() override;
  Task<> SpawnUIElement(std::string identifier, CancelToken token);
  /// False, and an error in the log, when it cannot be shown.
  bool MakeCard(const std::string& identifier);
  void OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer);
  void TellOfRefusal();
  void LeaveTheCard();

  Ref<Rectangle> panel_;
  Ref<Object> elementParent_, closeButton_;

  const ShopOfferContextAccessor* offers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  universe::IShopOfferWorldManager* bundles_ = nullptr;
  const universe::IWorldManager* world_ = nullptr;
  Ref<ShopOfferPopupCard> card_;  // until the next opening, since it is seen while the frame leaves
  RestaurantCover cover_;
  std::string shownOffer_;
  std::set<std::string> leftWaiting_;                  // offers whose card he has left before the store answered
  std::map<std::string, std::string> untoldRefusals_;  // their texts' keys, by offer
  Subscription listening_;
};

FIELDS_OF(ShopOfferUICanvasView, CanvasUI, panel_, elementParent_, closeButton_)

ShopOfferUICanvasData ShopOfferUICanvasView::Sample() {
  const auto offered = offers_->GetAllOfferedOffers();
  return {(offered.empty() ? offers_->GetAllEnabledOfferAccessors() : offered).at(0)->Identifier()};
}

void ShopOfferUICanvasView::OnUIOpened(const ShopOfferUICanvasData& data) {
  cover_.Open();
  LeaveTheCard();  // that it showed until now
  if (card_) card_->object().destroy();
  assets_->ReleaseRemaining();
  closeButton_->setActive(true);
  SpawnUIElement(data.ShopOfferIdentifier, CloseCancellationToken()).forget();
}

Task<> ShopOfferUICanvasView::SpawnUIElement(std::string identifier, CancelToken token) {
  if (!co_await bundles_->Load({}, world_->WorldIdentifier()).endedBy(token))
    Signals().fire(NoInternetPromptRequiredEvent{});
  else if (MakeCard(identifier))
    co_return;
  co_await nextFrame(token);  // the opening is seen through first
  RequestClose();
}

bool ShopOfferUICanvasView::MakeCard(const std::string& identifier) {
  try {
    const ShopOfferAccessor* offer = offers_->GetAccessor(identifier);
    if (!offer) throw std::runtime_error("this world has no offer " + identifier);
    card_ = ShopOfferUIElementView::Make<ShopOfferPopupCard>(*assets_, offer->Definition().popupPrefabAddress,
                                                             identifier, *elementParent_);
    panel_->setSize(need<Rectangle>(card_->object()).ownSize());
    card_->Setup(*offer, *closeButton_);
    shownOffer_ = identifier;
    TellOfRefusal();
    return true;
  } catch (const std::exception&) {
    Logger().E("Exception at ShopOfferUICanvasView.SpawnUIElement: " + console::describe(std::current_exception()));
    return false;
  }
}

/// Who has left before a refusal hears of it when he is back. Of what he asked for there, the shop tells.
void ShopOfferUICanvasView::OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer) {
  untoldRefusals_.erase(goods.offerID);
  const bool isAwaited = leftWaiting_.erase(goods.offerID) > 0 || goods.offerID == shownOffer_;
  if (goods.isOffer && isAwaited && answer.verdict != StoreAnswer::Verdict::Approved)
    untoldRefusals_[goods.offerID] = ShopUI::RefusalKey(answer);
  TellOfRefusal();
}

void ShopOfferUICanvasView::TellOfRefusal() {
  if (auto refusal = untoldRefusals_.extract(shownOffer_)) card_->Tell(refusal.mapped());
}

void ShopOfferUICanvasView::OnUIClosed(bool) {
  cover_.Close();
  LeaveTheCard();
}

void ShopOfferUICanvasView::LeaveTheCard() {
  const std::string offer = std::exchange(shownOffer_, {});
  if (!card_) return;
  if (!offer.empty() && card_->IsPaying()) leftWaiting_.insert(offer);
  card_->Grant();
  card_->Clear();
}

}  // namespace ladle::world::inline ui
