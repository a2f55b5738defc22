/*
 * Follows OrderUpdateEvent and shows the undelivered orders in two ways: as a list of rows that
 * opens and closes, and as a text that counts dishes. Each of the two views subscribes in its own
 * Inject and keeps its own map of orders by ID, from which a Delivered order is removed. The list
 * view gives each order a SingleOrderUI and hands it the newest data while open. Opening builds
 * all rows anew from the map.
 */
#include "game/presentation/hud/order_list.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/panels/height_regenerator.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleOrderUI, orderIndex_, deliverySign_, food1Status_, food2Status_, food1Sprite_, food2Sprite_, background_,
       food1Background_, food2Background_, yellow_, red_, gray_, green_, inactive_)
FIELDS(OrderListUIView, row_, contentParent_, orderListButton_, orderList_, empty_, height_)
METHODS(OrderListUIView, OpenOrderList, CloseClicked)
FIELDS(OrderListUI, summary_)

using enum BixOrderStatus;

// A row

void SingleOrderUI::SetIdentifier(int identifier) {
  orderIdentifier_ = identifier;
  // Deliveries have negative identifiers: 12 shows as #12, while -3 shows the sign and no number.
  const bool isDelivery = identifier < 0;
  orderIndex_->setText(isDelivery ? "" : "#" + std::to_string(identifier));
  deliverySign_->setActive(isDelivery);
}

void SingleOrderUI::SetStatus(const OrderUIData& data) {
  // Being finished is called Ready for an order but Completed for a dish, so the caller passes it
  // as done. A status that matches none of the four leaves the colour as it was.
  auto paint = [this](Box& box, BixOrderStatus status, BixOrderStatus done) {
    if (status == InQueue) box.setFill(gray_);
    if (status == Cooking) box.setFill(yellow_);
    if (status == Canceled) box.setFill(red_);
    if (status == done) box.setFill(green_);
  };
  paint(*background_, data.Status, Ready);
  if (data.Status == Delivered) background_->setFill(inactive_);
  paint(*food1Background_, data.Food1Status, Completed);
  paint(*food2Background_, data.Food2Status, Completed);
  // An empty name means there is no dish to look up, and the icon stays as it is.
  if (!data.Food1.empty()) food1Sprite_->SetIcon(recipes_->Get(data.Food1).IconAddress());
  if (!data.Food2.empty()) food2Sprite_->SetIcon(recipes_->Get(data.Food2).IconAddress());
  food1Status_->setKey("Orders/" + std::string(enumName(data.Food1Status)));
  food2Status_->setKey("Orders/" + std::string(enumName(data.Food2Status)));
}

// The list

void OrderListUIView::Inject(SignalBus& signals, Prefabs& prefabs) {
  // Set before subscribing, because an event can lead to Show, which makes rows with it.
  prefabs_ = &prefabs;
  listening_ = signals.on<OrderUpdateEvent>([this](const OrderUpdateEvent& event) {
    if (event.Data && !isEnding()) UpdateUI(*event.Data);
  });
}

void OrderListUIView::UpdateUI(const OrderUIData& order) {
  if (order.Status == Delivered) {
    orders_.erase(order.ID);
    // The handle is empty if the order has no row, as when it came while the list was closed.
    if (auto row = rows_.extract(order.ID)) row.mapped()->object().destroy();
  } else {
    orders_[order.ID] = order;
    // While the list is closed, only the button tells of orders. The isOn test keeps each further
    // update from popping it in again.
    if (isOpen_)
      Show(order);
    else if (!orderListButton_->isOn())
      PopIn(*orderListButton_);
  }
  if (isOpen_) FitPanel();
}

void OrderListUIView::Show(const OrderUIData& order) {
  // The lookup adds an empty entry for a new ID, which is how a first call is told from an update.
  Ref<SingleOrderUI>& row = rows_[order.ID];
  if (!row) {
    row = prefabs_->make(row_, scene(), contentParent_.get()).get<SingleOrderUI>();
    row->object().setName(std::to_string(order.ID));
    row->SetIdentifier(order.ID);
  }
  row->SetStatus(order);
}

void OrderListUIView::FitPanel() {
  empty_->setActive(orders_.empty());
  Rectangle::changed();
  // HeightChanged measures the content, so rows and the empty notice must be up to date before it.
  height_->HeightChanged();
}

void OrderListUIView::OpenOrderList() {
  if (std::exchange(isOpen_, true)) return;
  PopOut(*orderListButton_);
  PopIn(*orderList_);
  // Closing leaves the rows in place, where they miss status updates. They are therefore replaced
  // on opening, in ascending order of ID, which puts deliveries first.
  for (auto& [id, row] : std::exchange(rows_, {})) row->object().destroy();
  for (auto& [id, order] : orders_) Show(order);
  FitPanel();
}

void OrderListUIView::CloseClicked() {
  if (!std::exchange(isOpen_, false)) return;
  PopOut(*orderList_);
  PopIn(*orderListButton_);
}

// The summary

void OrderListUI::Inject(SignalBus& signals) {
  listening_ = signals.on<OrderUpdateEvent>([this](const OrderUpdateEvent& event) {
    if (event.Data) UpdateUI(*event.Data);
  });
}

void OrderListUI::UpdateUI(const OrderUIData& order) {
  if (order.Status == Delivered) {
    // A delivered order adds two dishes to the totals, and whatever is not Completed counts as
    // cancelled. Completed and Canceled together add one to each.
    for (BixOrderStatus food : {order.Food1Status, order.Food2Status})
      ++(food == Completed ? completedOrders_ : cancelledOrders_);
    orders_.erase(order.ID);
  } else {
    orders_[order.ID] = order;
  }
  // While switched off, only the numbers are kept; enabled() shows them later.
  if (isActive()) Show();
}

void OrderListUI::Show() {
  auto count = [this](BixOrderStatus status) {
    int dishes = 0;
    // Counts dishes, not orders: one order with both InQueue and one with InQueue and Cooking give
    // 3 and 1.
    for (auto& [id, order] : orders_) dishes += (order.Food1Status == status) + (order.Food2Status == status);
    return std::to_string(dishes);
  };
  summary_->setText("Orders\nInQueue: " + count(InQueue) + "\nCooking: " + count(Cooking) + "\nCanceled: " +
                    std::to_string(cancelledOrders_) + "\nDelivered: " + std::to_string(completedOrders_));
}

}  // namespace ladle::world::inline ui
