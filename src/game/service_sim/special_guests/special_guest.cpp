#include "game/service_sim/special_guests/special_guest.hpp"

#include "engine/scene/need.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/party_formation.hpp"
#include "game/service_sim/guests/table.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(SpecialGuest, Customer)

void SpecialGuest::StandReady() {
  ResetVisit();
  isTasting_ = false;
  auto& formation = need<PartyFormation>(object());
  formation.Gather(Models());
  formation.setEnabled(false);  // until they walk, so that they can be carried
  for (CustomerModel* model : Models()) {
    model->StartAnimations();
    model->Animations().ResetLastTrigger();
    model->Stop();
  }
}

Task<> SpecialGuest::Taste(float eatingTime, Ref<Table> table, CancelToken token) {
  const FoodList foods = Order()->GetPreparedFoods();
  CustomerModel& eater = *Models().at(0);
  isTasting_ = true;
  SetFoodReady(eatingTime);
  int served = 0;
  for (std::size_t i = foods.size(); i-- > 0;) {
    if (foods[i]) {
      ++served;
      eater.Eat();
      bus_->fire(CustomerServedEvent{foods[i]->Identifier, type_});
      bus_->fire(ScoreEvents::ScoreDataChangeSignal());
    } else if (i == 0) {
      eater.CantEat();
    }
    if (foods[i] || i == 0) co_await seconds(eatingTime, token);
    eater.SitIdle();
    if (i > 0 && foods[i - 1]) co_await table->SwapPlates(token);
  }
  bus_->fire(TableServedEvent{served, foodsOfAnOrder - served});
  table->TurnTableBack();
  isTasting_ = false;
}

Task<> SpecialGuestBehaviour::WalkTo(Ref<Object> place, PlainMove move) {
  co_await MoveTo(place, std::move(move));
  CancellationToken().throwIfCancelled();
}

Task<> SpecialGuestBehaviour::GoToTable(Ref<SpecialGuest> guest) {
  Ref<Table> table = guest->GetTable();
  co_await when([guest, table] { return guest && table && table->TryReserve(*guest); }, CancellationToken());
  guest->StartWalking();
  co_await WalkTo(table->Entrance());
}

Task<> SpecialGuestBehaviour::Dine(Ref<SpecialGuest> guest) {
  guest->SitOnTable();
  IOrderTaker* waiter = co_await guest->GetTable()->Assign(CancellationToken(), guest.get());
  CancellationToken().throwIfCancelled();
  if (!waiter) co_return;
  guest->GiveOrder(waiter->OrderTime()).forget();
  co_await guest->FoodCame();
  if (guest->IsTasting())
    co_await when([guest] { return guest && !guest->IsTasting(); }, CancellationToken());
  else
    co_await seconds(guest->StayingTime(), CancellationToken());
}

}  // namespace ladle::world
