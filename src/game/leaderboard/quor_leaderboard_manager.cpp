/*
 * Loads the global and the local top list and works out the player's rank in each. Initialize
 * registers the device copies and starts loading; each list comes from its copy if that still
 * serves, otherwise from the cloud, and listLoaded_ fires once at least one has players. Ranks
 * start from the values published in the user's document and are then estimated from the lists
 * whenever a score is given. Changes of rank go out as RankChangedEvent, which carries the
 * previous rank.
 */
#include "game/leaderboard/quor_leaderboard_manager.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/leaderboard/rank_estimate.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/completion.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/online/player_id.hpp"

namespace ladle::zeph::inline leaderboard {

QuorLeaderboardManager::QuorLeaderboardManager(SaveKeys keys, IZephIDManager& ids, IZephLogger& logger,
                                               IUserDataAccess& document, SignalBus& signals, CloudStorage& storage,
                                               BucketRegionProvider& regions, const DataFileName& files,
                                               const Device& device, const Clock& clock, Preferences& preferences)
    : LeaderboardManager(storage, regions, clock, logger),
      encryptionKey_(std::move(keys.PersistentStateKey)),
      ids_(ids),
      document_(document),
      signals_(signals),
      files_(files),
      device_(device),
      preferences_(preferences) {}

// The lists

void QuorLeaderboardManager::Initialize() {
  // Both copies must be registered before loading starts, since ReadLeaderboard looks them up by
  // key. Their paths contain the player's id.
  for (const char* key : {GLOBAL_PATH_KEY, LOCAL_PATH_KEY})
    AddCache(key, files_.GenerateSaveFilePath(ids_.ZephID(), key), encryptionKey_);
  Initialize_Async().forget();
}

Task<> QuorLeaderboardManager::Initialize_Async() {
  // A call during a load waits for that load and does not start a second one.
  if (isLoading_) co_return co_await when([this] { return !isLoading_; }, Token());
  While loading(isLoading_);
  std::vector<Task<>> both;
  for (Board board : {Board::Global, Board::Local}) both.push_back(PrepareLeaderboard(board));
  co_await whenAll(*this, std::move(both));
  // One list with players is enough to go on. If both are empty nothing is announced, and
  // IsInitialized stays as it was.
  if (Token().isCancelled() || (globalList_.empty() && localList_.empty())) co_return;
  // Noted before listLoaded_ fires, so that its listeners already find IsInitialized true.
  NoteThatListsHaveCome();
  listLoaded_();
  if (device_.isOnline()) PublishCountry().forget();
}

Task<> QuorLeaderboardManager::PrepareLeaderboard(Board board) {
  const std::string key = board == Board::Global ? GLOBAL_PATH_KEY : LOCAL_PATH_KEY;
  std::optional<PlayersList> players = Parse(key, (co_await ReadLeaderboard(key)).value_or(""));
  // A copy that is missing, unreadable or too old leads to a download. Offline, or if the download
  // gives nothing usable, the list in memory stays as it is.
  if (!players || !CheckLeaderboardValidity(*players)) {
    if (!device_.isOnline()) co_return;
    Task<std::string> download = board == Board::Global ? GetRemoteTopScorers() : GetRemoteTopLocalScorers();
    players = Parse(key, co_await std::move(download));
    if (!players) co_return;
    if (!players->list.empty()) WriteLeaderboard(key, *players).forget();  // or none would be asked for all day
  }
  // WriteLeaderboard has received its own copy, so the players can be moved out now.
  ListOf(board) = std::move(players->list);
}

std::optional<PlayersList> QuorLeaderboardManager::Parse(const std::string& key, const std::string& text) const {
  if (text.empty()) return {};
  PlayersList players;
  // One player's odd field does not take the list from all others.
  if (JsonProblems problems = fromJson(players, text); !problems.empty() && players.list.empty()) {
    logger_.E("Can't convert scorer list for {0}: {1}", {key, problems.front()});
    return {};
  }
  // Keeps the first 100, which are the best, as the list is sorted that way.
  if (players.list.size() > PlayersList::Full) players.list.resize(PlayersList::Full);
  return players;
}

Task<> QuorLeaderboardManager::PublishCountry() {
  // The region may still be unknown when the lists come from the device, so this waits for the
  // country; a cancelled wait writes nothing.
  if (co_await when([this] { return !CountryCode().empty(); }, Token()).quietly())
    co_await document_.UpdateField("Country", CountryCode());
}

// The player's ranks

void QuorLeaderboardManager::GetRank() {
  // Zero means unknown, and the global rank alone decides for both. The result is not awaited; it
  // shows later in the ranks and through RankChangedEvent.
  if (rank_ == 0) TakePublishedRanks().forget();
}

Task<> QuorLeaderboardManager::TakePublishedRanks() {
  co_await TakePublishedRank(Board::Global);
  co_await TakePublishedRank(Board::Local);
}

Task<> QuorLeaderboardManager::TakePublishedRank(Board board) {
  const std::string field = board == Board::Global ? "GlobalRank" : "LocalRank";
  const bool isPublished = co_await document_.ContainsField(field);
  int& rank = RankOf(board);
  // Read after the wait, because CalculateNewRank may have changed the rank in the meantime.
  const int previous = rank;
  // A published rank replaces an estimate. Without one, a rank that is already known stays.
  if (isPublished) rank = std::max(0, saturate<int>(document_.GetField(field).number()));
  if (isPublished && rank != 0) preferences_.set(field, rank);
  // The last published rank kept on the device steps in for a zero. A published -5 becomes 0 and
  // is not stored; a stored 42 is then used, and with nothing above zero stored the rank becomes
  // LowestRank.
  if (rank == 0) rank = preferences_.integer(field);
  if (rank <= 0) rank = LowestRank;
  if (rank != previous) signals_.fire(universe::RankChangedEvent{previous, board == Board::Global});
}

int QuorLeaderboardManager::CalculateNewGlobalRank(int score) {
  return CalculateNewRank(Board::Global, score);
}
int QuorLeaderboardManager::CalculateNewLocalRank(int score) {
  return CalculateNewRank(Board::Local, score);
}

int QuorLeaderboardManager::CalculateNewRank(Board board, int score) {
  const int previous = RankOf(board), rank = EstimateRank(ListOf(board), score, previous);
  // Stored before the event is fired, so that a listener finds the new rank: going from 40 to 37,
  // the event carries 40 and the manager already says 37. With an empty list the event is fired
  // even if the rank is unchanged.
  RankOf(board) = rank;
  if (rank != previous || ListOf(board).empty())
    signals_.fire(universe::RankChangedEvent{previous, board == Board::Global});
  return rank;
}

void QuorLeaderboardManager::SetScore(int score) {
  // Both calculations take the score as an argument and do not read score_, which is stored last.
  CalculateNewGlobalRank(score);
  CalculateNewLocalRank(score);
  score_ = score;
}

}  // namespace ladle::zeph::inline leaderboard
