#pragma once
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/interfaces/controllers/data_progression_controller.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class DataProgressionController final : public IDataProgressionController {
 public:
  INJECTED(DataProgressionController, (PersistentStateData & state)) : state_(state) {}
  void IncrementProgressionCounter() override { ++state_.progressionCounter; }

 private:
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
