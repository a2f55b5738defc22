#include "game/room/ui/products_panel.hpp"

#include <cmath>

#include "engine/ui/box.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/image_view.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::room {

FIELDS(ProductRow, icon_, tile_, buy_, title_, level_, change_, bar_, full_)
METHODS(ProductRow, Buy)
FIELDS_OF(ProductsPanel, world::CanvasUI, list_)

namespace {

std::string valueText(double value, const std::string& unit) {
  return toText(value, value == std::round(value) ? 0 : 1) + unit;
}

const Colour reached = Colour::parse("#FFBB33"), ahead = Colour::parse("#E6D5C0");
const Colour golden = Colour::parse("#FFE08A");

}  // namespace

// A row

void ProductRow::Show(const Upgrade& upgrade, double coins, std::function<void()> buy) {
  onBuy_ = std::move(buy);
  icon_->SetIcon("UpgradeIcons[" + upgrade.icon + "]");
  title_->setKey("ProductsPanel/" + upgrade.icon);
  level_->setKey("Common/level", {{"0", toText(upgrade.level)}});
  std::string now = valueText(upgrade.now, upgrade.unit);
  if (!upgrade.isFull())
    now += " <color=#74CF46><size=46><b>→</b></size> <color=#3F9430><size=40>" +
           valueText(upgrade.now + upgrade.step, upgrade.unit);
  change_->setText("<color=#7A5563>" + now);
  isTooDear_ = upgrade.price > coins;
  buy_->SetPrice(upgrade.price, {.canPurchase = !isTooDear_});
  buy_->object().setActive(!upgrade.isFull());
  full_->setActive(upgrade.isFull());
  tile_->setFill(upgrade.isFull() ? std::optional(golden) : std::nullopt);
  ShowMarks(upgrade);
}

void ProductRow::Buy() {
  if (isTooDear_) return buy_->ActivateCantUseText();
  if (onBuy_) onBuy_();
}

void ProductRow::ShowMarks(const Upgrade& upgrade) {
  bar_->setTone(upgrade.isFull() ? Gauge::Tone::Claim : Gauge::Tone::Buy);
  bar_->setShare(float(upgrade.level) / float(upgrade.highest));
  const float places[] = {0.3f, 0.6f, 1};
  for (int i = 0; i < 3; ++i) {
    Object& mark = *bar_->object().children()[std::size_t(i)];
    bool isReached = bar_->share() >= places[i];
    Rectangle::of(mark)->setAnchor({places[i], 0.5f});
    mark.get<Box>()->setFill(isReached ? reached : ahead);
    mark.getBelow<ImageView>()->setGrey(!isReached);
  }
}

// The panel

void ProductsPanel::OnAwake() {
  const Upgrade kinds[] = {{"Knife", 3, 10, 1250, 12, 3, ""},    {"Belt", 4, 10, 3800, 2.4, -0.3, "s"},
                           {"Basket", 2, 10, 48000, 20, 5, ""},  {"Cook", 10, 10, 0, 2, 1, ""},
                           {"Farmer", 1, 10, 620, 135, 15, ""},  {"Truck", 0, 10, 9100, 40, 10, ""},
                           {"Speed", 6, 10, 15500, 1.5, 0.1, ""}};
  for (int i = 0; i < 60; ++i) upgrades_.push_back(kinds[std::size_t(i) % std::size(kinds)]);
  auto bind = [this](Object& row, int item) {
    Upgrade& upgrade = upgrades_[std::size_t(item)];
    row.get<ProductRow>()->Show(upgrade, coins_, [this, &upgrade] { Buy(upgrade); });
  };
  list_->setRows({.make = {}, .bind = bind, .release = {}});
  list_->setItems(int(upgrades_.size()));
}

void ProductsPanel::Buy(Upgrade& upgrade) {
  if (upgrade.price > coins_ || upgrade.isFull()) return;
  coins_ -= upgrade.price;
  ++upgrade.level;
  upgrade.now += upgrade.step;
  upgrade.price *= 1.4;
  list_->refresh();
}

}  // namespace ladle::room
