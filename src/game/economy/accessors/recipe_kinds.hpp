#pragma once
#include "kernel/describe.hpp"

/// What the content calls recipes by. The names count: they are those of cooks' movements and of plates' prefabs.
namespace ladle::world {

enum class RecipeAnimationCategory { GRILL, FRIES, SALADS, BOIL, DOUGH };
ENUM(RecipeAnimationCategory, GRILL, FRIES, SALADS, BOIL, DOUGH)

enum class RecipeServiceType {
  trayPlate,
  whitePlate,
  woodPlate,
  ethnicPlate,
  bluePlate,
  handlePlate,
  wideBowl,
  woodenGlassCoaster,
  longPlate,
  metalPlate,
  narrowBowl,
  pastaDish,
  pizzaDishWood,
  pizzaDishBlack,
  dessertPlate,
  iceCreamBowl,
  festivePlate,
  festiveTray,
  clayPlate,
  deepTray,
  metalTray,
  woodTray,
  fancyPlate,
  rectDarkPlate,
  rectLightPlate,
  shieldPlate,
  woodIceCreamBowl,
  woodLongPlate,
  woodRoundPlate,
  woodWideBowl
};
ENUM(RecipeServiceType, trayPlate, whitePlate, woodPlate, ethnicPlate, bluePlate, handlePlate, wideBowl,
     woodenGlassCoaster, longPlate, metalPlate, narrowBowl, pastaDish, pizzaDishWood, pizzaDishBlack, dessertPlate,
     iceCreamBowl, festivePlate, festiveTray, clayPlate, deepTray, metalTray, woodTray, fancyPlate, rectDarkPlate,
     rectLightPlate, shieldPlate, woodIceCreamBowl, woodLongPlate, woodRoundPlate, woodWideBowl)

}  // namespace ladle::world
