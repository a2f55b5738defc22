#pragma once
#include <vector>

#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

/// Numbers the tables below its object in their order, and shows each when it is unlocked.
class TableManager final : public Component {
 public:
  INJECT(TableManager, (TablesContextAccessor & accessor));

 private:
  DESCRIBED(TableManager);
  void created() override;
  void OnTableUnlocked(int index, bool realUnlock);

  TablesContextAccessor* accessor_ = nullptr;
  std::vector<Ref<Table>> tables_;
  Subscriptions listening_;
};

}  // namespace ladle::world
