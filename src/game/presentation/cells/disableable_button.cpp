#include "game/presentation/cells/disableable_button.hpp"

#include "engine/scene/object.hpp"

namespace ladle::world::inline ui {

FIELDS(DisableableButton, enabledBackground_, disabledBackground_)

void DisableableButton::SetVisualsEnabled(bool isEnabled) {
  if (auto* box = object().get<Box>()) box->setStyle(isEnabled ? enabledBackground_ : disabledBackground_);
}

}  // namespace ladle::world::inline ui
