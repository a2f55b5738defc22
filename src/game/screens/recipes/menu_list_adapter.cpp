/*
 * Fills a recycling list with recipe rows. items_ keeps the data of the whole list, while a row
 * borrows its item only as long as it is bound. A change goes into items_ first, then to the row
 * if there is one, and last to the list as a height.
 */
#include "game/screens/recipes/menu_list_adapter.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/screens/recipes/single_food_ui.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(MenuListAdapter, ScrollableList, rowWidth_)

void MenuListAdapter::Setup() {
  constexpr int rowsOnAScreen = 7;
  auto bind = [this](Object& row, int item) { Ref(row.get<SingleFoodUI>())->Bind(items_.at(std::size_t(item))); };
  auto release = [](Object& row, int) { Ref(row.get<SingleFoodUI>())->Exit(); };
  List().setRows({.bind = bind, .release = release});
  List().prepare(rowsOnAScreen);
}

// An unlocked row is 1032 / 3.393162, about 304 high; a locked one is 26 less, about 278.
float MenuListAdapter::HeightOf(const RecipeUIData& item) const {
  constexpr float shape = 3.393162f, lockedLess = 26;
  return rowWidth_ / shape - (item.Unlocked ? 0 : lockedLess);
}

void MenuListAdapter::SetItems(std::vector<RecipeUIData> items) {
  items_ = std::move(items);
  std::vector<float> heights;
  for (RecipeUIData& item : items_) {
    item.IsMaxUpgrade = isMaxUpgrade_;
    heights.push_back(HeightOf(item));
  }
  List().setItems(std::move(heights));
}

void MenuListAdapter::UpdateItem(int index, RecipeUIData data) {
  RecipeUIData& item = items_.at(std::size_t(index)) = std::move(data);
  // The flag belongs to the list, so whatever the incoming data says is overwritten.
  item.IsMaxUpgrade = isMaxUpgrade_;
  if (SingleFoodUI* row = RowOf(index)) row->Refresh(item);
  List().setHeight(index, HeightOf(item));
}

// Each item is passed as a copy, so UpdateItem() can safely move it back into the same slot.
void MenuListAdapter::SetMaxUpgrade(bool isMaxUpgrade) {
  isMaxUpgrade_ = isMaxUpgrade;
  for (std::size_t i = 0; i < items_.size(); ++i) UpdateItem(int(i), items_[i]);
}

SingleFoodUI* MenuListAdapter::RowOf(int index) const {
  Object* row = List().row(index);
  return row ? row->get<SingleFoodUI>() : nullptr;
}

}  // namespace ladle::world::inline ui
