/*
 * Fills the popup for one restaurant and then keeps its times running. UIOpened stores the
 * standing, writes what stays fixed while the popup is open, and starts a loop that renews the bar
 * and both durations every second. The loop works on the stored standing and ends when the popup
 * is disabled or opened for another world.
 */
#include "game/world_map/ui/saga_map_world_go_popup_ui.hpp"

#include <algorithm>

#include "engine/device/string_tables.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(SagaMapWorldGoPopupUI, selectedWorldName_, selectedWorldIcon_, worldImage_, worldSign_, managerImage_,
       absentManagerImage_, lockImage_, managerActiveState_, managerDeactiveState_, openText_, closeText_,
       offlineDurationBar_, offlineDurationText_, managerDurationText_, unmanagedText_, totalCustomerText_,
       customerRateName_, customerRateText_, unlockablesText_)

static constexpr int timeUnits = 3;

void SagaMapWorldGoPopupUI::UIOpened(const WorldInfo& world, WorldStanding standing) {
  standing_ = std::move(standing);
  selectedWorldName_->setKey(WorldNameKey(world));
  selectedWorldIcon_->setIcon(world.iconAddress);
  worldImage_->setPicture(world.introImageAddress);
  worldSign_->setIcon(world.iconAddress);
  // Both pictures get the same icon, as only one of the two states below is active at a time.
  managerImage_->setIcon(standing_.managerIconAddress);
  absentManagerImage_->setIcon(standing_.managerIconAddress);
  managerActiveState_->setActive(standing_.hasManager);
  managerDeactiveState_->setActive(!standing_.hasManager);
  totalCustomerText_->setText(standing_.servedCustomers);
  ShowState(!standing_.IsFull(Loop::current().clock().steadyUtc()));
  ShowReadyToClaim();
  // The loop of an earlier opening must stop before a new one starts, or two would write to the
  // same labels.
  opening_.cancel();
  opening_ = {};
  CountTime(opening_.token()).forget();
}

void SagaMapWorldGoPopupUI::ShowState(bool isOpen) {
  openText_->setActive(isOpen);
  closeText_->setActive(!isOpen);
  // Never opened comes before the other two: such a restaurant is neither earning nor closed.
  unmanagedText_->setKey(!standing_.wasOpened ? "Map/notOpened" : isOpen ? "Map/stillEarning" : "Map/hasClosed");
  customerRateName_->setKey(isOpen ? "Map/guestRate" : "Map/guestRateClosed");
  customerRateText_->setKey("Map/rate", {{"0", toText(isOpen ? int(standing_.customerRate) : 0)}});
}

void SagaMapWorldGoPopupUI::ShowReadyToClaim() {
  lockImage_->setGrey(standing_.unlockables.empty());
  if (standing_.unlockables.empty()) return unlockablesText_->setKey("Map/none");
  std::string list;
  // The key is made from the enumerator's name, so renaming one changes the text that is looked
  // up. Two kinds are joined as "first, second".
  for (UnlockType kind : standing_.unlockables)
    list += (list.empty() ? "" : ", ") + texts_->text("Map", "WIP_" + std::string(enumName(kind)));
  unlockablesText_->setText(std::move(list));
}

Task<> SagaMapWorldGoPopupUI::CountTime(CancelToken token) {
  using namespace std::chrono;
  // 2.5 hours become 9000 seconds. The type is written in full because plain seconds would find
  // the wait in ladle first.
  const auto most = round<std::chrono::seconds>(duration<double, hours::period>(standing_.maxHours));
  for (;;) {
    const Utc now = Loop::current().clock().steadyUtc();
    // Moving the logout along with the clock keeps the elapsed time at zero.
    if (!standing_.wasOpened) standing_.lastLogout = now;  // nothing runs there yet
    // A limit of zero hours or less counts as full, which also keeps the share below from dividing
    // by zero.
    const bool isFull = standing_.IsFull(now) || standing_.maxHours <= 0;
    // 1.5 hours away out of 6 fill a quarter of the bar.
    offlineDurationBar_->setShare(isFull ? 1 : standing_.HoursAway(now) / standing_.maxHours);
    offlineDurationBar_->setTone(isFull ? Gauge::Tone::Claim : Gauge::Tone::Buy);
    // A limit of whole hours is written with one unit, while one such as 2.5 hours needs two.
    offlineDurationText_->setText(isFull ? times_->ConvertToStringAnchoredToMax(most, most % 1h == 0s ? 1 : 2)
                                         : times_->ConvertToStringAnchoredToMax(now - standing_.lastLogout, timeUnits));
    // Stops at zero once the manager's time is over, instead of counting below it.
    const auto left = std::max(standing_.managerEndTime - now, Utc::duration::zero());
    managerDurationText_->setKey("Map/staysFor", {{"0", times_->ConvertToStringAnchoredToMax(left, timeUnits)}});
    co_await ladle::seconds(1, token);
  }
}

}  // namespace ladle::world::inline ui
