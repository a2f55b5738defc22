#pragma once
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
inline namespace data {
struct EconomicData;
}
}  // namespace ladle

/// How the restaurant comes on: guests bring experience, experience brings levels.
namespace ladle::world {

inline namespace accessors {
class EconomyContextAccessor;
}
inline namespace controllers {
class ICurrencyController;
class ILevelController;
class IStarController;
}  // namespace controllers

inline namespace systems {

/// Gives experience for everybody who was served.
class XPEarningSystem final {
 public:
  INJECTED(XPEarningSystem, (const EconomicData& economicData, ICurrencyController& currencies, SignalBus& signals));

 private:
  void Earn(const std::string& amount);

  const EconomicData& economicData_;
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

}  // namespace systems

}  // namespace ladle::world
