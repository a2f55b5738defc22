#pragma once
#include <memory>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/level_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

class LevelController final : public ILevelController {
 public:
  INJECTED(LevelController, (const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                             zeph::IAnalyticsManager& analytics, CrashReporter& crashes, zeph::IZephLogger& logger));

  void RecalculateLevel() override;
  int CalculateTargetLevel(int experienceAmount) const override;
  const std::string& GetIdentifierForLevelCurrency() const override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
  std::shared_ptr<const PersistentCurrencyData> experience_;
  SignalBus& signals_;
  zeph::IAnalyticsManager& analytics_;
  CrashReporter& crashes_;
  zeph::IZephLogger& logger_;
};

class StarController final : public IStarController {
 public:
  INJECTED(StarController, (const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                            zeph::IZephLogger& logger));

  void RecalculateLevel() override;
  int CalculateTargetStarLevel(int experienceAmount) const override;
  const std::string& GetIdentifierForStarLevelCurrency() const override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
  std::shared_ptr<const PersistentCurrencyData> stars_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
