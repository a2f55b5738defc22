#include <vector>

#include "engine/scene/component.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/describe.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

/// Numbers the tables below its object in their order, and shows each when it is unlocked. It keeps a plus over the
/// next one, unless the level is too low for that.
class TableManager final : public Component {
 public:
  INJECT(TableManager, (TablesContextAccessor & accessor, UnlockTimerWorldUIManager& timers, SignalBus& bus));

 private:
  DESCRIBED(TableManager);
  void created() override;
  void started() override;
  void OnTableUnlocked(int index, bool realUnlock);
  void OfferNextTable();

  Ref<UnlockableWorldUIShowerView> plus_;
  float plusHeight_ = 0.6f;

  TablesContextAccessor* accessor_ = nullptr;
  std::vector<Ref<Table>> tables_;
  int nextTable_ = 0;
  bool uiHidden_ = false;  // for the level
  Subscriptions listening_;
};

FIELDS(TableManager, plus_, plusHeight_)

void TableManager::Inject(TablesContextAccessor& accessor, UnlockTimerWorldUIManager& timers, SignalBus& bus) {
  accessor_ = &accessor;
  timers.SetUnlockableUI(UnlockType::Table, *plus_);
  listening_ += bus.on<LevelUpEvent>([this] {
    if (uiHidden_) OfferNextTable();
  });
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
  nextTable_ = index + 1;
  if (realUnlock) OfferNextTable();
}

void TableManager::started() {
  OfferNextTable();
}

void TableManager::OfferNextTable() {
  bool isLeft = nextTable_ < int(tables_.size()) && accessor_->IsTableIdValid(nextTable_);
  uiHidden_ = isLeft && !accessor_->IsWorldLevelEnoughForTable(nextTable_);
  if (!isLeft || uiHidden_) {
    plus_->UnRegisterUI();
    return plus_->HideUI();
  }
  plus_->object().setPosition(tables_[std::size_t(nextTable_)]->object().toWorld({0, plusHeight_, 0}));
  plus_->RegisterUI(UnlockableType::Table, nextTable_, accessor_->GetUnlockPrice(nextTable_));
}

}  // namespace ladle::world
