#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/signals.hpp"

namespace ladle::universe {

/// Its object is what the player sees while he is in no world.
class NoActiveWorldFallback final : public Component {
 public:
  INJECT(NoActiveWorldFallback, (SignalBus & signals, const IUniverseManager& universe));

 private:
  DESCRIBED(NoActiveWorldFallback);
  Subscription listening_;
};

FIELDS(NoActiveWorldFallback)

void NoActiveWorldFallback::Inject(SignalBus& signals, const IUniverseManager& universe) {
  listening_ = signals.on<WorldActiveStateChangedEvent>(
      [this, &universe] { object().setActive(!universe.ActiveWorldExists()); });
}

}  // namespace ladle::universe
