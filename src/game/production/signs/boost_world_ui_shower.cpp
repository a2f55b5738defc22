/*
 * Lists the described fields of the boost signs.
 */
#include "game/production/signs/boost_world_ui_shower.hpp"

namespace ladle::world {

FIELDS_OF(BoostIconWorldUI, IconedWorldUIBase)
FIELDS(BoostWorldUIShower, boostIconUI_)

}  // namespace ladle::world
