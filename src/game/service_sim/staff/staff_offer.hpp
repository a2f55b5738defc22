#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/object.hpp"
#include "game/economy/forward.hpp"
#include "game/production/unlocks/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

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

}  // namespace ladle::world
