#pragma once
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/events/order_ui_data.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

class HeightRegenerator;

/// One order of the list, in the colours of its state and of its two dishes.
class SingleOrderUI final : public Component, public zeph::IRegistryIdentityProvider {
 public:
  void SetIdentifier(int identifier);
  void SetStatus(const OrderUIData& data);
  Task<std::string> GetIdentifier(CancelToken) override { co_return std::to_string(orderIdentifier_); }

 private:
  DESCRIBED(SingleOrderUI);
  Ref<Label> orderIndex_, food1Status_, food2Status_;
  Ref<Object> deliverySign_;  // has no number
  Ref<zeph::AssetIcon> food1Sprite_, food2Sprite_;
  Ref<Box> background_, food1Background_, food2Background_;
  Colour yellow_, red_, gray_, green_, inactive_;
  int orderIdentifier_ = 0;
  RecipeContextAccessor* recipes_ = nullptr;
  WANTS(SingleOrderUI, recipes_);
};

/// The orders that the kitchen is working on. Its button comes with the first of them.
class OrderListUIView final : public Component {
 public:
  INJECT(OrderListUIView, (SignalBus & signals, Prefabs& prefabs));
  void OpenOrderList();
  void CloseClicked();

 private:
  DESCRIBED(OrderListUIView);
  void UpdateUI(const OrderUIData& order);
  void Show(const OrderUIData& order);
  void FitPanel();

  std::string row_;  // a prefab
  Ref<Object> contentParent_, orderListButton_, orderList_, empty_;
  Ref<HeightRegenerator> height_;
  Prefabs* prefabs_ = nullptr;
  std::map<int, OrderUIData> orders_;
  std::map<int, Ref<SingleOrderUI>> rows_;  // only while the list is open
  bool isOpen_ = false;
  Subscription listening_;
};

/// For developers: how many dishes wait, cook, were cancelled and were served.
class OrderListUI final : public Component {
 public:
  INJECT(OrderListUI, (SignalBus & signals));

 private:
  DESCRIBED(OrderListUI);
  void enabled() override { Show(); }
  void UpdateUI(const OrderUIData& order);
  void Show();

  Ref<Label> summary_;
  std::map<int, OrderUIData> orders_;
  int cancelledOrders_ = 0, completedOrders_ = 0;
  Subscription listening_;
};

}  // namespace ladle::world::inline ui
