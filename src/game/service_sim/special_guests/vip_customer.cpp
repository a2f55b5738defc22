#include "game/service_sim/special_guests/vip_customer.hpp"

#include "engine/scene/need.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/agents/casting.hpp"
#include "game/boosts/shows/boosted_car.hpp"
#include "game/boosts/shows/passenger.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/table.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

FIELDS_OF(VIPCustomer, SpecialGuest, isSolo_, seatGap_)
FIELDS(VIPCustomerManager)

namespace {

class VIPCustomerBehaviour final : public SpecialGuestBehaviour {
 public:
  explicit VIPCustomerBehaviour(VIPCustomer& customer)
      : customer_(customer), listening_(customer.Invited.add([this] { Visit().forget(); })) {}
  BehaviourType GetBehaviourType() const override { return BehaviourType::VIPCustomer; }

 private:
  Task<> Visit() {
    co_await GoToTable(customer_.get());
    customer_->ReachedTable();
    co_await Dine(customer_.get());
    customer_->LeaveRestaurant();
    customer_->StartWalking();
    co_await WalkTo(customer_->ExitPoint());
    customer_->GoBack();
    customer_->CameBack();
  }

  Ref<VIPCustomer> customer_;
  Subscription listening_;
};

}  // namespace

void VIPCustomer::OnAwake() {
  type_ = CustomerType::VIP;
  need<BehaviourAgent>(object()).AddNewBehaviour(makeBehaviour<VIPCustomerBehaviour>(*this),
                                                 InterruptionType::ForceInterrupt);
}

Task<> VIPCustomer::PrepareVIP() {
  isInCar_ = true;
  TakeSeat(object(), cars_->GetSitPoint(BoostId::VIPBoost));
  co_await endOfFrame();  // when the car is shown, and their animators have begun
  if (!isInCar_) co_return;
  StandReady();
  float behind = 0;
  for (CustomerModel* model : Models()) {
    model->object().setLocalPosition({0, 0, -std::exchange(behind, behind + seatGap_)});
    model->SitDown(nullptr);
    model->SitIdle();
  }
}

void VIPCustomer::Ready(Object& dropOffPoint) {
  isInCar_ = false;
  exitPoint_ = dropOffPoint;
  GetOut(object(), dropOffPoint);
  StandReady();
}

void VIPCustomer::SetTable(Table& table) {
  StandReady();  // from where they have landed
  Customer::SetTable(table);
  Invited();
}

void VIPCustomer::GoBack() {
  if (!isInCar_) PrepareVIP().forget();
  cars_->LeaveRestaurant(BoostId::VIPBoost);
}

// The manager

void VIPCustomerManager::Inject(BoostContextAccessor& boosts, Owned<zeph::ITrackableAssetProvider> assets,
                                RestaurantBoostOfferManager& offers, Factory<FirstUseCamera> camera,
                                universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger) {
  address_ = boosts.VIPBoostCustomerPrefabAddress();
  assets_ = std::move(assets);
  offers_ = &offers;
  camera_ = camera();
  logger_ = &logger;
  loaders.Add(*this);
}

void VIPCustomerManager::SetCustomerTable(Table& table) {
  vipTable_ = table;
}

void VIPCustomerManager::Load() {
  vipCustomer_ = LoadHiddenActor<VIPCustomer>(*assets_, address_, object(), *logger_);
  if (!vipCustomer_) return;
  listening_ += vipCustomer_->ReachedTable.add([this] { camera_->HandOver(vipTable_->object()); });
  listening_ += vipCustomer_->CameBack.add([this] { isVisiting_ = false; });
  listening_ += offers_->RegisterToVIPBoost(*this, {BoostPreparingToOffer, BoostOffered, BoostOfferAccepting,
                                                    BoostActive, BoostDeactivating, BoostOfferRejecting});
}

void VIPCustomerManager::StateStarted(BoostStateEnum state, const VIPBoostData&) {
  if (state == BoostPreparingToOffer) vipCustomer_->PrepareVIP().forget();
  if (state == BoostOffered) vipCustomer_->Ready(object());
  if (state == BoostOfferAccepting && vipTable_) SendToTable();
  if (state == BoostDeactivating || state == BoostOfferRejecting) {
    camera_->Release();
    vipCustomer_->GoBack();
  }
}

void VIPCustomerManager::SendToTable() {
  isVisiting_ = true;
  vipCustomer_->SetTable(*vipTable_);
  camera_->Follow(BoostId::VIPBoost, vipCustomer_->object());
}

Task<> VIPCustomerManager::ReadyToContinue(int, BoostStateEnum state) {
  if (state == BoostActive) co_await when([this] { return !isVisiting_; });
}

}  // namespace ladle::world
