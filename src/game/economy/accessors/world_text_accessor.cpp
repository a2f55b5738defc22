/*
 * Looks up texts in the string table of one world, whose name is fixed at construction, and
 * returns a task because the table may still be loading.
 */
#include "game/economy/accessors/world_text_accessor.hpp"

#include "engine/device/string_tables.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world {

WorldTextAccessor::WorldTextAccessor(const universe::IWorldManager& world, StringTables& texts)
    : table_(WorldTable::of(world.WorldIdentifier()).name), texts_(texts) {}

Task<std::string> WorldTextAccessor::Get(const std::string& key) const {
  return texts_.textWhenReady(table_, key);
}

}  // namespace ladle::world
