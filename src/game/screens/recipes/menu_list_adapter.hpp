#pragma once
#include <string>
#include <vector>

#include "game/presentation/canvases/scrollable_holder.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"

namespace ladle::world::inline ui {

/// The list of all recipes, in the order of the content. Tutorials find it as "MenuScroll".
class MenuListAdapter final : public ScrollableList {
 public:
  /// Makes the rows that a screen needs.
  void Setup();
  void SetItems(std::vector<RecipeUIData> items);
  /// Its row, if it has one, shows what has changed.
  void UpdateItem(int index, RecipeUIData data);
  void SetMaxUpgrade(bool isMaxUpgrade);

  /// None while it is out of sight.
  SingleFoodUI* RowOf(int index) const;

 private:
  DESCRIBED(MenuListAdapter);
  float HeightOf(const RecipeUIData& item) const;

  float rowWidth_ = 1032;

  std::vector<RecipeUIData> items_;
  bool isMaxUpgrade_ = false;
};

}  // namespace ladle::world::inline ui
