#pragma once
#include <vector>

#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "game/presentation/canvases/scrollable_holder.hpp"

namespace ladle::world::inline ui {

class LeaderboardPictures;

/// The rows of the leaderboard in a list that has views only for those in sight.
class LeaderboardListAdapter final : public ScrollableList {
 public:
  /// Makes a screenful of views in advance. The pictures must last as long as it shows rows.
  void Setup(const LeaderboardPictures& pictures);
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
};

}  // namespace ladle::world::inline ui
