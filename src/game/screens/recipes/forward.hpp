/*
 * Names the menu screen's types, so that headers can refer to them without their definitions.
 */
#pragma once

namespace ladle::world::inline ui {
class MenuDeckUI;
class MenuFoodIcon;
class MenuListAdapter;
class RecipeContextViewStateMachine;
class RecipeContextViewUI;
class RecipeIngredientsUI;
class RecipeProgressUI;
class RecipeUIDataConstructor;
class SingleFoodUI;
struct RecipeUIData;
}  // namespace ladle::world::inline ui
