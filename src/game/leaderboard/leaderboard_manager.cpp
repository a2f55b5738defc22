#include "game/leaderboard/leaderboard_manager.hpp"

#include <stdexcept>

#include "foundation/files/async_file_reader.hpp"
#include "foundation/files/async_file_writer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/time_stamp.hpp"
#include "kernel/waits.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle::zeph::inline leaderboard {
namespace {

constexpr std::int64_t largestDocument = 1 << 20;
constexpr double downloadSeconds = 6;

}  // namespace

LeaderboardManager::LeaderboardManager(CloudStorage& storage, BucketRegionProvider& regions, const Clock& clock,
                                       IZephLogger& logger)
    : logger_(logger), storage_(storage), clock_(clock) {
  FindRegion(regions).forget();
}
LeaderboardManager::~LeaderboardManager() = default;

Task<> LeaderboardManager::FindRegion(BucketRegionProvider& regions) {
  bucket_ = co_await regions.GetAsync(Token());
  countryCode_ = regions.CurrentCountryCode();
}

// The copies on the device

void LeaderboardManager::AddCache(const std::string& key, const std::string& path, const std::string& encryptionKey) {
  fileWriters_[key] = makeOwned<AsyncFileWriter>(path, encryptionKey);
  fileReaders_[key] = makeOwned<AsyncFileReader>(path, encryptionKey, nullptr);
}

Task<std::optional<std::string>> LeaderboardManager::ReadLeaderboard(std::string key) {
  IAsyncFileReader& reader = *fileReaders_.at(key);
  if (!reader.FileExists()) co_return std::nullopt;
  std::optional<std::string> text = co_await reader.ReadJson(Token());
  co_return text && !text->empty() ? text : std::nullopt;
}

Task<bool> LeaderboardManager::WriteLeaderboard(std::string key, PlayersList list) {
  list.saveTime = TimeStamp(clock_.utc()).savedString;
  return fileWriters_.at(key)->WriteObject(Token(), list);
}

bool LeaderboardManager::CheckLeaderboardValidity(const PlayersList& cached) const {
  TimeStamp saved;
  saved.savedString = cached.saveTime;
  try {
    // One from the future would never expire.
    const Utc then = saved.DateTime(), now = clock_.utc();
    return then <= now && then >= now - std::chrono::days(cachedLeaderboardExpirationByDays);
  } catch (const std::invalid_argument&) {
    return false;
  }
}

// The cloud's documents

Task<std::string> LeaderboardManager::GetRemoteTopScorers() {
  return GetStringDocument("Leaderboard/topScorers.json");
}

Task<std::string> LeaderboardManager::GetRemoteTopLocalScorers() {
  if (countryCode_.empty()) co_return "";
  co_return co_await GetStringDocument("Leaderboard/" + countryCode_ + "_topScorers.json");
}

Task<std::string> LeaderboardManager::GetStringDocument(std::string path) {
  if (!co_await when([this] { return !bucket_.empty(); }, Token()).quietly()) co_return "";
  CancelSource limit{Token()};
  limit.cancelAfter(downloadSeconds, TimeKind::Real);
  try {
    co_return co_await storage_.download(bucket_ + path, largestDocument, limit.token());
  } catch (const OperationCancelled&) {  // too slow, or the session is over
  } catch (const std::exception& failure) {
    logger_.I("Exception while getting leaderboard data: {0}", {failure.what()});
  }
  co_return "";
}

}  // namespace ladle::zeph::inline leaderboard
