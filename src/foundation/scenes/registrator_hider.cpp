#include "foundation/scenes/registrator.hpp"

namespace ladle::zeph::inline util {

/// Lets look-ups pass over the dynamic Registrator beside it while its object is not active.
class RegistratorHider final : public Component {
  DESCRIBED(RegistratorHider);
  void enabled() override { Hide(false); }
  void disabled() override { Hide(true); }
  void Hide(bool isHidden) {
    if (auto* registrator = object().get<Registrator>()) registrator->SetDynamicRegistratorHidden(isHidden);
  }
};

FIELDS(RegistratorHider)

}  // namespace ladle::zeph::inline util
