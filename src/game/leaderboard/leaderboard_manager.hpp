#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/leaderboard/players_list.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline leaderboard {

/// Where top lists come from: the cloud's bucket for the player's region, and a copy on the device that serves for a
/// day. What is made of them is left to the game.
class LeaderboardManager : public Lifetime, public IDisposable {
 public:
  static constexpr const char *GLOBAL_PATH_KEY = "global", *LOCAL_PATH_KEY = "local";
  static constexpr int cachedLeaderboardExpirationByDays = 1;

  ~LeaderboardManager() override;
  void Dispose() override { disposeCTS_.cancel(); }

  /// At least one list has come.
  bool IsInitialized() const { return initialized_; }
  /// The game has been open for longer than a list serves.
  bool AreListsOutdated() const { return initialized_ && !DoesServe(listsCame_); }
  /// Both have.
  virtual bool IsLeaderboardsReady() const = 0;

  // The player among all, and in his country: 1 is the best, 0 not known yet.
  int Rank() const { return rank_; }
  int LocalRank() const { return localRank_; }
  int Score() const { return score_; }
  /// Finds both ranks as they were last published, unless they are known.
  virtual void GetRank() = 0;
  virtual int CalculateNewGlobalRank(int score) = 0;
  virtual int CalculateNewLocalRank(int score) = 0;
  virtual void SetScore(int score) = 0;

 protected:
  LeaderboardManager(CloudStorage& storage, BucketRegionProvider& regions, const Clock& clock, IZephLogger& logger);

  // The copies on the device, by their keys
  void AddCache(const std::string& key, const std::string& path, const std::string& encryptionKey);
  virtual Task<std::optional<std::string>> ReadLeaderboard(std::string key);
  Task<bool> WriteLeaderboard(std::string key, PlayersList list);
  bool CheckLeaderboardValidity(const PlayersList& cached) const;
  void NoteThatListsHaveCome();

  // The cloud's documents; empty whatever goes wrong
  Task<std::string> GetRemoteTopScorers();
  Task<std::string> GetRemoteTopLocalScorers();

  CancelToken Token() const { return disposeCTS_.token(); }
  /// Empty until the region is known.
  const std::string& CountryCode() const { return countryCode_; }

  IZephLogger& logger_;
  bool initialized_ = false;
  int rank_ = 0, localRank_ = 0, score_ = 0;

 private:
  bool DoesServe(Utc listsFrom) const;
  Task<> FindRegion(BucketRegionProvider& regions);
  Task<std::string> GetStringDocument(std::string path);

  CloudStorage& storage_;
  const Clock& clock_;
  std::map<std::string, Owned<IAsyncFileWriter>> fileWriters_;
  std::map<std::string, Owned<IAsyncFileReader>> fileReaders_;
  Utc listsCame_{};
  CancelSource disposeCTS_;
  std::string bucket_, countryCode_;
};

}  // namespace ladle::zeph::inline leaderboard
