/*
 * Turns served guests into level currency and keeps both levels in step with their currencies. A
 * serving signal makes XPEarningSystem change the currency that the level controller names.
 * LevelSystem listens to that same currency and asks the controller to recalculate, so the two
 * classes meet only in the currency. StarSystem does the same for the star currency.
 */
#include "game/economy/rewards/progress_systems.hpp"

#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/level_controller.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

XPEarningSystem::XPEarningSystem(const XPEarningAccessor& earnings, const ILevelController& level,
                                 ICurrencyController& currencies, SignalBus& signals)
    : level_(level), currencies_(currencies) {
  // The handlers keep a reference to earnings, which is not a member, so the accessor has to
  // outlive these subscriptions. The amount is read at each event.
  listening_ += signals.on<CustomerServedEvent>([this, &earnings](const CustomerServedEvent& event) {
    Earn(event.type == CustomerType::VIP ? earnings.VipFoodXP() : earnings.OrderFoodXP());
  });
  listening_ += signals.on<DeliveryFoodServedEvent>([this, &earnings] { Earn(earnings.DeliveryFoodXP()); });
}

void XPEarningSystem::Earn(const std::string& amount) {
  // The amount stays text until BigNum takes it, so it never passes through a built-in number
  // type.
  currencies_.ChangeCurrency({level_.GetIdentifierForLevelCurrency(), zeph::BigNum(amount)});
}

// Both are called back at once, so they catch up with what the save says

LevelSystem::LevelSystem(EconomyContextAccessor& economy, ILevelController& controller)
    : listening_(
          economy.Get(controller.GetIdentifierForLevelCurrency())
              .RegisterToDataChange([&controller](const CurrencyChangedEvent&) { controller.RecalculateLevel(); })) {}

StarSystem::StarSystem(EconomyContextAccessor& economy, IStarController& controller)
    : economy_(economy), controller_(controller) {}

// Unlike LevelSystem, which subscribes in its constructor, this one hears nothing until Initialize
// has run.
void StarSystem::Initialize() {
  listening_ = economy_.Get(controller_.GetIdentifierForStarLevelCurrency())
                   .RegisterToDataChange([this](const CurrencyChangedEvent&) { controller_.RecalculateLevel(); });
}

}  // namespace ladle::world
