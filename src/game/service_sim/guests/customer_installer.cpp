/*
 * Binds the spawner, the pool it draws parties from and the order creator, and hands on the line
 * and the cash desk that already stand in the scene. The serialized fields go into the settings of
 * the spawner and the pool.
 */
#include "engine/scene/scene.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/service_sim/guests/cashier.hpp"
#include "game/service_sim/guests/customer_queue.hpp"
#include "game/service_sim/guests/customer_spawner.hpp"
#include "game/service_sim/orders/order_creator.hpp"

namespace ladle::world::inline installers {

/// Guests and what they meet. Its scene must have the line and the cash desk.
class CustomerInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<CustomerSpawner>()
        .given(CustomerSpawner::Settings{tutorialEntryPointCount_, customerCantSpawnOnQueue_})
        .andInterfaces()
        .atStart();
    container.bind<zeph::AddressableDiPool<Customer>>().given(customerPoolSettings_).andInterfaces();
    container.bind<OrderCreator>();
    // These two are objects of the scene, so the container gets the instances themselves instead
    // of making its own.
    container.bindInstance(*Ref(scene().get<CustomerQueue>()));
    container.bindInstance(*Ref(scene().get<Cashier>()));
  }

 private:
  DESCRIBED(CustomerInstaller);
  zeph::MemoryPoolSettings customerPoolSettings_;
  int tutorialEntryPointCount_ = 0;
  bool customerCantSpawnOnQueue_ = false;
};

FIELDS(CustomerInstaller, customerPoolSettings_, tutorialEntryPointCount_, customerCantSpawnOnQueue_)

}  // namespace ladle::world::inline installers
