#pragma once
#include <functional>
#include <optional>
#include <string>

#include "game/leaderboard/forward.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

class LeaderboardPictures;

/// Makes a row of a top list's entry, and keeps it up to date. A picture that must be downloaded comes later; until
/// then the row keeps the one it has.
class LeaderboardUIDataConstructor final : public Lifetime {
 public:
  using Changed = std::function<void(const LeaderboardUIData&)>;

  /// `changed` hears of every change that shows. Given the accessor, the row is the player's and follows him.
  LeaderboardUIDataConstructor(int rank, const zeph::PlayerScoreInformation& entry, LeaderboardPictures& pictures,
                               Changed changed, LeaderboardAccessor* player = nullptr);

  const LeaderboardUIData& Data() const { return data_; }

  void OnRankChanged(int rank);
  void OnScoreChanged(int score);
  void OnFlagChanged(int flag);
  void OnChosenWorldChanged(const std::string& worldId);
  void OnPictureChanged(const std::string& picture);
  void OnUserInformationChanged(const std::string& displayName, const std::string& picture);

 private:
  template <class T>
  void Change(T& field, T value);
  Task<> Download(std::string address);

  LeaderboardPictures& pictures_;
  Changed changed_;
  LeaderboardUIData data_;
  std::optional<std::string> picture_;  // that is shown or on its way
  Subscriptions following_;
};

}  // namespace ladle::world::inline ui
