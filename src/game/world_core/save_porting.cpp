#include "game/world_core/save_porting.hpp"

#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::universe {
namespace {

struct SaveRepairSystem {
  INJECTED(SaveRepairSystem, (std::vector<IWorldDataFixer*> fixers)) {
    for (auto* fixer : fixers) fixer->FixData();
  }
};

class BackwardDataHandlerSystem final : public IInitializable {
 public:
  INJECTED(BackwardDataHandlerSystem, (std::vector<ISystemVersion*> versions)) : versions_(std::move(versions)) {}
  void Initialize() override {
    for (auto* version : versions_) version->CheckVersion();
  }

 private:
  std::vector<ISystemVersion*> versions_;
};

}  // namespace

void MendSave(Container& world) {
  world.make<SaveRepairSystem>();
  if (world.get<IWorldManager>().PortRequired())
    world.bind<BackwardDataHandlerSystem>().andInterfaces().atStart().order(-100000);
}

}  // namespace ladle::universe
