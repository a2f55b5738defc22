#include "game/shop/ui/content_cell.hpp"

#include <cmath>

#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(ShopOfferSingleCurrencyItem, glow_, icon_, amount_, name_, descText_, infoButton_, shopInfoBox_,
       managerAmountKey_, managerNameKey_)
METHODS(ShopOfferSingleCurrencyItem, OpenInfoBox)

constexpr const char* timeGlow = "#D9F5C4";

void ShopOfferSingleCurrencyItem::Setup(const ShopOfferContentWrapper& content) {
  const OfferContentData& data = content.OfferContentData;
  aboutKey_.clear();
  switch (data.contentType) {
    case ShopContentType::CurrencyOffer:
      return Setup(data.currencyContent.GetCurrencyValue());
    case ShopContentType::RevenueBoostOffer:
      return SetupAsRevenue(content.ActiveDuration);
    case ShopContentType::ManagerOffer:
      return SetupAsManager(data.managerOfferContent);
  }
}

void ShopOfferSingleCurrencyItem::Setup(const CurrencyValue& currency) {
  const EconomyAccessor& kind = economy_->Get(currency.Identifier());
  const CurrencyLooks& looks = CurrencyLooks::Of(kind.Identifier());
  const zeph::BigNum amount = currency.Amount().Abs();
  aboutKey_ = looks.aboutKey;
  ShowPicture(kind.IconAddress(), looks.glow);
  amount_->setText(kind.Identifier() == "SC" ? amount.GetReadableName() : std::to_string(amount.ToInt()));
  if (name_) name_->setKey("World/" + kind.Name());
}

void ShopOfferSingleCurrencyItem::SetupAsRevenue(float hours) {
  const Duration duration = GetAmountText(hours);
  ShowPicture(shop_->GetDoubleRevenueIconAddress(), Colour::parse(timeGlow));
  amount_->setKey("Shop/duration", {{"amount", duration.number}}, {{"amountSuffix", duration.unitKey}});
  if (name_) name_->setKey("Shop/doubleRevenue");
}

void ShopOfferSingleCurrencyItem::SetupAsManager(const ManagerOfferData& manager) {
  const Duration stay = GetAmountText(manager.totalExistTime),
                 absence = GetAmountText(manager.offlineEarningMaxTimeInHours);
  const TextArguments numbers{{"amount", stay.number}, {"time", absence.number}};
  const TextArguments units{{"amountSuffix", stay.unitKey}, {"timeSuffix", absence.unitKey}};
  ShowPicture(manager.managerIconAddress, Colour::parse(timeGlow));
  amount_->setKey(managerAmountKey_, numbers, units);
  if (name_) name_->setKey(managerNameKey_, numbers, units);
}

void ShopOfferSingleCurrencyItem::ShowPicture(const std::string& icon, const Colour& glow) {
  if (glow_) glow_->setFill(glow);
  if (icon_) icon_->SetIcon(icon);
}

auto ShopOfferSingleCurrencyItem::GetAmountText(float hours) -> Duration {
  const bool isDays = hours >= 24;
  const float value = isDays ? hours / 24 : hours;
  const std::string number = toText(value, std::abs(value - std::round(value)) < 0.1f ? 0 : 1);
  if (isDays) return {number, number == "1" ? "Shop/FSP_dayAllCaps" : "Shop/FSP_daysAllCaps"};
  return {number, value <= 1 ? "Shop/FSP_hr" : "Shop/FSP_hrs"};
}

void ShopOfferSingleCurrencyItem::OfferInfo(ShopUI* shopUI) {
  if (infoButton_) infoButton_->setActive(!aboutKey_.empty());
  if (!infoButton_ || aboutKey_.empty()) return;
  descText_->setKey(aboutKey_);
  shopUI_ = shopUI;
  if (shopUI) {
    scrolling_ = shopUI->Scrolled().add([this] {
      if (!isEnding()) shopInfoBox_->Close();  // an offer that is over goes as the shop opens and scrolls
    });
  }
}

void ShopOfferSingleCurrencyItem::OpenInfoBox() {
  if (shopUI_) shopUI_->OnScrolled();
  shopInfoBox_->Open();
}

}  // namespace ladle::world::inline ui
