#pragma once
#include <string>

#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class IEventTimerController {
 public:
  virtual ~IEventTimerController() = default;
  /// A player keeps the first calendar that he has got.
  virtual void SetTriggerData(const std::string& name) = 0;
};

class EventTimerController final : public IEventTimerController {
 public:
  INJECTED(EventTimerController, (PersistentUniverseStateData & state)) : state_(state) {}
  void SetTriggerData(const std::string& name) override {
    if (state_.persistentEventTimerData.empty()) state_.persistentEventTimerData = name;
  }

 private:
  PersistentUniverseStateData& state_;
};

}  // namespace ladle::world::inline controllers
