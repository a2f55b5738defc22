#include <stdexcept>

#include "engine/prefab/prefab.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

/// Parks the world's truck, which sells while the game is closed, where its object stands.
class OfflineEarningTruckManager final : public Component, public universe::IWorldInitialLoader {
 public:
  INJECT(OfflineEarningTruckManager, (universe::InitialLoaderRegistry & loaders, const OfflineEarningAccessor& truck,
                                      Owned<zeph::ITrackableAssetProvider> assets)) {
    loaders.Add(*this);
    address_ = truck.TruckVisual().prefabAddress;
    assets_ = std::move(assets);
  }

  std::string LoaderName() const override { return "OfflineEarningTruckManager"; }
  void Load() override {
    auto truck = assets_->Load<Prefab>(address_);
    if (!truck) throw std::runtime_error("There is no truck \"" + address_ + "\"");
    truck->make(scene(), &object());
  }

 private:
  DESCRIBED(OfflineEarningTruckManager);
  std::string address_;
  Owned<zeph::ITrackableAssetProvider> assets_;
};

/// A tap on the truck shows what it earns. That screen does not come with the world, so the first tap loads it.
class OfflineEarningClickable final : public ClickableUIOpener {
 public:
  INJECT(OfflineEarningClickable, (const CanvasUIsAccessor& screens, UILoader& loader)) {
    screens_ = &screens;
    loader_ = loader;
  }

 private:
  DESCRIBED(OfflineEarningClickable);
  void OnObjectClicked() override {
    if (!isOpening_) Open().forget();
  }
  Task<> Open() {
    While opening(isOpening_);
    std::string screen = screens_->OfflineEarningUIIdentifier();
    if (!loader_->IsUILoadedBefore(screen)) co_await loader_->LoadUI({}, screen);
    RequestCanvas(screen);
  }

  const CanvasUIsAccessor* screens_ = nullptr;
  Ref<UILoader> loader_;
  bool isOpening_ = false;
};

FIELDS(OfflineEarningTruckManager)
FIELDS_OF(OfflineEarningClickable, ClickableUIOpener)

}  // namespace ladle::world
