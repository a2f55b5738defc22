#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/offline_earning_controller.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class OfflineEarningController final : public IOfflineEarningController {
 public:
  INJECTED(OfflineEarningController,
           (const EconomicData& economicData, PersistentStateData& state, ICurrencyController& currencies,
            const universe::IWorldManager& world, const Clock& clock, SignalBus& signals, zeph::IZephLogger& logger));

  int AdWatchedCoeff() const override;
  void IncrementAccumulatedIncomeAmount(const CurrencyValue& amount) override;
  void SetAccumulatedIncomeAmount(const CurrencyValue& amount) override;
  void SetManagerExtraHours(float hours) override;
  void NoThanksClicked() override;
  void CollectIncome(bool adIsWatched, const CurrencyValue& earnedAmount) override;

 private:
  enum class Choice { Declined = 1, Watched = 2 };
  void TellAnalytics(Choice choice, const CurrencyValue& amount) const;

  const EconomicData& economicData_;
  PersistentStateData& state_;
  ICurrencyController& currencies_;
  const universe::IWorldManager& world_;
  const Clock& clock_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
