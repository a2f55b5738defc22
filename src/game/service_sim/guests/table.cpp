#include "game/service_sim/guests/table.hpp"

#include <algorithm>

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/view/particle_view.hpp"
#include "engine/world/box_collider.hpp"
#include "engine/world/path_walker.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/decoration/skins/quor_game_object_skin_manager.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/service_sim/guests/cashier.hpp"
#include "game/service_sim/guests/customer.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/customer_queue.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(Table, waiterPoint_, customerPoint_, chair1_, chair2_, platePoint_, platePoint1_, platePoint2_, confetti_,
       tableSwapDuration_, tableSwapEase_, plateSwappedForGourmetRotation_, plateReturnedFromGourmetRotation_, vip_,
       cashOrderAudioSource_, unlockAnimator_, unlockEffect_, dropTime_)

namespace {
constexpr double sulkingTime = 2;
}

// Opening

void Table::Initialize(bool unlocked) {
  SetShown(unlocked);
  if (!decorationMode_) return;
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool visibility) {
    if (visibility && confetti_) confetti_->setActive(false);
  });
}

void Table::SetId(int id) {
  identifier_ = id;
  isOpened_ = IsTableUnlocked();
  SetShown(isOpened_);
  UpdateGraphLater().forget();
  if (isOpened_) {
    unlocked_(false);
    emptiedCallback_ = queue_->RegisterTable(*this);
  }
  listening_ += tables_->RegisterToDataChange([this] { UpdateStatus(); });
}

bool Table::IsTableUnlocked() const {
  return tables_->IsTableUnlocked(identifier_);
}

void Table::UpdateStatus() {
  if (isOpened_ || !IsTableUnlocked()) return;
  isOpened_ = true;
  object().setActive(true);
  UpdateGraph().forget();
  emptiedCallback_ = queue_->RegisterTable(*this);
  unlocked_(true);
}

void Table::SetShown(bool isShown) {
  need<BoxCollider>(object()).setEnabled(isShown);
  unlockAnimator_->object().setActive(isShown);
}

Task<> Table::UnlockTable(bool realUnlock, CancelToken token) {
  SetShown(true);
  if (auto* spot = object().getBelow<QuorGameObjectSkinManager>()) {
    unlocks_->AttemptUnlockDecorationSpot(spot->Cluster().clusterID);
    spot->EnsureInitialUnlocks(0);
  }
  if (!realUnlock) co_return unlockAnimator_->setTrigger("TableIdle");
  co_await seconds(dropTime_, token);
  unlockEffect_->setActive(true);
}

Task<> Table::UpdateGraphLater() {
  co_await seconds(3);
  co_await UpdateGraph();
}

Task<> Table::UpdateGraph() {
  for (int i = 0; i < 4; ++i) co_await nextFrame();
  scene().part<Ground>().grid().scan(need<BoxCollider>(object()).bounds());
}

Task<std::string> Table::GetIdentifier(CancelToken) {
  co_return toText(identifier_);
}

// From sitting down to the order

bool Table::TryReserve(Customer& customer) {
  if (IsReserved()) return false;
  currentCustomer_ = customer;
  return true;
}

Task<IOrderTaker*> Table::Assign(CancelToken token, Ref<Customer> customer) {
  if (!customer || customer != currentCustomer_) {
    console::error("Assigned customer is not reserved customer!");
    co_return nullptr;
  }
  SitCustomersDown();
  SetBriefcasePosition();
  Completion<IOrderTaker*> waiter = waiterCame_ = {};
  if (waiters_) waiters_->RequestWaiter(*this);
  co_return (co_await waiter.endedBy(token).quietly()).value_or(nullptr);
}

void Table::SitCustomersDown() {
  auto& models = currentCustomer_->Models();
  if (models.empty()) return;
  if (currentCustomer_->Type() == CustomerType::GOURMET) return models[0]->SitDown(chair2_.get());
  models[0]->SitDown(chair1_.get());
  if (models.size() > 1) models[1]->SitDown(chair2_.get());
}

Task<> Table::GetOrder(CancelToken token, IOrderTaker* waiter) {
  if (!currentCustomer_) co_return console::error("Tried to give order while there is no customer!");
  waiterCame_.set(waiter);
  co_await seconds(waiter->OrderTime(), token);
  std::shared_ptr<Order> order = currentCustomer_->Order();
  if (order) order->Table = this;
  waiter->AssignOrder(order);
  if (!order) SendAwayHungry().forget();
}

Task<> Table::SendAwayHungry() {
  currentCustomer_->FoodReady(0);
  co_await seconds(sulkingTime);
  EmptyTable(0);
}

// The meal

void Table::OrderOnTheMove() {
  if (currentCustomer_) currentCustomer_->PrepareForFood();
}

void Table::ServeOrder(IServedOrder& order, CancelToken token) {
  order.GetObject().setParent(platePoint_.get());
  order.PlaceFoodsOnTable(*platePoint1_, *platePoint2_);
  Eat(order, token).forget();
}

Task<> Table::Eat(Ref<IServedOrder> order, CancelToken token) {
  FoodList foods = order->GetPreparedFoods();
  auto served = std::ranges::count_if(foods, [](auto& food) { return bool(food); });
  if (served > 0) {
    currentCustomer_->FoodReady(tables_->GetEatingTime(), foods, this, token).forget();
    order->BreakPlate();
    if (!co_await seconds(tables_->GetEatingTime(), token).quietly()) co_return;
    Cash(foods);
    CelebratePayment();
  } else {
    currentCustomer_->FoodReady(0);
    if (!co_await seconds(sulkingTime, token).quietly()) co_return;
  }
  order->Destroy();
  EmptyTable(served > 0 ? float(served) / float(foods.size()) : 0);
}

void Table::Cash(const FoodList& foods) {
  cashier_->CashOrder(foods, platePoint_.get());
}

void Table::CelebratePayment() {
  if (cashOrderAudioSource_) cashOrderAudioSource_->Play().forget();
  if (!confetti_) return;
  confetti_->setActive(!decorationMode_ || !decorationMode_->Visibility());
  if (auto* particles = confetti_->get<ParticleView>(); particles && confetti_->isOn()) particles->play();
}

void Table::EmptyTable(float successRatio) {
  if (currentCustomer_) currentCustomer_->ShowEmoji(successRatio);
  currentCustomer_ = nullptr;
  if (emptiedCallback_) emptiedCallback_();
  bus_->fire(TableEmptiedEvent{successRatio});
}

Task<> Table::SwapPlates(CancelToken token) {
  TurnPlates(plateSwappedForGourmetRotation_);
  co_await seconds(tableSwapDuration_, token).quietly();
}

void Table::TurnTableBack() {
  TurnPlates(plateReturnedFromGourmetRotation_);
}

void Table::TurnPlates(float yaw) {
  turnLocalTo(*platePoint_, {0, yaw, 0}, tableSwapDuration_).ease(tableSwapEase_);
}

}  // namespace ladle::world
