/*
 * Keeps one button on the head-up display for each offer that runs, and takes it away when the
 * offer ends or the player decorates. ShopOffersUI does this in Refresh, which compares the offers
 * with its map of buttons and may therefore run at any event and any number of times. Spawn loads
 * the prefab, places it and hands the offer to ShopOfferButton::Setup, after which the button
 * follows the time and the prices by itself.
 */
#include <map>

#include "engine/prefab/prefab.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/panels/scale_loop_tween_anim.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"

/// The offers on the head-up display.
namespace ladle::world::inline ui {

/// Counts an offer down, tells its discount, and opens its popup. Each offer names the prefab of its own.
class ShopOfferButton final : public Component {
 public:
  void Setup(const ShopOfferAccessor& offer) {
    // Comes before the subscriptions, because WhenLoaded may call back at once and reads offer_.
    offer_ = &offer;
    listening_ += offer.RegisterToRemainingTimeChange(ShopOfferState::Offered, [this](Utc::duration left) {
      if (isEnding()) return;  // it listens until the end of the frame
      durationText_->setText(times_->ConvertToStringAnchoredToMax(std::chrono::floor<std::chrono::seconds>(left), 2));
    });
    listening_ += prices_->WhenLoaded([this] { ShowDiscount(prices_->GetShopOfferElementData(*offer_)); });
    PopIn(object(), 0.3);
    if (animation_) animation_->StartAnimation();
  }

  void OnClick() {
    canvases_->RequestCanvas(screens_->ShopOfferUIIdentifier(), ShopOfferUICanvasData{offer_->Identifier()});
    prices_->Report(*offer_, ShopOfferAnalyticsProgressionState::Click);
  }

 private:
  DESCRIBED(ShopOfferButton);
  void ShowDiscount(const ShopOfferElementData& prices) {
    if (isEnding()) return;
    // Without a saving there is no badge. With 4.99 instead of 9.99 it is shown, and the text gets
    // "-50".
    discount_->setActive(prices.DiscountPercent() > 0);
    discountAmountText_->setKey("Common/percent", {{"0", "-" + std::to_string(prices.DiscountPercent())}});
  }

  Ref<Label> durationText_, discountAmountText_;
  Ref<Object> discount_;
  Ref<ScaleLoopTweenAnim> animation_;

  ShopOfferShopDataLoaderSystem* prices_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  const ShopOfferAccessor* offer_ = nullptr;
  Subscriptions listening_;
  WANTS(ShopOfferButton, prices_, canvases_, screens_, times_);
};
FIELDS(ShopOfferButton, durationText_, discountAmountText_, discount_, animation_)
METHODS(ShopOfferButton, OnClick)

/// Has a button as its neighbour for each offer that is offered, once their bundles are there.
class ShopOffersUI final : public Component {
  DESCRIBED(ShopOffersUI);
  void started() override;
  void Refresh();
  Ref<Object> Spawn(const ShopOfferAccessor& offer);

  ShopOfferManager* manager_ = nullptr;
  const ShopOfferContextAccessor* offers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  universe::IShopOfferWorldManager* bundles_ = nullptr;
  universe::IWorldManager* world_ = nullptr;
  // Null where the world has none; then nothing hides the buttons.
  IDecorationMode* decorationMode_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  // By offer, with an empty Ref where the prefab could not be loaded.
  std::map<const ShopOfferAccessor*, Ref<Object>> buttons_;
  Subscriptions listening_;
  WANTS(ShopOffersUI, manager_, offers_, assets_, bundles_, world_, maybe(decorationMode_), logger_);
};
FIELDS(ShopOffersUI)

void ShopOffersUI::started() {
  // Takes and ignores whatever arguments an event brings, so that one callback serves all four.
  auto refresh = [this](auto&&...) { Refresh(); };
  listening_ += manager_->RegisterToOfferStateChanged(ShopOfferState::Offered, refresh);
  listening_ += bundles_->BundlesLoaded().add(refresh);
  listening_ += world_->BindToWorldState(refresh);  // a universal offer may have ended in the world that he comes from
  if (decorationMode_) listening_ += decorationMode_->RegisterToVisibilityChange(refresh);
}

void ShopOffersUI::Refresh() {
  // Prefabs come from the bundles of the current world. Until these are ready nothing is added or
  // removed, and BundlesLoaded brings another refresh.
  if (isEnding() || !bundles_->IsShopOfferBundlesReady(world_->WorldIdentifier())) return;
  const bool isDecorating = decorationMode_ && decorationMode_->Visibility();
  for (const ShopOfferAccessor* offer : offers_->GetAllEnabledOfferAccessors()) {
    // Decorating counts like the end of the offer: the buttons are destroyed, and made anew with
    // their entrance when it is over.
    if (offer->IsOffered() && !isDecorating) {
      // The entry is made even when Spawn returns nothing, so a missing prefab is loaded and
      // logged once while the offer runs, and not at each refresh.
      if (!buttons_.contains(offer)) buttons_[offer] = Spawn(*offer);
    } else if (auto button = buttons_.extract(offer)) {
      // Empty after a failed Spawn; then there is nothing to destroy.
      if (button.mapped()) button.mapped()->destroy();
      // Answers the one Load that Spawn did for this entry, and comes after the button made from
      // the prefab is told to go.
      assets_->ReleaseAsset(offer->Definition().buttonPrefabAddress);
    }
  }
}

Ref<Object> ShopOffersUI::Spawn(const ShopOfferAccessor& offer) {
  const std::string& address = offer.Definition().buttonPrefabAddress;
  auto prefab = assets_->Load<Prefab>(address);
  if (!prefab) {
    logger_->E("ShopOffersUI: there is no button " + address);
    return {};
  }
  Object& made =
      prefab->make(scene(), object().parent(), [&](Object& it) { it.setName(offer.Identifier() + "Offer"); });
  // Takes the place of this object and pushes it one further. If this is at 2, the first button
  // gets 2 and the next one 3, so they stand before it in the order of the offers.
  made.setSiblingIndex(object().siblingIndex());
  // Only after Setup does the button have an offer, which OnClick relies on.
  if (auto* button = made.get<ShopOfferButton>()) button->Setup(offer);
  return made;
}

}  // namespace ladle::world::inline ui
