#pragma once
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/interfaces/controllers/data_progression_controller.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class DataProgressionController final : public IDataProgressionController {
 public:
  INJECTED(DataProgressionController, (PersistentStateData & state, PersistentUniverseStateData& universe))
      : state_(state), universe_(universe) {}
  void IncrementProgressionCounter() override {
    ++state_.progressionCounter;
    ++universe_.progressionCounter;  // which decides for all worlds
  }

 private:
  PersistentStateData& state_;
  PersistentUniverseStateData& universe_;
};

}  // namespace ladle::world::inline controllers
