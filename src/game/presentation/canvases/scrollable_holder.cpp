/*
 * Passes a tutorial's wishes on to the RecyclingList on the same object, and notes and restores
 * how far it was scrolled.
 */
#include "game/presentation/canvases/scrollable_holder.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/recycling_list.hpp"

namespace ladle::world::inline ui {

FIELDS(ScrollableList)

RecyclingList& ScrollableList::List() const {
  return *Ref<RecyclingList>(object().get<RecyclingList>());
}

void ScrollableList::ScrollTo(int index, float itemPosition) {
  List().jumpTo(index, {itemPosition, 0});
}

bool ScrollableList::IsAnyAnimationRunning() const {
  return List().isScrolling();
}

void ScrollableList::SetInteraction(bool isAllowed) {
  List().setDraggable(isAllowed);
  List().setScrollable(isAllowed);
}

ScrollHistoryHolder ScrollableList::History() const {
  std::vector<int> items = List().itemsInSight();
  if (items.empty()) return {};
  // Takes the lower middle: of four items the second, of five the third. The check for empty must
  // come first, as size() - 1 would wrap around.
  return {items[(items.size() - 1) / 2], List().offset().y};
}

void ScrollableList::ReturnTo(const ScrollHistoryHolder& history) {
  // Only the offset is restored, not the Index; a default history leads to the top.
  List().setOffset({0, history.ItemPosition});
}

}  // namespace ladle::world::inline ui
