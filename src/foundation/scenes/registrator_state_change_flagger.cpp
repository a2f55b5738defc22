/*
 * Sets at the start whether look-ups pass over the dynamic Registrator beside it, and later keeps
 * and announces the state it is given.
 */
#include "foundation/scenes/registrator_state_change_flagger.hpp"

#include "foundation/scenes/registrator.hpp"

namespace ladle::zeph::inline util {

FIELDS(RegistratorStateChangeFlagger)

void RegistratorStateChangeFlagger::started() {
  if (auto* registrator = object().get<Registrator>()) registrator->SetDynamicRegistratorHidden(!object().isOn());
}

void RegistratorStateChangeFlagger::ChangeRegistratorState(bool active) {
  // Stored first, so listeners that ask GetCurrentStatus get the new state.
  isActive_ = active;
  changed_(active);
}

}  // namespace ladle::zeph::inline util
