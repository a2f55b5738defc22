#include "engine/scene/scene_installer.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_map/saga_map_chunk_accessor.hpp"
#include "game/world_map/world_data_accessor.hpp"
#include "game/world_map/world_info_loader_accessor.hpp"
#include "game/world_map/world_passage.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// What a world knows of the others, and of the map on which they stand.
class WorldMapInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    BindAccessor<SagaMapChunkContextAccessor>(container);
    BindAccessor<WorldDataAccessor>(container).andInterfaces();
    BindAccessor<WorldInfoLoaderAccessor>(container).andInterfaces().atStart();
    container.bind<WorldPassage>();
  }

 private:
  DESCRIBED(WorldMapInstaller);
};

FIELDS(WorldMapInstaller)

}  // namespace ladle::world::inline installers
