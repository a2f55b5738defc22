/*
 * Registers what the kitchen and its staff need from the container. Services are bound by type,
 * the two model pools also take their settings from this component's fields, and components that
 * already stand in the scene are looked up and bound as instances.
 */
#include "engine/scene/scene.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/kitchen/order_mono.hpp"
#include "game/service_sim/kitchen/order_table.hpp"
#include "game/service_sim/staff/cook_manager.hpp"
#include "game/service_sim/staff/cook_speed_override.hpp"
#include "game/service_sim/staff/waiter_dispatcher.hpp"
#include "game/service_sim/staff/waiter_manager.hpp"
#include "game/service_sim/staff/waiter_table.hpp"

namespace ladle::world {

/// The kitchen, and those who work for it.
class StaffInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<OrderManager>().andInterfaces();
    container.bind<WaiterDispatcher>().andInterfaces();
    container.bind<SadTutorialSolutions>();
    container.bind<zeph::AddressableDiPool<TrayModel>>().given(trayModelPoolSettings_).andInterfaces();
    container.bind<zeph::AddressableDiPool<DeliveryPackModel>>().given(deliveryModelPoolSettings_).andInterfaces();
    BindFromScene<OrderMonoPool, OrderTable, WaiterTable, WaiterManager, CookManager>(container);
  }

 private:
  DESCRIBED(StaffInstaller);
  // Expands to one lookup and one binding for each listed type, in the order of the list. The Ref
  // is dereferenced on the spot, so these components must be in the scene before Install runs.
  template <class... T>
  void BindFromScene(Container& container) {
    (container.bindInstance(*Ref<T>(scene().get<T>())), ...);
  }

  zeph::MemoryPoolSettings trayModelPoolSettings_, deliveryModelPoolSettings_;
};

FIELDS(StaffInstaller, trayModelPoolSettings_, deliveryModelPoolSettings_)

}  // namespace ladle::world
