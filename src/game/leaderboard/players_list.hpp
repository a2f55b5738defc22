#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline leaderboard {

/// One player of a top list. All of it is his own word, so none of it is to be trusted.
struct PlayerScoreInformation {
  int score = 0;
  std::string name{};
  std::vector<int> badges{};
  std::string worldId{};
  std::string picture{};  // the number of one of ours, or an address
  int flag = 0;
  std::string cloudId{};
  DESCRIBED(PlayerScoreInformation);
};

/// A top list as the cloud publishes it, the best player first.
struct PlayersList {
  static constexpr int Full = 100;

  std::string saveTime;  // when this device has fetched it
  std::vector<PlayerScoreInformation> list;
  DESCRIBED(PlayersList);
};

inline bool IsPictureAddress(std::string_view picture) {
  return picture.size() >= 3 && picture != "null";
}

}  // namespace ladle::zeph::inline leaderboard
