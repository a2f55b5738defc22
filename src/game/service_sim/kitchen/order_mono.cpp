#include "game/service_sim/kitchen/order_mono.hpp"

#include <algorithm>
#include <array>

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefab.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/production/signs/delivery_world_ui_shower_view.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(OrderMono, modelParents_, deliveryUI_, deliveryClaimedAudioPlayer_, lerpDuration_)
FIELDS(OrderMonoPool, orderPrefab_, initialSize_)

namespace {

constexpr float scaleOnTable = 0.7f;

/// The long ones lie across before their guest.
bool isTurnedOnTable(RecipeServiceType plate) {
  using enum RecipeServiceType;
  static constexpr std::array turned{trayPlate, woodPlate,     longPlate,      deepTray,     metalTray,
                                     woodTray,  rectDarkPlate, rectLightPlate, woodLongPlate};
  return contains(turned, plate);
}

void stopTweens(Object& object) {
  object.scene().part<Tweens>().killAll(object);
}

void grow(Object& object) {
  object.setLocalScale(glm::vec3(0.2f));
  scaleTo(object, glm::vec3(1), 0.25).ease(Ease::OutBack);
}

void growOn(Object& parent, Object& object) {
  stopTweens(object);
  object.setParent(&parent, Object::Keep::LocalPose);
  object.setLocalPose({});
  grow(object);
}

}  // namespace

void OrderMono::Inject(zeph::AddressableDiPool<TrayModel>& trayPool,
                       zeph::AddressableDiPool<DeliveryPackModel>& deliveryPool,
                       Owned<zeph::ITrackableAssetProvider> assets, const IVisualAccessor& visuals,
                       RecipeContextAccessor& recipes, SignalBus& signals, OrderManager& orders,
                       OrderMonoPool& ownPool) {
  trayPool_ = &trayPool;
  deliveryPool_ = &deliveryPool;
  trayAddress_ = visuals.GetOrderVisualData().trayPrefabAddress;
  deliveryAddress_ = visuals.GetOrderVisualData().deliveryPrefabAddress;
  assets_ = std::move(assets);
  recipes_ = &recipes;
  signals_ = &signals;
  orders_ = orders;
  ownPool_ = ownPool;
}

void OrderMono::created() {
  for (auto& slot : modelParents_) originalLocalPoints_.push_back(slot->localPosition());
  trayPool_->CreatePool(trayAddress_, ownPool_->object()).forget();
  deliveryPool_->CreatePool(deliveryAddress_, ownPool_->object()).forget();
}

RecipeAccessor& OrderMono::RecipeOf(std::size_t food) const {
  return recipes_->Get(order_->Foods[food]->Identifier);
}

// Following the foods

void OrderMono::ResetOrder(std::shared_ptr<world::Order> order, std::function<void()> completedCallback) {
  order_ = std::move(order);
  completedCallback_ = std::move(completedCallback);
  showing_ = {};
  isAnnounced_.assign(order_->Foods.size(), false);
  for (auto& food : order_->Foods) {
    food->RegisterToFoodStatus([self = Ref(*this), shown = showing_.token()] {
      if (self && !shown.isCancelled()) self->FoodStatusUpdated();
    });
  }
  FoodStatusUpdated();
  (IsDelivery() ? ResetDeliveryOrder(showing_.token()) : ResetTrayOrder(showing_.token())).forget();
}

void OrderMono::FoodStatusUpdated() {
  auto order = order_;
  for (std::size_t i = 0; i < order->Foods.size(); ++i) {
    if (order->Foods[i]->Status() == FoodStatus::Completed && !isAnnounced_[i]) Announce(i);
    if (order->IsDelivery)
      deliveryUI_->FoodStatusChanged(int(i), order->Foods[i]->GetUIStatus(), order->Foods[i]->Identifier);
  }
  if (order->DeriveStatus()) {
    completedCallback_();
    for (auto& food : order->Foods)
      if (order->IsDelivery && food->Status() == FoodStatus::Completed) signals_->fire(DeliveryFoodServedEvent{});
  }
  order->FireOrderUpdateEvent(*signals_);
}

void OrderMono::Announce(std::size_t food) {
  isAnnounced_[food] = true;
  if (!IsDelivery()) LoadFood(food, showing_.token()).forget();
  bool isForVip = order_->Table && order_->Table->VIP();
  signals_->fire(RecipeCookedEvent{order_->Foods[food]->Identifier, isForVip});
}

// What is seen. All of it ends with the order, so nothing that loads late lands on the next one.

Task<> OrderMono::ResetTrayOrder(CancelToken token) {
  deliveryUI_->DisableCanvas();
  co_await when([this] { return trayPool_->PoolReady(trayAddress_); }, token);
  if (order_->Status == OrderStatus::InQueue) order_->Status = OrderStatus::InProgress;
  for (std::size_t food = 0; food < std::min(order_->Foods.size(), modelParents_.size()); ++food) {
    TrayModel* tray = trayPool_->Spawn(trayAddress_);
    trayModels_.emplace_back(tray);
    growOn(*modelParents_[food], tray->object());
    LoadPlate(food, token).forget();
  }
}

Task<> OrderMono::ResetDeliveryOrder(CancelToken token) {
  co_await when([this] { return deliveryPool_->PoolReady(deliveryAddress_); }, token);
  if (order_->Status == OrderStatus::InQueue) order_->Status = OrderStatus::InProgress;
  deliveryUI_->EnableCanvas(order_->Foods[0]->Identifier, int(order_->Foods.size()));
  deliveryModel_ = deliveryPool_->Spawn(deliveryAddress_);
  growOn(object(), deliveryModel_->object());
}

Task<Object*> OrderMono::PutOnTray(std::size_t food, std::string address, CancelToken token) {
  co_await when([this, food] { return food < trayModels_.size(); }, token);
  auto prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter(token);
  if (!prefab || token.isCancelled()) co_return nullptr;
  Object& made = prefab->make(scene(), &trayModels_[food]->PlatePoint());
  foodObjects_.emplace_back(made);
  co_return &made;
}

Task<> OrderMono::LoadPlate(std::size_t food, CancelToken token) {
  co_await PutOnTray(food, RecipeOf(food).PlateAddress(), token);
}

Task<> OrderMono::LoadFood(std::size_t food, CancelToken token) {
  Object* dish = co_await PutOnTray(food, RecipeOf(food).PrefabAddress(), token);
  if (!dish) co_return;
  grow(*dish);
  trayModels_[food]->Sparkle();
}

void OrderMono::ClosePlateShadows() {
  for (auto* plate : object().getAllBelow<PlateModel>()) plate->CloseShadow();
}

void OrderMono::OpenPlateShadows() {
  for (auto* plate : object().getAllBelow<PlateModel>()) plate->OpenShadow();
}

// On the table

void OrderMono::PlaceFoodsOnTable(Object& platePoint1, Object& platePoint2) {
  stopTweens(object());
  for (std::size_t i = 0; i < modelParents_.size(); ++i) {
    Object& slot = *modelParents_[i];
    glm::vec3 place = slot.parent()->toLocal((i == 0 ? platePoint1 : platePoint2).position());
    jumpLocalTo(slot, place, 0.2f, 1, lerpDuration_);
    scaleTo(slot, glm::vec3(scaleOnTable), lerpDuration_);
    if (i < order_->Foods.size() && isTurnedOnTable(RecipeOf(i).GetServiceType()))
      turnLocalTo(slot, {0, 90, 0}, lerpDuration_);
  }
  OpenPlateShadows();
}

void OrderMono::BreakPlate() {
  for (auto& thing : foodObjects_)
    if (auto* animator = thing->get<Animator>()) animator->setEnabled(true);
}

void OrderMono::Destroy() {
  ownPool_->Despawn(*this);
}

void OrderMono::Dispose() {
  auto order = std::exchange(order_, nullptr);
  showing_.cancel();
  completedCallback_ = nullptr;
  stopTweens(object());
  for (std::size_t i = 0; i < modelParents_.size(); ++i) {
    stopTweens(*modelParents_[i]);
    modelParents_[i]->setLocalPose({.position = originalLocalPoints_[i]});
  }
  for (auto& thing : std::exchange(foodObjects_, {})) thing->destroy();
  for (auto& tray : std::exchange(trayModels_, {})) trayPool_->Despawn(trayAddress_, tray.get());
  if (auto pack = std::exchange(deliveryModel_, nullptr)) deliveryPool_->Despawn(deliveryAddress_, pack.get());
  assets_->ReleaseRemaining();
  if (!order->IsDelivery) return;
  deliveryUI_->Dispose();
  deliveryClaimedAudioPlayer_->Play();
  orders_->DeliveryFinished();
}

// The pool

void OrderMonoPool::started() {
  while (made_ < initialSize_) Grow();
}

void OrderMonoPool::Grow() {
  Object& view = prefabs_->make(orderPrefab_, scene(), &object());
  view.setActive(false);
  idle_.emplace_back(view.get<OrderMono>());
  ++made_;
}

OrderMono& OrderMonoPool::Spawn(std::shared_ptr<Order> order, std::function<void()> completedCallback) {
  if (idle_.empty()) Grow();
  OrderMono& view = *idle_.back();
  idle_.pop_back();
  view.object().setActive(true);
  view.ResetOrder(std::move(order), std::move(completedCallback));
  return view;
}

void OrderMonoPool::Despawn(OrderMono& view) {
  if (!view.Order()) return;
  view.Dispose();
  view.object().setActive(false);
  view.object().setParent(&object(), Object::Keep::LocalPose);
  idle_.emplace_back(view);
}

}  // namespace ladle::world
