/*
 * Runs a party of guests through a visit, from the pool to the queue, the table, the meal and back
 * to the pool. Another class, the behaviour, is given the customer to steer; the methods here
 * change its state, pass animations on to each model and report on the signal bus. The waits for
 * table and food are completions that SetTable and SetFoodReady fulfil. Objects are reused, so
 * Regenerate and Destroy have to clear all that belongs to one visit.
 */
#include "game/service_sim/guests/customer.hpp"

#include "engine/content/content.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/agents/movement.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/production/signs/customer_world_ui_shower.hpp"
#include "game/service_sim/guests/customer_behaviour.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/party_formation.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/orders/order_creator.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(Customer, Agent, (type_, "Type"), wardrobe_, shouldGoQueueDirectly_, angryAudioSource_, AngryDelayTime)

namespace {
constexpr double popTime = 0.3;
}  // namespace

void Customer::Inject(CustomerQueue& queue, Named<std::vector<Object*>, "ExitPoints"> exits,
                      Named<std::vector<Object*>, "RestaurantExitPoints"> restaurantExits,
                      Named<std::vector<Object*>, "QueueIsFullExitPoints"> queueFullExits, OrderCreator& orderCreator,
                      SignalBus& bus, RestaurantBoostOfferManager& offers, zeph::AddressableDiPool<Customer>& pool,
                      CustomerAccessor& accessor, zeph::IZephLogger& logger) {
  queue_ = &queue;
  // Chosen once at injection, so a reused customer keeps the same exit on its later visits.
  exitPoint_ = exits.value.at(GetRandom().index(exits.value.size()));
  restaurantExits_.assign(restaurantExits.value.begin(), restaurantExits.value.end());
  queueFullExits_.assign(queueFullExits.value.begin(), queueFullExits.value.end());
  orderCreator_ = &orderCreator;
  bus_ = &bus;
  offers_ = &offers;
  ownPool_ = &pool;
  accessor_ = &accessor;
  logger_ = &logger;
  models_ = object().getAllBelow<CustomerModel>();
  uiShower_ = object().getBelow<CustomerWorldUIShower>();
  formation_ = object().get<PartyFormation>();
}

void Customer::started() {
  RandomizeIdleAnimation();
  SetSpeed(accessor_->MovementSpeed(), 1);
  OnStart();
}

void Customer::ForEachModel(void (CustomerModel::*act)()) {
  for (CustomerModel* model : models_) (model->*act)();
}

// In and out of the pool

void Customer::Regenerate(const glm::vec3& initialPos, DummyInit dummyInit) {
  GetMovement().TeleportToLocation(initialPos);
  // Faces it towards the middle from either side: 270 degrees if it starts at a positive x,
  // otherwise 90.
  object().setLocalEuler({0, object().localPosition().x > 0 ? 270.f : 90.f, 0});
  dummyInit_ = dummyInit;
  ResetCustomer();
  // The behaviour is added only the first time. Later visits keep it and go through Reborn, or
  // each one would add another.
  if (std::exchange(createdBefore_, true))
    Reborn();
  else
    InitializeBehaviourAgent().forget();
}

Task<> Customer::InitializeBehaviourAgent() {
  co_await endOfFrame();
  Ref(object().get<BehaviourAgent>())
      ->AddNewBehaviour(makeBehaviour<CustomerBehaviour>(*this, *logger_), InterruptionType::ForceInterrupt);
}

void Customer::ResetVisit() {
  // Counts as standing, so that the first StartWalking takes effect; it returns at once if this is
  // false.
  stopped_ = true;
  waitingForTable_ = onTable_ = musicPlaying_ = false;
  table_ = nullptr;
  order_ = nullptr;
  eatingTime_ = 0;
  // Fresh completions, since those of the last visit may be set already and would let the next
  // guest pass without table or food.
  tableCame_ = {};
  foodCame_ = {};
}

void Customer::ResetCustomer() {
  ResetVisit();
  ForEachModel(&CustomerModel::StartAnimations);
  auto wardrobe = wardrobe_.empty() ? nullptr : scene().content().get<Wardrobe>(wardrobe_);
  for (CustomerModel* model : models_) {
    if (wardrobe) wardrobe->Dress(model->object(), model->GetGender(), GetRandom());
    // Starts almost at nothing and grows to full size, the counterpart of Vanish.
    model->object().setLocalScale(glm::vec3(0.01f));
    scaleTo(model->object(), glm::vec3(1), popTime).ease(Ease::OutBack);
  }
  if (formation_) formation_->Gather(models_);
  // Half of the parties change places for variety. The formation goes by the order of the models,
  // so it gathers them again after the swap.
  if (models_.size() > 1 && GetRandom().chance(0.5)) {
    std::swap(models_[0], models_[1]);
    ForEachModel(&CustomerModel::ChangeModelSide);
    if (formation_) formation_->Gather(models_);
  }
  // Ended again in Destroy, or a customer lying in the pool would still be told to dance.
  jukebox_ = offers_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
}

Task<> Customer::Vanish() {
  for (CustomerModel* model : models_) scaleTo(model->object(), glm::vec3(0.01f), popTime).ease(Ease::InBack);
  // Lasts as long as the shrinking, so whoever awaits this can despawn the customer without
  // cutting it short.
  co_await seconds(popTime);
}

void Customer::Destroy() {
  ForEachModel(&CustomerModel::StopAnimations);
  jukebox_.end();
  ResetVisit();
  if (auto* registrator = object().get<zeph::Registrator>()) registrator->destroy();  // the next are other people
  ownPool_->Despawn(accessor_->CustomerAddress(), this);
  object().setPosition(exitPoint_->position());
}

// Its ways

bool Customer::ShouldGoQueueDirectly() const {
  return shouldGoQueueDirectly_ || object().localPosition().x > 0;
}

void Customer::StartWalking() {
  // Does nothing if it is walking already, so repeated calls don't restart the animation.
  if (!std::exchange(stopped_, false)) return;
  if (formation_) formation_->Follow();
  ForEachModel(&CustomerModel::Walk);
}

void Customer::Wait() {
  // The order of the two conditions matters: without a wait for a table stopped_ stays untouched,
  // and while it is standing already nothing is repeated.
  if (!waitingForTable_ || std::exchange(stopped_, true)) return;
  if (formation_) formation_->Stand();
  ForEachModel(&CustomerModel::Stop);
}

void Customer::RandomizeIdleAnimation() {
  for (CustomerModel* model : models_) RandomizeIdleOffset(model->Animations());
}

// The table

Completion<> Customer::WaitForTable() {
  // The table may have been given before anyone asks. The completion is then set already and the
  // caller goes on at once.
  waitingForTable_ = !table_;
  return tableCame_;
}

void Customer::SetTable(Table& table) {
  table_ = table;
  waitingForTable_ = false;
  // Comes last, so that whoever is woken by it finds table_ in place.
  tableCame_.set();
}

void Customer::SitOnTable() {
  onTable_ = true;
  bus_->fire(CustomerOnTableEvent());
}

Task<> Customer::GiveOrder(float orderTime) {
  order_ = type_ == CustomerType::VIP       ? orderCreator_->GetNewVIPOrder(foodsOfAnOrder)
           : type_ == CustomerType::GOURMET ? orderCreator_->GetNewGourmetOrder(foodsOfAnOrder)
                                            : orderCreator_->GetNewOrder(foodsOfAnOrder);
  // The gestures run side by side and are not awaited; the length of the order is set by orderTime
  // alone.
  for (CustomerModel* model : models_) model->GiveOrder().forget();
  co_await seconds(orderTime);
  // Ordering has replaced the dance, so it is taken up again if the music still plays.
  if (musicPlaying_) ForEachModel(&CustomerModel::Dance);
}

void Customer::PrepareForFood() {
  ForEachModel(&CustomerModel::PrepareForFood);
}

void Customer::SetFoodReady(float eatingTime) {
  // Set before the completion, as whoever waits for the food may read it at once. A value other
  // than 0 also keeps StateStarted from making a guest dance during the meal.
  eatingTime_ = eatingTime;
  foodCame_.set();
}

void Customer::FoodReady(float eatingTime) {
  // This overload is for a visit without any food: nobody eats and no one is counted as served,
  // but the wait for the food ends all the same.
  if (angryAudioSource_) angryAudioSource_->Play().forget();
  ForEachModel(&CustomerModel::CantEat);
  SetFoodReady(eatingTime);
}

Task<> Customer::FoodReady(float eatingTime, FoodList foods, Ref<Table>, CancelToken) {
  SetFoodReady(eatingTime);
  int served = 0;
  for (std::size_t i = 0; i < models_.size(); ++i) {
    // Foods belong to the guests by index. With two guests and only the first food there, the
    // first eats and the second can't, and served is 1.
    if (i >= foods.size() || !foods[i]) {
      models_[i]->CantEat();
      continue;
    }
    models_[i]->Eat();
    ++served;
    bus_->fire(CustomerServedEvent{foods[i]->Identifier, type_});
    bus_->fire(ScoreEvents::ScoreDataChangeSignal());
  }
  bus_->fire(TableServedEvent{served, foodsOfAnOrder - served});
  accessor_->IncreaseServedCustomerCount(served);
  // Nothing is awaited, but this makes the method a coroutine and so gives it the task it has to
  // return.
  co_return;
}

void Customer::ShowEmoji(float successRatio) {
  // One food of three gives 0.333 and is neutral, as is one of two; two of three give 0.667 and
  // count as a success. A neutral result fires no reaction event.
  if (successRatio < 0.33f) {
    bus_->fire(CustomerReactionEvent(false, nullptr));
    uiShower_->ShowFailed();
  } else if (successRatio < 0.66f) {
    uiShower_->ShowNeutral();
  } else {
    bus_->fire(CustomerReactionEvent(true, &object()));
    uiShower_->ShowSuccessful();
  }
}

void Customer::LeaveRestaurant() {
  // As in ResetVisit, this lets the next StartWalking set the models in motion.
  stopped_ = true;
  onTable_ = false;
  // Turns it round on the spot, to face away from where it was looking.
  object().setRotation(lookAlong(-object().forward()));
  ForEachModel(&CustomerModel::ResetPosition);
}

void Customer::StateStarted(BoostStateEnum state, const JukeboxBoostData&) {
  if (state == BoostStateEnum::BoostActive && eatingTime_ == 0) {
    musicPlaying_ = true;
    ForEachModel(&CustomerModel::Dance);
  } else if (state == BoostStateEnum::BoostDeactivating) {
    musicPlaying_ = false;
    // Only at the table, since elsewhere a guest may be walking and this would interfere with that
    // animation.
    if (onTable_) ForEachModel(&CustomerModel::StopDancing);
  }
}

}  // namespace ladle::world
