#include "game/shop/ui/content_cell.hpp"

#include "engine/ui/box.hpp"
#include "engine/ui/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/ui/currency_looks.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(ShopOfferSingleCurrencyItem, glow_, icon_, amount_, name_)

void ShopOfferSingleCurrencyItem::Inject(EconomyContextAccessor& economy, const HCShopContextAccessor& shop) {
  economy_ = &economy;
  shop_ = &shop;
}

void ShopOfferSingleCurrencyItem::Setup(const ShopOfferContentWrapper& content) {
  const OfferContentData& data = content.OfferContentData;
  const ManagerOfferData& manager = data.managerOfferContent;
  switch (data.contentType) {
    case ShopContentType::CurrencyOffer:
      return Setup(data.currencyContent.GetCurrencyValue());
    case ShopContentType::RevenueBoostOffer:
      return ShowHours(shop_->GetDoubleRevenueIconAddress(), content.ActiveDuration, "Shop/doubleRevenue");
    case ShopContentType::ManagerOffer:
      return ShowHours(manager.managerIconAddress, manager.totalExistTime, "Shop/manager");
  }
}

void ShopOfferSingleCurrencyItem::Setup(const CurrencyValue& currency) {
  const EconomyAccessor& kind = economy_->Get(currency.Identifier());
  const zeph::BigNum amount = currency.Amount().Abs();
  glow_->setFill(CurrencyLooks::Of(kind.Identifier()).glow);
  icon_->SetIcon(kind.IconAddress());
  amount_->setText(kind.Identifier() == "SC" ? amount.GetReadableName() : std::to_string(amount.ToInt()));
  name_->setKey("World/" + kind.Name());
}

void ShopOfferSingleCurrencyItem::ShowHours(const std::string& icon, float hours, const std::string& nameKey) {
  glow_->setFill(Colour::parse("#D9F5C4"));
  icon_->SetIcon(icon);
  amount_->setKey("Shop/hours", {{"0", toText(hours)}});
  name_->setKey(nameKey);
}

}  // namespace ladle::world::inline ui
