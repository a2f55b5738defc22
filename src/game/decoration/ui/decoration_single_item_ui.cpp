/*
 * Draws the cell of one skin and hands its taps to the footer, which does the buying and wearing.
 * Initialize must come first, as it sets the ID, the index and the footer that the other methods
 * use. After that a currency change redraws only what depends on the balance, while
 * SyncButtonStates has to be called from outside to choose the visible button.
 */
#include "game/decoration/ui/decoration_single_item_ui.hpp"

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationSingleItemUI, decorationIcon_, nameText_, priceText_, unlockText_, unlockCurrencyIcon_, unlockButton_,
       selectButton_, wornButton_, gift_, wornBackground_, tappedBackground_, tick_, message_, freeKey_, giftOnlyKey_,
       giftedKey_, tooDearColour_)
METHODS(DecorationSingleItemUI, SelectItem, TryUnlockSkin, ChangeSkin)

Subscription DecorationSingleItemUI::Initialize(const SkinData& skin, int skinIndex, ISkinChooser& footer) {
  skinID_ = skin.skinID;
  skinIndex_ = skinIndex;
  footer_ = &footer;
  decorationIcon_->setPicture(skin.skinIcon);
  nameText_->setKey("World/" + skin.skinName);
  message_->object().setActive(false);
  ShowPrice();
  ShowBalance();
  // The callback holds this, so whoever keeps the subscription must drop it before the cell is
  // destroyed.
  return decorations_->RegisterToCurrencyChange(skinID_, [this](const CurrencyChangedEvent&) { ShowBalance(); });
}

void DecorationSingleItemUI::ShowPrice() {
  zeph::BigNum price = decorations_->PriceOfDecoration(skinID_).Amount();
  bool isGift = decorations_->IsGiftOnly(skinID_);
  unlockCurrencyIcon_->setActive(!isGift && price != 0);
  // A gift is tested before the price, so a gift that costs 0 is described as a gift and not as
  // free.
  if (isGift)
    priceText_->setKey(decorations_->IsDecorationUnlocked(skinID_) ? giftedKey_ : giftOnlyKey_);
  else if (price == 0)
    priceText_->setKey(freeKey_);
  else
    priceText_->setText(price.GetReadableName());
}

void DecorationSingleItemUI::ShowBalance() {
  bool isTooDear = !decorations_->IsDecorationUnlocked(skinID_) && !decorations_->IsGiftOnly(skinID_) &&
                   !decorations_->CanAffordDecoration(skinID_);
  // A closing world gives the button the same look as a lack of money, but the price keeps its
  // usual colour, since money is not what stands in the way.
  need<Box>(*unlockButton_).setStyle(isTooDear || IsTooLate() ? Box::Style::TooDear : Box::Style::Buy);
  if (unlockText_ && IsTooLate()) unlockText_->setKey("Universal UI Table/DF_ClosesSoon");
  priceText_->setColour(isTooDear ? std::optional(tooDearColour_) : std::nullopt);
}

bool DecorationSingleItemUI::IsTooLate() const {
  return world_ && world_->IsClosing();
}

void DecorationSingleItemUI::SyncButtonStates(int wornIndex, int tappedIndex) {
  bool isOwned = decorations_->IsDecorationUnlocked(skinID_), isGift = decorations_->IsGiftOnly(skinID_);
  // Ownership counts as well as the index. With 2 worn and 3 tapped, an owned skin 2 shows the
  // worn parts; skin 3 shows the tapped background, with the select button if owned, otherwise the
  // unlock button or the gift.
  bool isWorn = isOwned && skinIndex_ == wornIndex;
  unlockButton_->setActive(!isOwned && !isGift);
  gift_->setActive(!isOwned && isGift);
  selectButton_->setActive(isOwned && !isWorn);
  for (auto& part : {wornButton_, wornBackground_, tick_}) part->setActive(isWorn);
  tappedBackground_->setActive(!isWorn && skinIndex_ == tappedIndex);
}

void DecorationSingleItemUI::SelectItem() {
  if (!footer_) return;
  footer_->TryOn(skinIndex_);
  // SyncButtonStates turns this on only for a gift not yet owned, so its state answers the
  // question without asking again.
  if (gift_->isOn()) FloatMessage("Universal UI Table/DF_GiftOnly");
}

void DecorationSingleItemUI::TryUnlockSkin() {
  // Closing sends no event to the cell, so the button may still look open. The tap then only
  // brings its look up to date and buys nothing.
  if (IsTooLate()) return ShowBalance();
  if (footer_ && !footer_->Buy(skinIndex_)) FloatMessage("Universal UI Table/UD_NotEnoughMoney");
}

void DecorationSingleItemUI::ChangeSkin() {
  if (footer_) footer_->Wear(skinIndex_);
}

void DecorationSingleItemUI::FloatMessage(const std::string& key) {
  message_->Text().setKey(key);
  message_->Float();
}

Task<std::string> DecorationSingleItemUI::GetIdentifier(CancelToken token) {
  // The ID is empty until Initialize has run, so a caller who comes early waits here; the overload
  // without a token answers at once with an empty string.
  co_await when([this] { return !skinID_.empty(); }, token);
  co_return GetIdentifier();
}

}  // namespace ladle::world::inline ui
