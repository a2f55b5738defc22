#pragma once
#include <functional>
#include <vector>

#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "game/presentation/canvases/scrollable_holder.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

class LeaderboardPictures;
class SingleLeaderboardUI;

/// The rows of the leaderboard in a list that has views only for those in sight.
class LeaderboardListAdapter final : public ScrollableList {
 public:
  /// Makes a screenful of views in advance. The pictures must last as long as it shows rows. `playerClicked` hears of
  /// the row that opens its visit button, and of none when the list is dragged.
  void Setup(const LeaderboardPictures& pictures, std::function<void(SingleLeaderboardUI*)> playerClicked);
  /// It stays where it is, and glides on.
  void SetItems(std::vector<LeaderboardUIData> items);
  /// Nothing for an index that it has not.
  void SetItem(int index, const LeaderboardUIData& item);
  /// To a little above the middle.
  void GlideTo(int index);

 private:
  DESCRIBED(LeaderboardListAdapter);
  int preparedRows_ = 11;
  std::vector<LeaderboardUIData> items_;
  Subscription dragging_;
};

}  // namespace ladle::world::inline ui
