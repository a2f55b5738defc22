#pragma once
#include <string>

#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_map/world_passage.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

/// The key of a world's name.
std::string WorldNameKey(const WorldUnlockAccessor& worlds, const std::string& world);

/// What the map and the list share; a world's data puts either behind the button "Worlds". Offers wait while it is
/// open.
class WorldsScreen : public UICanvasBase<SagaMapContextData> {
 public:
  INJECT(WorldsScreen, (WorldUnlockAccessor & worlds, ITimeline& timeline, WorldPassage& passage));

 protected:
  DESCRIBED(WorldsScreen);
  virtual void OnShown() = 0;
  virtual void OnHidden() {}
  Passage AskForPassage(const std::string& world) { return passage_->Ask(world, ScreenSequenceID()); }
  void SignIn() { passage_->SignIn(); }
  WorldUnlockAccessor& Worlds() const { return *worlds_; }

 private:
  void OnUIOpened(const SagaMapContextData& data) final;
  void OnUIClosed(bool closedByFullscreen) final;
  SagaMapContextData Sample() final { return {"ClearStack"}; }

  WorldUnlockAccessor* worlds_ = nullptr;
  WorldPassage* passage_ = nullptr;
  RestaurantCover cover_;
};

}  // namespace ladle::world::inline ui
