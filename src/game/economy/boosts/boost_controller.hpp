#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Keeps in the save whether boosts are offered, and which the player has had.
class IBoostController {
 public:
  virtual ~IBoostController() = default;
  /// For good. Only the first call fires `BoostGenerationEnabledEvent`.
  virtual void EnableBoostGeneration() = 0;
  /// By the name of its `BoostId`. Deliveries and sales are not remembered.
  virtual void BoostUsed(const std::string& type) = 0;
};

class BoostController final : public IBoostController {
 public:
  INJECTED(BoostController, (PersistentStateData & state, SignalBus& signals)) : state_(state), signals_(signals) {}
  void EnableBoostGeneration() override;
  void BoostUsed(const std::string& type) override;

 private:
  PersistentStateData& state_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline controllers
