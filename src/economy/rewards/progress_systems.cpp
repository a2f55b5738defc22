/*
 * Turns served guests into experience and has the levels follow their currencies. The earning
 * system only changes the currency; it knows nothing of levels. The level systems listen to that
 * currency or to the stars and ask their controllers to calculate anew.
 */
#include "economy/rewards/progress_systems.hpp"

#include "data/economic_data.hpp"
#include "kernel/signals.hpp"
#include "world_core/economy_accessor.hpp"
#include "world_core/events/service_events.hpp"
#include "world_core/interfaces/currency_controller.hpp"
#include "world_core/interfaces/level_controller.hpp"

namespace ladle::world {

XPEarningSystem::XPEarningSystem(const EconomicData& economicData, ICurrencyController& currencies, SignalBus& signals)
    : economicData_(economicData), currencies_(currencies) {
  listening_ += signals.on<CustomerServedEvent>([this](const CustomerServedEvent& event) {
    // Looked up at each event, not copied at the start.
    const XPEarnings& earnings = economicData_.xpEarnings;
    Earn(event.type == CustomerType::VIP ? earnings.vipFoodXP : earnings.orderFoodXP);
  });
  listening_ += signals.on<DeliveryFoodServedEvent>([this] { Earn(economicData_.xpEarnings.deliveryFoodXP); });
}

// Amounts stand in the content as text and become a BigNum only here.
void XPEarningSystem::Earn(const std::string& amount) {
  currencies_.ChangeCurrency({economicData_.currencyDefinitionData.levelSystemCurrency, zeph::BigNum(amount)});
}

// Both are called back at once, so they catch up with what the save says

LevelSystem::LevelSystem(EconomyContextAccessor& economy, ILevelController& controller)
    : listening_(
          economy.Get(controller.GetIdentifierForLevelCurrency())
              .RegisterToDataChange([&controller](const CurrencyChangedEvent&) { controller.RecalculateLevel(); })) {}

StarSystem::StarSystem(EconomyContextAccessor& economy, IStarController& controller)
    : economy_(economy), controller_(controller) {}

// Registering calls back at once and so already uses the controller. That is why it waits for this
// call, while LevelSystem registers in its constructor. Until then no change of the stars is
// noticed.
void StarSystem::Initialize() {
  listening_ = economy_.Get(controller_.GetIdentifierForStarLevelCurrency())
                   .RegisterToDataChange([this](const CurrencyChangedEvent&) { controller_.RecalculateLevel(); });
}

}  // namespace ladle::world
