#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/leaderboard/leaderboard_manager.hpp"
#include "kernel/event.hpp"

namespace ladle::zeph::inline leaderboard {

/// The best hundred of the world and of the player's country, and his own rank in each, which is estimated from them.
/// There is one for all worlds. A change of rank is told by a RankChangedEvent.
class QuorLeaderboardManager final : public LeaderboardManager, public IInitializable {
 public:
  using Players = std::vector<PlayerScoreInformation>;

  INJECTED(QuorLeaderboardManager,
           (SaveKeys keys, IZephIDManager& ids, IZephLogger& logger, IUserDataAccess& document, SignalBus& signals,
            CloudStorage& storage, BucketRegionProvider& regions, const DataFileName& files, const Device& device,
            const Clock& clock, Preferences& preferences));
  void Initialize() override;
  /// Loads both lists, and tells the player's document his country. A list that cannot be had stays as it was. Who asks
  /// while they are on their way waits for them.
  Task<> Initialize_Async();

  const Players& GlobalList() const { return globalList_; }
  bool IsLeaderboardsReady() const override { return !globalList_.empty() && !localList_.empty(); }
  Event<>& ListLoaded() { return listLoaded_; }

  void GetRank() override;
  int CalculateNewGlobalRank(int score) override;
  int CalculateNewLocalRank(int score) override;
  void SetScore(int score) override;
  /// For whoever finds the player himself in the list. Nobody is told.
  void SetRank(int rank) { rank_ = rank; }

 private:
  enum class Board : bool { Local, Global };
  Task<> PrepareLeaderboard(Board board);
  std::optional<PlayersList> Parse(const std::string& key, const std::string& text) const;
  Task<> PublishCountry();
  Task<> TakePublishedRank(Board board);
  Task<> TakePublishedRanks();
  int CalculateNewRank(Board board, int score);
  Players& ListOf(Board board) { return board == Board::Global ? globalList_ : localList_; }
  int& RankOf(Board board) { return board == Board::Global ? rank_ : localRank_; }

  std::string encryptionKey_;
  IZephIDManager& ids_;
  IUserDataAccess& document_;
  SignalBus& signals_;
  const DataFileName& files_;
  const Device& device_;
  Preferences& preferences_;
  Players globalList_, localList_;
  bool isLoading_ = false;
  Event<> listLoaded_;
};

}  // namespace ladle::zeph::inline leaderboard
