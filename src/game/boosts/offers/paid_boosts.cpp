/*
 * Records what a paid boost still owes, in memory and in a variable of the world's save, and
 * removes the record once it is given. Paid writes it before accepting the offer; the boost's
 * states then move it along: accepting adds the discounted items, activity starts a countdown for
 * timed boosts, and the end settles it. After a restart, ResumeAll forces boosts still on record
 * back into their states. Those without a debt, such as ones started by a trial, are ignored.
 */
#include "game/boosts/offers/paid_boosts.hpp"

#include <algorithm>

#include "game/boosts/offers/state_delayers.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline systems {

using enum BoostStateEnum;
using enum BoostId;

FIELDS(OwedBoost, seconds, subjects, amount)

static constexpr auto scope = zeph::PersistentScope::World;
static constexpr int secondsBetweenSaves = 5;  // at most so many are given twice after a crash

static std::string VariableOf(BoostId id) {
  return "Owed" + std::string(enumName(id));
}

PaidBoostsSystem::PaidBoostsSystem(IBoostRegistrator& registrator, IBoostStarter& starter,
                                   OfferOfferedStateDelayerSystem& offers, zeph::IPersistentDataStoreController& store,
                                   ITimeline& timeline, universe::IWorldManager& world, RecipeContextAccessor& recipes,
                                   ProductContextAccessor& products, SignalBus& signals)
    : registrator_(registrator),
      starter_(starter),
      offers_(offers),
      store_(store),
      timeline_(timeline),
      world_(world),
      recipes_(recipes),
      products_(products),
      signals_(signals) {}

void PaidBoostsSystem::Initialize() {
  for (int number = 0; number < BoostCount; ++number) {
    auto id = BoostId(number);
    listening_ += ListenToBoost(registrator_, id, {BoostOfferAccepting, BoostActive, BoostDeactivating},
                                {.started = [this, id](BoostStateEnum state, auto&) { StateStarted(id, state); }});
  }
  // The coins are all that this boost owes, so a world closed after they arrive must not bring
  // them again.
  listening_ += signals_.on<VIPsPaidEvent>([this] { Settle(VIPBoost); });
  ResumeAll().forget();
}

void PaidBoostsSystem::Dispose() {
  listening_.clear();
  // A ResumeAll or NoteDiscount still waiting would otherwise go on with an object that is
  // finished.
  running_.cancel();
}

// Keeping count

void PaidBoostsSystem::Paid(BoostId id, const IBoostData& offer) {
  // A delivery or stock replaces this whole record, so its seconds return to 0: six of "R1" become
  // 0 seconds, subject "R1", amount 6.
  OwedBoost& owed = debts_[id].owed = {.seconds = offer.BoostDuration, .subjects = {}};
  if (auto* delivery = dynamic_cast<const DeliveryBoostData*>(&offer))
    owed = {.subjects = {delivery->DeliveryId}, .amount = delivery->DeliveryAmount};
  if (auto* stock = dynamic_cast<const StockBoostData*>(&offer))
    owed = {.subjects = {stock->ProductId}, .amount = stock->ProductAmount};
  Write(id);
  // The debt has to exist by now, because StateStarted passes over boosts without one.
  offers_.AcceptBoost(id);
}

void PaidBoostsSystem::StateStarted(BoostId id, BoostStateEnum state) {
  if (!debts_.contains(id)) return;
  if (state == BoostOfferAccepting) return NoteDiscount(id).forget();
  if (state == BoostDeactivating || id == StockBoost) return Settle(id);  // stock has a place of its own in the save
  // The countdown stops in a pause just as the timer of the active state does, so the seconds on
  // record keep step with it.
  if (std::ranges::count(OfferActiveStateDelayerSystem::timedBoosts, id))
    debts_[id].timer = timeline_.AddEvent(1, true, [this, id] { CountDown(id); }, {TimerStopPurpose::OnPause});
}

Task<> PaidBoostsSystem::NoteDiscount(BoostId id) {
  co_await endOfFrame(running_.token());  // when all have heard of the acceptance
  // The debt may have been settled during the wait.
  if (!debts_.contains(id)) co_return;
  auto note = [&](auto& all, const std::vector<std::string>& identifiers) {
    for (const std::string& identifier : identifiers)
      if (all.Get(identifier).IsBoosted()) debts_[id].owed.subjects.push_back(identifier);
  };
  // The items on discount are found by asking which are boosted now, so that a resumed boost can
  // discount the same ones. Resuming these two skips the accepting state, and the list is not
  // added to twice.
  if (id == GourmetBoost) note(recipes_, recipes_.GetAllRecipeIdentifiers());
  if (id == ProductSaleBoost) note(products_, products_.GetAllProductIdentifiers());
  Write(id);
  store_.SaveChanges();
}

void PaidBoostsSystem::CountDown(BoostId id) {
  float& left = debts_.at(id).owed.seconds;
  left = std::max(0.f, left - 1);
  Write(id);
  // From 3600 seconds, the ticks to 3599 through 3596 are only written to the store; 3595 is also
  // saved.
  if (int(left) % secondsBetweenSaves == 0) store_.SaveChanges();
}

void PaidBoostsSystem::Settle(BoostId id) {
  if (!debts_.contains(id)) return;
  // The timer goes first, since a tick after the erase would make CountDown throw. The discount
  // must also end before the erase, as SetDiscount reads its subjects from the debt.
  if (auto timer = debts_[id].timer) timeline_.RemoveEvent(*timer);
  SetDiscount(id, false);
  debts_.erase(id);
  store_.RemoveValue(scope, VariableOf(id));
  store_.SaveChanges();
}

void PaidBoostsSystem::Write(BoostId id) {
  store_.SetValue(scope, VariableOf(id), toJson(debts_.at(id).owed));
}

// Going on

Task<> PaidBoostsSystem::ResumeAll() {
  co_await nextFrameWhen([this] { return world_.LoadingComplete() && world_.IsActive(); }, running_.token());
  for (int number = 0; number < BoostCount; ++number) {
    auto id = BoostId(number);
    if (!store_.HasValue(scope, VariableOf(id)) || !starter_.IsOfferEnded(number)) continue;
    OwedBoost owed;
    auto isKnown = [&](const std::string& subject) {
      return id == DeliveryBoost || id == GourmetBoost ? recipes_.IsRecipeIdentifierValid(subject)
                                                       : products_.IsProductIdentifierValid(subject);
    };
    // A record is dropped if it cannot be read, names an unknown recipe or product, or is a
    // delivery or stock without a subject, for Resume takes the first subject unchecked. Other
    // boosts may have none.
    bool isSound = fromJson(owed, store_.GetValue(scope, VariableOf(id)).text()).empty() &&
                   std::ranges::all_of(owed.subjects, isKnown) &&
                   (!owed.subjects.empty() || (id != DeliveryBoost && id != StockBoost));
    isSound ? Resume(id, std::move(owed)) : store_.RemoveValue(scope, VariableOf(id));
  }
}

void PaidBoostsSystem::Resume(BoostId id, OwedBoost owed) {
  std::shared_ptr<IBoostData> data = MakeBoostData(id);
  data->BoostDuration = owed.seconds;
  if (auto* delivery = dynamic_cast<DeliveryBoostData*>(data.get())) {
    delivery->DeliveryId = owed.subjects.front();
    delivery->DeliveryAmount = owed.amount;
  }
  if (auto* stock = dynamic_cast<StockBoostData*>(data.get())) {
    stock->ProductId = owed.subjects.front();
    stock->ProductAmount = owed.amount;
  }
  // Moved only after the fields above were read, and before SetDiscount and the forced state,
  // which both look for the debt.
  debts_[id].owed = std::move(owed);
  SetDiscount(id, true);
  data->IsAccepted = true;
  // These two go back to preparing, and IsAccepted then makes their offer accept itself; the
  // others become active at once.
  bool comesByCar = id == CookBoost || id == VIPBoost;
  starter_.ForceChangeOfferState(int(id), data, comesByCar ? BoostPreparingToOffer : BoostActive);
}

// Subjects of a delivery or stock boost pass through here without effect.
void PaidBoostsSystem::SetDiscount(BoostId id, bool isOn) {
  for (const std::string& subject : debts_.at(id).owed.subjects) {
    if (id == GourmetBoost) recipes_.Get(subject).GourmetBoostChanged(isOn);
    if (id == ProductSaleBoost) products_.Get(subject).ProductSaleBoostChanged(isOn);
  }
}

}  // namespace ladle::world::inline systems
