/*
 * Fetches top lists as text from the cloud and keeps dated copies of them on the device. The
 * constructor starts the search for the region, and downloads wait until it has given them a
 * bucket. A derived class calls AddCache for each key before it reads or writes a copy, parses the
 * text itself, and reports success through NoteThatListsHaveCome. Dispose cancels the token that
 * the waits, reads, writes and downloads share.
 */
#include "game/leaderboard/leaderboard_manager.hpp"

#include <stdexcept>

#include "foundation/files/async_file_reader.hpp"
#include "foundation/files/async_file_writer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/values/time_stamp.hpp"
#include "kernel/text.hpp"
#include "kernel/utf8.hpp"
#include "kernel/waits.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle::zeph::inline leaderboard {
namespace {

// 1 << 20 is 1,048,576, the size limit handed to each download.
constexpr std::int64_t largestDocument = 1 << 20;
constexpr double downloadSeconds = 6;

/// Whether the text begins with an escaped half of a character, such as \ud83d, whose second digit is one of these.
bool BeginsWithHalf(std::string_view text, std::string_view digits) {
  if (!text.starts_with("\\u") || text.size() < 6) return false;
  const std::string code = toLower(text.substr(2, 2));
  return code[0] == 'd' && digits.find(code[1]) != digits.npos;
}

/// A name that was cut in the middle of a character would make the whole list unreadable.
std::string WithWholeCharacters(std::string_view json) {
  constexpr std::string_view first = "89ab", second = "cdef";
  std::string whole;
  for (std::size_t at = 0; at < json.size();) {
    const std::string_view rest = json.substr(at);
    // The second test runs only if the first has found six characters, so substr(6) can't throw.
    const bool isPair = BeginsWithHalf(rest, first) && BeginsWithHalf(rest.substr(6), second);
    if (isPair || rest.starts_with("\\\\")) {
      const std::string_view escape = rest.substr(0, isPair ? 12 : 2);
      whole += escape;
      at += escape.size();
    } else if (BeginsWithHalf(rest, first) || BeginsWithHalf(rest, second)) {
      // A half without its partner becomes one replacement character, and its six characters are
      // skipped.
      whole += "\uFFFD";
      at += 6;
    } else {
      utf8::append(whole, utf8::next(json, at));
    }
  }
  return whole;
}

}  // namespace

LeaderboardManager::LeaderboardManager(CloudStorage& storage, BucketRegionProvider& regions, const Clock& clock,
                                       IZephLogger& logger)
    : logger_(logger), storage_(storage), clock_(clock) {
  // Started in the body, when disposeCTS_ and bucket_ have been constructed; nobody waits for it
  // here.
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
  // Throws std::out_of_range for a key that AddCache has not been given.
  IAsyncFileReader& reader = *fileReaders_.at(key);
  if (!reader.FileExists()) co_return std::nullopt;
  std::optional<std::string> text = co_await reader.ReadJson(Token());
  co_return text && !text->empty() ? text : std::nullopt;
}

Task<bool> LeaderboardManager::WriteLeaderboard(std::string key, PlayersList list) {
  // The list came by value, so the stamp goes into this copy and the caller's list stays as it
  // was.
  list.saveTime = TimeStamp(clock_.utc()).savedString;
  return fileWriters_.at(key)->WriteObject(Token(), list);
}

bool LeaderboardManager::CheckLeaderboardValidity(const PlayersList& cached) const {
  TimeStamp saved;
  saved.savedString = cached.saveTime;
  try {
    return DoesServe(saved.DateTime());
  } catch (const std::invalid_argument&) {
    // A stamp that can't be read counts as expired, so the list is fetched again.
    return false;
  }
}

void LeaderboardManager::NoteThatListsHaveCome() {
  initialized_ = true;
  // AreListsOutdated counts from this moment and not from a copy's saveTime.
  listsCame_ = clock_.utc();
}

/// Some from the future would never expire.
bool LeaderboardManager::DoesServe(Utc listsFrom) const {
  const Utc now = clock_.utc();
  // Both ends are included: at noon on the 10th, a list from noon on the 9th still serves, and one
  // from a minute earlier does not.
  return listsFrom <= now && listsFrom >= now - std::chrono::days(cachedLeaderboardExpirationByDays);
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
  // Tied to the session's token, so whichever ends first stops the download. The six seconds start
  // only now, after the wait for the bucket.
  CancelSource limit{Token()};
  limit.cancelAfter(downloadSeconds, TimeKind::Real);
  try {
    co_return WithWholeCharacters(co_await storage_.download(bucket_ + path, largestDocument, limit.token()));
  } catch (const OperationCancelled&) {  // too slow, or the session is over
  } catch (const std::exception& failure) {
    logger_.I("Exception while getting leaderboard data: {0}", {failure.what()});
  }
  co_return "";
}

}  // namespace ladle::zeph::inline leaderboard
