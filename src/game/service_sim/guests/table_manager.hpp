#pragma once
#include <vector>

#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/production/unlocks/forward.hpp"
#include "game/service_sim/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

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

}  // namespace ladle::world
