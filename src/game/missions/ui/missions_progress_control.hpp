#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/missions/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"

namespace ladle {
class Gauge;
}

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

/// The bar of completed missions. It leads to the next world, and once that is open, anew to the chest.
class MissionsProgressControl final : public Component {
 public:
  /// Shows it, and lets it glide on for as long as `listening` lasts.
  void Follow(Subscriptions& listening);

 private:
  DESCRIBED(MissionsProgressControl);
  void Show(double seconds);

  Ref<Gauge> fillBar_;
  Ref<Label> countText_, titleText_;
  Ref<Button> button_;
  Ref<Object> nextWorldObject_, chestObject_, doneObject_;
  Ref<zeph::AssetIcon> nextWorldIcon_;
  float coveredShare_ = 0;   // of the bar, by what lies over its beginning
  bool keepsChest_ = false;  // when all is done; otherwise a ChestButtonUIView takes its place

  const MissionSystemAccessor* missions_ = nullptr;
  const WorldUnlockAccessor* worlds_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(MissionsProgressControl, missions_, worlds_, signals_);
};

}  // namespace ladle::world::inline ui
