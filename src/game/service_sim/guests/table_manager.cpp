#include "game/service_sim/guests/table_manager.hpp"

#include "game/economy/accessors/tables_accessor.hpp"
#include "game/service_sim/guests/table.hpp"

namespace ladle::world {

FIELDS(TableManager)

void TableManager::Inject(TablesContextAccessor& accessor) {
  accessor_ = &accessor;
}

void TableManager::created() {
  for (Table* table : object().getAllBelow<Table>()) tables_.emplace_back(table);
  for (int id = 0; id < int(tables_.size()); ++id) {
    Table& table = *tables_[std::size_t(id)];
    table.Initialize(accessor_->IsTableIdValid(id) && accessor_->IsTableUnlocked(id));
    if (!accessor_->IsTableIdValid(id)) continue;  // this world has fewer than the room
    listening_ += table.RegisterToUnlock([this, id](bool realUnlock) { OnTableUnlocked(id, realUnlock); });
    table.SetId(id);
  }
}

void TableManager::OnTableUnlocked(int index, bool realUnlock) {
  tables_[std::size_t(index)]->UnlockTable(realUnlock, token()).forget();
}

}  // namespace ladle::world
