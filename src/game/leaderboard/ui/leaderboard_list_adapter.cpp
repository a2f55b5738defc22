/*
 * Keeps the rows' data and lends it to recycled views. Setup has to come first, since it gives the
 * list the callbacks by which a view is filled from items_ when it comes into sight.
 */
#include "game/leaderboard/ui/leaderboard_list_adapter.hpp"

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/leaderboard/ui/single_leaderboard_ui.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(LeaderboardListAdapter, ScrollableList, preparedRows_)

void LeaderboardListAdapter::Setup(const LeaderboardPictures& pictures,
                                   std::function<void(SingleLeaderboardUI*)> playerClicked) {
  auto bind = [this, &pictures, playerClicked](Object& row, int index) {
    SingleLeaderboardUI& view = need<SingleLeaderboardUI>(row);
    view.Initialize(playerClicked);
    view.SetUp(items_[std::size_t(index)], pictures);
  };
  // The view will show another chef next, so a visit button left open must not go with it.
  auto release = [](Object& row, int) { need<SingleLeaderboardUI>(row).CloseVisitButton(); };
  dragging_ = List().dragStarted().add([playerClicked] { playerClicked(nullptr); });
  List().setRows({.bind = bind, .release = release});
  List().prepare(preparedRows_);
}

void LeaderboardListAdapter::SetItems(std::vector<LeaderboardUIData> items) {
  items_ = std::move(items);
  List().setItems(int(items_.size()));
}

void LeaderboardListAdapter::SetItem(int index, const LeaderboardUIData& item) {
  // The cast makes a negative index huge, so one test covers both ends; -1 is dropped just like an
  // index past the last item.
  if (std::size_t(index) >= items_.size()) return;
  items_[std::size_t(index)] = item;
  List().refresh(index);
}

void LeaderboardListAdapter::GlideTo(int index) {
  List().scrollToItem(index, 1, {.at = 0.45f, .pivot = 0.5f});
}

}  // namespace ladle::world::inline ui
