#include "game/room/ui/screen_opener.hpp"

#include "engine/prefab/prefabs.hpp"

namespace ladle::room {

FIELDS(ScreenOpener, screen_)

void ScreenOpener::Inject(Prefabs& prefabs) {
  prefabs_ = &prefabs;
}

void ScreenOpener::created() {
  prefabs_->make(screen_, scene());
}

}  // namespace ladle::room
