#pragma once
#include <string>

#include "engine/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {

/// What this world's things are called in the player's language, by the keys of their visual data.
class WorldTextAccessor final {
 public:
  INJECTED(WorldTextAccessor, (const universe::IWorldManager& world, StringTables& texts));
  Task<std::string> Get(const std::string& key) const;

 private:
  std::string table_;
  StringTables& texts_;
};

}  // namespace ladle::world::inline accessors
