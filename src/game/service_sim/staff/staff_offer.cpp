/*
 * Drives one purchase marker, for waiters or for cooks as staff_ says. Inject wires the signals
 * and started subscribes to the workers' data; each data change or level-up then goes through
 * Refresh, which works out whose turn it is and moves this object to his place. ShowGhost is
 * called apart from that, by the popup and timer signals, and reads the turn that Refresh left in
 * shown_.
 */
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/object.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

/// Keeps the plus beside it over the place of the next waiter or cook. It is hidden while the level is too low for him,
/// and when the player has them all. While he is looked at in the unlock sheet, or is on his way, his ghost stands
/// there.
class StaffOffer final : public Component {
 public:
  enum class Staff { Waiter, Cook };
  friend ENUM(Staff, Waiter, Cook);

  INJECT(StaffOffer, (WorkersContextAccessor & workers, UnlockTimerWorldUIManager& timers, SignalBus& signals,
                      Named<std::vector<Object*>, "WaiterPoints"> waiterPoints,
                      Named<std::vector<Object*>, "CookPlusUIPoints"> cookPoints));

 private:
  DESCRIBED(StaffOffer);
  void started() override;
  void Refresh();
  void ShowGhost();

  Staff staff_ = Staff::Waiter;
  std::string
      plusRegistratorKey_;  // for the Registrator beside it, if any; its "{id}" is filled in anew for each offer
  Ref<Object> ghost_;

  WorkersContextAccessor* workers_ = nullptr;
  Ref<UnlockTimerWorldUIManager> timers_;
  Ref<UnlockableWorldUIShowerView> plus_;
  std::vector<Ref<Object>> places_;
  std::optional<std::pair<int, bool>> shown_;  // whose turn it is, and whether he may be bought
  bool isLookedAt_ = false;
  Subscriptions listening_;
};

FIELDS(StaffOffer, staff_, plusRegistratorKey_, ghost_)

void StaffOffer::Inject(WorkersContextAccessor& workers, UnlockTimerWorldUIManager& timers, SignalBus& signals,
                        Named<std::vector<Object*>, "WaiterPoints"> waiterPoints,
                        Named<std::vector<Object*>, "CookPlusUIPoints"> cookPoints) {
  workers_ = &workers;
  timers_ = timers;
  plus_ = object().get<UnlockableWorldUIShowerView>();
  // staff_ is read during injection, so it must hold its described value by then: it picks the
  // places, the unlock type and the popups to listen for.
  auto& places = staff_ == Staff::Waiter ? waiterPoints.value : cookPoints.value;
  places_.assign(places.begin(), places.end());
  timers.SetUnlockableUI(staff_ == Staff::Waiter ? UnlockType::Waiter : UnlockType::Chef, *plus_);
  listening_ += timers.RegisterToUnderWay([this] { ShowGhost(); });
  listening_ += signals.on<LevelUpEvent>([this] { Refresh(); });
  const auto offered = staff_ == Staff::Waiter ? UnlockableType::Waiter : UnlockableType::Cook;
  // Popup signals come for other kinds of unlockable too, and those must not touch this ghost.
  auto look = [this, offered](UnlockableType type, bool isOpen) {
    if (type != offered) return;
    isLookedAt_ = isOpen;
    ShowGhost();
  };
  listening_ += signals.on<UnlockPopupOpenedEvent>([look](auto& event) { look(event.UnlockableType, true); });
  listening_ += signals.on<UnlockPopupClosedEvent>([look](auto& event) { look(event.UnlockableType, false); });
}

void StaffOffer::started() {
  // The instant call makes the first offer without waiting for a change in the data.
  listening_ += workers_->RegisterToDataChange([this] { Refresh(); }, InstantCall::Yes);
}

void StaffOffer::Refresh() {
  bool isWaiter = staff_ == Staff::Waiter;
  int next = isWaiter ? workers_->GetOwnedWaiterCount() : workers_->GetOwnedCookCount();
  int most = isWaiter ? workers_->GetMaximumWaiterCount() : workers_->GetMaximumCookCount();
  // The count owned is also the index of the next one: with 2 of 4 waiters owned, next is 2, which
  // picks the third place and the third price. Once next reaches most, the level is no longer
  // asked about.
  bool isOffered = next < most &&
                   (isWaiter ? workers_->IsWorldLevelEnoughForWaiter(next) : workers_->IsWorldLevelEnoughForCook(next));
  // Stores the new turn and compares it with the old one, so a change that leaves both parts alone
  // does no work. Going from (2, false) to (2, true) passes and shows the plus. An empty shown_
  // equals no pair, so the first call passes too.
  if (std::exchange(shown_, std::pair(next, isOffered)) == std::pair(next, isOffered)) return;
  if (!isOffered) {
    plus_->UnRegisterUI();
    return plus_->HideUI();
  }
  object().setPosition(places_.at(next)->position());
  auto& prices = isWaiter ? workers_->GetWaiterPurchasePrices() : workers_->GetCookPurchasePrices();
  plus_->RegisterUI(isWaiter ? UnlockableType::Waiter : UnlockableType::Cook, next, prices.at(next));
  if (auto* registrator = object().get<zeph::Registrator>()) registrator->SetKey(plusRegistratorKey_).forget();
}

void StaffOffer::ShowGhost() {
  if (!ghost_ || isEnding()) return;
  // Either reason is enough. Closing the popup while his timer is under way leaves the ghost
  // standing.
  bool isShown = isLookedAt_ || timers_->IsUnderWay(staff_ == Staff::Waiter ? UnlockType::Waiter : UnlockType::Chef);
  ghost_->setActive(isShown);
  // Until the first Refresh there is no turn, and so no place to put him.
  if (!isShown || !shown_) return;
  const Ref<Object>& place = places_.at(shown_->first);
  ghost_->setPosition(place->position());
  ghost_->setRotation(place->rotation());
}

}  // namespace ladle::world
