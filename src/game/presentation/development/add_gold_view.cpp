/*
 * Adds fixed sums to currencies through the economy accessor, and sends the logs, from methods
 * without parameters that a button can call.
 */
#include "engine/scene/component.hpp"
#include "foundation/logging/logger.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// What the testers' buttons call.
class AddGoldView final : public Component {
 public:
  void GiveMoney() {
    // Both currencies get 1e4, which is 10000.
    for (const char* currency : {"SC", "HC"}) economy_->Get(currency).AddCurrency(zeph::BigNum::parse("1e4"));
  }
  // 1e1 is 10, far less than the money above.
  void GiveXP() { economy_->Get("XP").AddCurrency(zeph::BigNum::parse("1e1")); }
  void SendMail() { logger_->SendLogs(); }

 private:
  DESCRIBED(AddGoldView);
  EconomyContextAccessor* economy_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  WANTS(AddGoldView, economy_, logger_);
};

FIELDS(AddGoldView)
METHODS(AddGoldView, GiveMoney, GiveXP, SendMail)

}  // namespace ladle::world::inline ui
