/*
 * Holds the finished data of one row and reports each real change to its listener. The setters go
 * through Change, which compares, stores and then tells. A picture takes a longer way: picture_
 * remembers what was asked for last, and a download is checked against it when it ends, so late
 * answers cannot replace a newer choice.
 */
#include "game/leaderboard/ui/leaderboard_ui_data_constructor.hpp"

#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/leaderboard/players_list.hpp"
#include "game/leaderboard/ui/leaderboard_pictures.hpp"
#include "game/leaderboard/ui/strangers.hpp"

namespace ladle::world::inline ui {

LeaderboardUIDataConstructor::LeaderboardUIDataConstructor(int rank, const zeph::PlayerScoreInformation& entry,
                                                           LeaderboardPictures& pictures, Changed changed,
                                                           LeaderboardAccessor* player)
    : pictures_(pictures),
      data_{.IsCurrentUser = player != nullptr,
            .Rank = rank,
            .Score = entry.score,
            .CloudID = entry.cloudId,
            .Flag = entry.flag,
            .WorldSprite = pictures.LoadWorldImage(entry.worldId),
            .ProfilePicture = pictures.GetProfilePicture(entry.picture),
            .Badges = pictures.LoadBadges(entry.badges)} {
  // This runs before changed_ is set, so building a row tells nobody; the listener could otherwise
  // be called before its owner has stored the row.
  OnUserInformationChanged(entry.name, entry.picture);
  if (player) {
    following_ += player->RegisterToScoreChange([this](int score, bool) { OnScoreChanged(score); });
    following_ += player->RegisterToWorldIDChange([this](const std::string& world) { OnChosenWorldChanged(world); });
  }
  changed_ = std::move(changed);
}

template <class T>
void LeaderboardUIDataConstructor::Change(T& field, T value) {
  // Reordering the list sets the rank of each row again, and those that stay in place stop here
  // without a redraw.
  if (field == value) return;
  field = std::move(value);
  if (changed_) changed_(data_);
}

void LeaderboardUIDataConstructor::OnRankChanged(int rank) {
  Change(data_.Rank, rank);
}
void LeaderboardUIDataConstructor::OnScoreChanged(int score) {
  Change(data_.Score, score);
}
void LeaderboardUIDataConstructor::OnFlagChanged(int flag) {
  Change(data_.Flag, flag);
}
void LeaderboardUIDataConstructor::OnChosenWorldChanged(const std::string& worldId) {
  Change(data_.WorldSprite, pictures_.LoadWorldImage(worldId));
}
void LeaderboardUIDataConstructor::OnUserInformationChanged(const std::string& displayName,
                                                            const std::string& picture) {
  Change(data_.UserName, HarmlessName(displayName));
  OnPictureChanged(picture);
}

void LeaderboardUIDataConstructor::OnPictureChanged(const std::string& picture) {
  // The new value is stored first and the old one compared, so asking twice for the same address
  // starts one download. An empty picture_, as at first or after a failure, equals no text and
  // lets the request through.
  if (std::exchange(picture_, picture) == picture) return;
  if (zeph::IsPictureAddress(picture))
    Download(picture).forget();
  else
    Change(data_.ProfilePicture, pictures_.GetProfilePicture(picture));
}

// The address is a copy, since picture_ and the caller's string may change during the wait.
Task<> LeaderboardUIDataConstructor::Download(std::string address) {
  std::shared_ptr<Sheet> sheet = co_await pictures_.LoadImage(address);
  // This stands before the failure branch as well: if A fails after B was chosen, resetting
  // picture_ would make B's own download look outdated.
  if (address != picture_) co_return;  // another was chosen meanwhile
  if (sheet)
    Change(data_.ProfilePicture, ChefPicture{.downloaded = std::move(sheet)});
  else
    picture_.reset();  // so it is tried again when it is next asked for
}

}  // namespace ladle::world::inline ui
