#pragma once
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

/// How the restaurant comes on: guests bring experience, experience brings levels.
namespace ladle::world::inline systems {

/// Gives experience for everybody who was served.
class XPEarningSystem final {
 public:
  INJECTED(XPEarningSystem, (const XPEarningAccessor& earnings, const ILevelController& level,
                             ICurrencyController& currencies, SignalBus& signals));

 private:
  void Earn(const std::string& amount);

  const ILevelController& level_;
  ICurrencyController& currencies_;
  Subscriptions listening_;
};

/// Has the level follow the experience.
class LevelSystem final {
 public:
  INJECTED(LevelSystem, (EconomyContextAccessor & economy, ILevelController& controller));

 private:
  Subscription listening_;
};

/// Has the star level follow the stars.
class StarSystem final : public IInitializable {
 public:
  INJECTED(StarSystem, (EconomyContextAccessor & economy, IStarController& controller));
  void Initialize() override;

 private:
  EconomyContextAccessor& economy_;
  IStarController& controller_;
  Subscription listening_;
};

}  // namespace ladle::world::inline systems
