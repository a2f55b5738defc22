/*
 * Runs the popup of a product sale from the offer to its end. Show fills the wheel, accepting
 * starts SpinTheWheel, which picks the product before it turns anything, and ReadyToContinue waits
 * as long as isSpinning_ is set. The listener from OnAwake puts chosenProduct_ on sale and later
 * takes it off, so that pointer links the wheel, the sale and CollectDiscount. Closing cancels the
 * spin but leaves the choice in place.
 */
#include <cmath>

#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// A wheel of the products whose upgrades cost most; the one that stops on top is on sale. The sale's time begins when
/// the wheel has stopped, and a popup that is closed before that loses nothing.
class ProductSaleUI final : public OfferUIItemMono, public IBoostOfferDelayer {
 public:
  /// Leads to the product.
  void CollectDiscount();
  Task<> ReadyToContinue(int, BoostStateEnum state) override;

 private:
  DESCRIBED(ProductSaleUI);
  const std::string& Title() const override { return Boosts().ProductSaleBoostUI().title; }
  void OnAwake() override;
  void Show(const IBoostData&, Subscriptions&) override;
  void OnClosed() override { spin_.cancel(); }
  bool CanBeAccepted() const override { return !products_.empty(); }
  Afterwards AfterAccepting() const override { return Afterwards::StaysWithoutButtons; }
  // The task is let go and nothing here waits for it, so the token that OnClosed cancels is what
  // stops it early.
  void OfferAccepted() override { SpinTheWheel(spin_.token()).forget(); }
  Task<> SpinTheWheel(CancelToken token);
  void SetSpinning(bool isSpinning);
  void ShowPrize(bool isShown);
  std::string Discount() const { return PercentOff(Boosts().BoostedProductSalePriceMultiplier()); }

  Ref<Object> wheel_;
  std::vector<Ref<zeph::AssetIcon>> icons_;  // clockwise from the top
  std::vector<Ref<Label>> wheelDiscountTexts_;
  std::vector<Ref<Object>> spinUI_, afterSpinUI_;
  Ref<Label> discountedProductInformation_;
  glm::vec2 spinDurationRange_{2.6f, 3.4f}, anglePerSecondsRange_{420, 620};
  Ease spinEase_ = Ease::OutCubic;
  float afterSpinDelay_ = 0.4f;
  Ref<zeph::ZephAudioPlayer> productSaleAudioPlayer_, prizeAudioPlayer_;

  ProductContextAccessor* allProducts_ = nullptr;
  IBoostRegistrator* registrator_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  Random* random_ = nullptr;
  std::vector<ProductAccessor*> products_;
  // Set from a spin until the boost deactivates, even if the popup is closed in between.
  ProductAccessor* chosenProduct_ = nullptr;
  bool isSpinning_ = false;
  CancelSource spin_;
  Subscription registered_;
  WANTS(ProductSaleUI, allProducts_, registrator_, canvases_, screens_, random_);
};

FIELDS_OF(ProductSaleUI, OfferUIItemMono, wheel_, icons_, wheelDiscountTexts_, spinUI_, afterSpinUI_,
          discountedProductInformation_, spinDurationRange_, anglePerSecondsRange_, spinEase_, afterSpinDelay_,
          productSaleAudioPlayer_, prizeAudioPlayer_)
METHODS(ProductSaleUI, CollectDiscount)

using enum BoostStateEnum;

void ProductSaleUI::OnAwake() {
  auto started = [this](BoostStateEnum state, auto&) {
    if (!chosenProduct_) return;
    if (state == BoostOfferAccepting) chosenProduct_->ProductSaleBoostChanged(true);
    // The pointer is emptied before the product is told, so CollectDiscount finds no sale from
    // then on and a repeated deactivation does nothing.
    if (state == BoostDeactivating) std::exchange(chosenProduct_, nullptr)->ProductSaleBoostChanged(false);
  };
  // Kept in a member and not in the Subscriptions of one opening, so that the end of a sale is
  // still heard after the popup has closed.
  registered_ = ListenToBoost(*registrator_, BoostId::ProductSaleBoost, {BoostOfferAccepting, BoostDeactivating},
                              {.started = started, .delayer = this});
}

Task<> ProductSaleUI::ReadyToContinue(int, BoostStateEnum) {
  co_await when([this] { return !isSpinning_; });
}

void ProductSaleUI::Show(const IBoostData&, Subscriptions&) {
  // OnClosed has cancelled the source of the last opening. With its token the next spin would
  // return before the wheel moves.
  spin_ = {};
  // There may be fewer products than slots, and then they repeat: three products on eight slots
  // give 0, 1, 2, 0, 1, 2, 0, 1. With none, CanBeAccepted is false, and SpinTheWheel relies on
  // that because it takes a remainder by their number.
  products_ = allProducts_->GetMostExpensiveProducts(int(icons_.size()));
  for (std::size_t i = 0; i < icons_.size() && !products_.empty(); ++i)
    icons_[i]->SetIcon(products_[i % products_.size()]->IconAddress());
  for (auto& text : wheelDiscountTexts_) text->setKey("Common/percent", {{"0", "-" + Discount()}});
  descriptionText_->setKey("World/" + Boosts().ProductSaleBoostUI().description);
  // An earlier spin may have left the wheel turned and the prize showing.
  wheel_->setLocalEuler({0, 0, 0});
  ShowPrize(false);
}

Task<> ProductSaleUI::SpinTheWheel(CancelToken token) {
  // It stops in the middle of a slot, so that nobody doubts which has won.
  float duration = random_->between(spinDurationRange_.x, spinDurationRange_.y), slot = 360.f / float(icons_.size());
  // With 8 icons a slot is 45 degrees. A spin of 3 seconds at 500 degrees a second covers 1500,
  // which is cut to 33 whole slots, or 1485 degrees. That is four full turns and one slot
  // clockwise, so the icon just before the top arrives there: (8 - 33 % 8) % 8 = 7.
  auto slots = std::size_t(duration * random_->between(anglePerSecondsRange_.x, anglePerSecondsRange_.y) / slot);
  std::size_t onTop = (icons_.size() - slots % icons_.size()) % icons_.size();
  // The same remainder as in Show, so the product is the one whose icon is in that slot.
  ProductAccessor& product = *products_[onTop % products_.size()];
  // An older choice must lose its sale here, since the listener can no longer reach it once the
  // pointer is replaced.
  if (chosenProduct_) chosenProduct_->ProductSaleBoostChanged(false);
  chosenProduct_ = &product;
  // The choice already stands at this point, so a spin that is cancelled this early still leaves
  // the listener its product.
  if (token.isCancelled()) co_return;

  auto turn = [this, angle = slot * float(slots)](float way) { wheel_->setLocalEuler({0, 0, -angle * way}); };
  Tween turning = scene().part<Tweens>().run(*this, duration, turn).ease(spinEase_);
  productSaleAudioPlayer_->Play();
  SetSpinning(true);
  bool hasStopped = co_await seconds(duration + afterSpinDelay_, token).quietly();
  turning.kill();
  // This comes before the return for a cancelled spin too. Otherwise isSpinning_ would stay set,
  // ReadyToContinue would go on waiting and the frame could not be dismissed.
  SetSpinning(false);
  if (!hasStopped) co_return;

  icon_->SetIcon(product.IconAddress());
  discountedProductInformation_->setArguments({{"Amount", Discount()}}, {{"Name", "World/" + product.ProductName()}});
  ShowPrize(true);
  prizeAudioPlayer_->Play();
}

void ProductSaleUI::SetSpinning(bool isSpinning) {
  isSpinning_ = isSpinning;
  if (auto* frame = object().getAbove<Frame>()) frame->setDismissible(!isSpinning);
}

void ProductSaleUI::ShowPrize(bool isShown) {
  for (auto& part : spinUI_) part->setActive(!isShown);
  for (auto& part : afterSpinUI_) part->setActive(isShown);
}

void ProductSaleUI::CollectDiscount() {
  if (!chosenProduct_) return Ref(object().getAbove<Frame>())->dismiss();  // the sale is over
  canvases_->RequestCanvas(
      screens_->ProductLineUIIdentifier(),
      ProductLineContextData{chosenProduct_->BelongingProductLine(), "ProductSale", chosenProduct_->Identifier()});
}

}  // namespace ladle::world::inline ui
