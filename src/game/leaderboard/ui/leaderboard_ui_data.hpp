#pragma once
#include <memory>
#include <string>
#include <vector>

#include "kernel/colour.hpp"

namespace ladle {
class Sheet;
}

namespace ladle::world::inline ui {

/// One of our icons on its coloured ground, or a picture that was downloaded.
struct ChefPicture {
  std::string icon{};
  Colour ground{1, 1, 1, 1};
  std::shared_ptr<Sheet> downloaded{};
  bool operator==(const ChefPicture&) const = default;
};

/// A world's postcard and the icon in its sign; both are empty for a world that we don't have.
struct WorldPicture {
  std::string address{}, icon{};
  bool operator==(const WorldPicture&) const = default;
};

/// All that a row of the leaderboard shows.
struct LeaderboardUIData {
  /// The player's rank while there is no list.
  static constexpr int Unranked = -1;

  bool IsCurrentUser = false, IsGlobal = true;
  int Rank = 0, Score = 0;
  std::string UserName{}, CloudID{};
  int Flag = 0;
  WorldPicture WorldSprite{};
  ChefPicture ProfilePicture{};
  std::vector<std::string> Badges{};  // icons
  bool operator==(const LeaderboardUIData&) const = default;
};

}  // namespace ladle::world::inline ui
