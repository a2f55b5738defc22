#include "foundation/scenes/application_event_listener.hpp"

#include "engine/scene/stage.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline application {

CLASS_SPACE("ApplicationEventListener")

namespace {

/// Stands on an object of its own, which goes with the container.
class WorldApplicationEventListenerSystem final : public Component,
                                                  public IApplicationEventListener,
                                                  public IDisposable {
 public:
  Subscription RegisterToApplicationPause(std::function<void(bool)> callback) override {
    return applicationPauseCallback_.add(std::move(callback));
  }
  void Dispose() override { object().destroy(); }

 private:
  void paused(bool isPaused) override { applicationPauseCallback_(isPaused); }
  Event<bool> applicationPauseCallback_;
};

}  // namespace

void WorldApplicationEventListenerInstaller::Install(Container& container) {
  container.bind<WorldApplicationEventListenerSystem>()
      .from([](Container& inside) -> WorldApplicationEventListenerSystem& {
        Scene& scene = inside.get<Stage>().lasting();
        return scene.add("ApplicationEventListener").add<WorldApplicationEventListenerSystem>();
      })
      .asInterfaces()
      .atStart();
}

}  // namespace ladle::zeph::inline application
