#pragma once
#include <string>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/world_core/forward.hpp"
#include "services/forward.hpp"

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
  INJECT(WorldsScreen, (WorldUnlockAccessor & worlds, ITimeline& timeline, zeph::IAssetProvider& assets,
                        zeph::IAuthenticationManager& authentication, zeph::IErrorHandler& errors, const Device& device,
                        StringTables& texts));

 protected:
  enum class Passage { Free, Offline, SignedOut };

  DESCRIBED(WorldsScreen);
  virtual void OnShown() = 0;
  virtual void OnHidden() {}
  /// The player wants to go there. Who is signed out is told so here, and signed in for his next try.
  Passage AskForPassage(const std::string& world);
  void SignIn();
  WorldUnlockAccessor& Worlds() const { return *worlds_; }

 private:
  void OnUIOpened(const SagaMapContextData& data) final;
  void OnUIClosed(bool closedByFullscreen) final;
  SagaMapContextData Sample() final { return {"ClearStack"}; }

  WorldUnlockAccessor* worlds_ = nullptr;
  zeph::IAssetProvider* assets_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  zeph::IErrorHandler* errors_ = nullptr;
  const Device* device_ = nullptr;
  StringTables* texts_ = nullptr;
  RestaurantCover cover_;
};

}  // namespace ladle::world::inline ui
