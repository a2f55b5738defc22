/*
 * Loads the page of the pass, and its purchase popup where that can still be needed, as one step
 * of the loading of a world. The installer binds the loader, whose constructor enters it in the
 * registry that later calls Load.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {

inline namespace systems {

/// Makes the screens of the pass while an event world loads. They end with its other screens.
class EventPassUILoaderSystem final : public Lifetime, public universe::IWorldAsyncInitialLoader {
 public:
  INJECTED(EventPassUILoaderSystem, (UILoader & loader, QuorEventPassContextAccessor& passes,
                                     const CanvasUIsAccessor& screens, universe::InitialLoaderRegistry& loaders))
      : loader_(loader), passes_(passes), screens_(screens) {
    loaders.Add(*this);
  }

  std::string LoaderName() const override { return "EventPassUILoaderSystem"; }
  Task<> Load(CancelToken token) override {
    // In other worlds this ends at once, before the current pass is asked for.
    if (!passes_.IsCurrentEventWorld()) co_return;
    co_await loader_.LoadUI(token, screens_.EventPassCanvasUIIdentifier());
    // An active pass has nothing left to sell, so its popup is not loaded. RequestPurchasePopup
    // does not ask for it when the pass is off sale.
    if (!passes_.GetCurrent().IsEventPassActive())
      co_await loader_.LoadUI(token, screens_.EventPassPurchasePopupCanvasUIIdentifier());
  }

 private:
  UILoader& loader_;
  QuorEventPassContextAccessor& passes_;
  const CanvasUIsAccessor& screens_;
};

}  // namespace systems

inline namespace installers {

/// What needs screens or the store.
class EventPassScreensInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    // Both are made at start. The loader enters itself in the registry from its constructor, so it
    // has to exist before the loading begins, without waiting for anyone to ask for it.
    container.bind<EventPassPurchaseSystem>().andInterfaces().atStart();
    container.bind<EventPassUILoaderSystem>().atStart();
  }

 private:
  DESCRIBED(EventPassScreensInstaller);
};

FIELDS(EventPassScreensInstaller)

}  // namespace installers

}  // namespace ladle::world
