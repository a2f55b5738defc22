#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefab.hpp"
#include "game/boosts/offers/paid_boosts.hpp"
#include "game/decoration/skins/quor_shader_skin_managers.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/service_sim/guests/cashier.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/special_guests/gourmet_customer.hpp"
#include "game/service_sim/special_guests/vip_customer.hpp"
#include "game/world_core/models/vip_table_curtain.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

/// Seats VIPs and the gourmet, and nobody from the line. VIPs pay their own prices.
class VIPTable final : public Table {
 public:
  /// Shows it, and has people walk round it.
  void Open() {
    isOpened_ = true;
    object().setActive(true);
    UpdateGraph().forget();
  }

 private:
  DESCRIBED(VIPTable);
  void SetBriefcasePosition() override;
  Task<> Eat(Ref<IServedOrder> order, CancelToken token) override;
  void Cash(const FoodList& foods) override;
  SpecialGuest& Guest() const { return dynamic_cast<SpecialGuest&>(*currentCustomer_); }

  Ref<Object> briefcase1_, briefcase2_;
  SignalBus* signals_ = nullptr;
  WANTS(VIPTable, signals_);
};
FIELDS_OF(VIPTable, Table, briefcase1_, briefcase2_)

void VIPTable::SetBriefcasePosition() {
  if (Guest().Type() == CustomerType::GOURMET) return;
  auto& models = Guest().Models();
  models.at(0)->ReleaseBriefcase(*briefcase1_);
  if (models.size() > 1) models[1]->ReleaseBriefcase(*briefcase2_);
}

Task<> VIPTable::Eat(Ref<IServedOrder> order, CancelToken token) {
  const FoodList foods = order->GetPreparedFoods();
  auto served = std::ranges::count_if(foods, [](auto& food) { return bool(food); });
  bool tastes = Guest().Type() == CustomerType::GOURMET || (Guest().IsSolo() && served > 0);
  if (!tastes) co_return co_await Table::Eat(order, token);

  co_await Guest().Taste(tables_->GetEatingTime(), this, token);
  if (served > 0) {
    Cash(foods);
    CelebratePayment();
  }
  order->Destroy();
  EmptyTable(float(served) / float(foods.size()));
}

void VIPTable::Cash(const FoodList& foods) {
  if (Guest().Type() == CustomerType::GOURMET) return Table::Cash(foods);
  cashier_->VIPCashOrder(foods, Guest().IsSolo() && foods.size() < 2, *platePoint_);
  signals_->fire(VIPsPaidEvent());
}

/// Puts the VIP table below its object. Until it is bought a cloth covers its place, with the plus above; then the
/// cloth is lifted, and VIPs and the gourmet learn of the table.
class VIPTableManager final : public Component, public universe::IWorldAsyncInitialLoader {
 public:
  INJECT(VIPTableManager, (Owned<zeph::ITrackableAssetProvider> assets, UnlockTimerWorldUIManager& timers,
                           universe::InitialLoaderRegistry& loaders, VIPBoostAccessor& vip, UnlockAccessor& unlocks)) {
    assets_ = std::move(assets);
    vip_ = &vip;
    unlocks_ = &unlocks;
    timers.SetUnlockableUI(UnlockType::VIPTable, *plus_);
    loaders.Add(*this);
  }

  std::string LoaderName() const override { return "VIPTableManager"; }
  Task<> Load(CancelToken token) override;

 private:
  DESCRIBED(VIPTableManager);
  Task<Ref<Object>> Make(std::string address, CancelToken token);
  void OpenTable();
  Task<> OnUnlocked();
  void TryUnlockDecorationSpot();

  Ref<VIPCustomerManager> vipCustomerManager_;
  Ref<GourmetCustomerManager> gourmetCustomerManager_;  // a world may have none
  Ref<UnlockableWorldUIShowerView> plus_;
  Ref<Object> unveiling_;  // switched on when the cloth is lifted

  Owned<zeph::ITrackableAssetProvider> assets_;
  VIPBoostAccessor* vip_ = nullptr;
  UnlockAccessor* unlocks_ = nullptr;
  Ref<VIPTable> vipTable_;
  Ref<Object> curtain_;
  Subscription unlocking_;
};
FIELDS(VIPTableManager, vipCustomerManager_, gourmetCustomerManager_, plus_, unveiling_)

Task<Ref<Object>> VIPTableManager::Make(std::string address, CancelToken token) {
  auto prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter();
  token.throwIfCancelled();
  if (!prefab) throw std::runtime_error("There is no prefab at " + address);
  co_return prefab->make(scene(), &object());
}

Task<> VIPTableManager::Load(CancelToken token) {
  vipTable_ = (co_await Make(vip_->TableAddress(), token))->get<VIPTable>();
  if (vip_->IsUnlocked()) co_return OpenTable();

  vipTable_->object().setActive(false);
  plus_->RegisterUI(UnlockableType::VIPTable, 0, vip_->UnlockCost());
  plus_->SetView(object());
  curtain_ = co_await Make(vip_->DisabledTableAddress(), token);
  unlocking_ = vip_->RegisterToUnlock([this] { OnUnlocked().forget(); });
}

void VIPTableManager::OpenTable() {
  plus_->UnRegisterUI();
  plus_->HideUI();
  vipTable_->Open();
  vipCustomerManager_->SetCustomerTable(*vipTable_);
  if (gourmetCustomerManager_) gourmetCustomerManager_->SetCustomerTable(*vipTable_);
}

Task<> VIPTableManager::OnUnlocked() {
  OpenTable();  // or there would be nothing under the cloth
  vipTable_->object().setLocalScale(glm::vec3(0.7f));
  scaleTo(vipTable_->object(), glm::vec3(1), 0.5).delay(0.5).ease(Ease::OutBack);
  if (unveiling_) unveiling_->setActive(true);
  co_await Ref(curtain_->getBelow<VipTableCurtainShaderAnimator>())->Animate();
  curtain_->destroy();
  TryUnlockDecorationSpot();
}

void VIPTableManager::TryUnlockDecorationSpot() {
  auto* spot = object().getBelow<QuorShaderGroupSkinManager>();
  if (!spot) return;
  unlocks_->AttemptUnlockDecorationSpot(spot->Cluster().clusterID);
  spot->UnlockHappened();
}

}  // namespace ladle::world
