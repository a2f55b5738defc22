/*
 * Names log folders by the moment of sending and begins the uploads of recent logs. SendLastLogs
 * returns the tasks without awaiting them, so the caller has to wait for them and judge the
 * results.
 */
#include "foundation/feedback/last_logs.hpp"

#include "foundation/logging/logger.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline feedback {

static constexpr int LOG_AMOUNT = 10;

std::string LogFolderAt(Utc moment) {
  // The pieces are cut at fixed positions: in 2026-01-31T14:05:09 the day starts at 8, the month
  // at 5, the year at 0 and the time at 11.
  const std::string iso = isoText(moment);
  const std::string day = join({iso.substr(8, 2), iso.substr(5, 2), iso.substr(0, 4)}, ".");
  // Two-digit hours compare as text just as they do as numbers: 09 gives AM, 14 gives PM. The hour
  // itself stays in 24-hour form.
  return day + "-" + iso.substr(11, 8) + (iso.substr(11, 2) < "12" ? "-AM" : "-PM");
}

std::vector<Task<TaskResult>> SendLastLogs(IZephLogger& logger, IZephLogSender& sender, const std::string& user,
                                           const std::string& folder, const CancelToken& token, UserIdFirst userIdFirst,
                                           const std::optional<std::string>& topFolder) {
  std::vector<Task<TaskResult>> uploads;
  for (auto& [name, text] : logger.GetLastLogs(LOG_AMOUNT))
    if (!name.empty() && !text.empty())
      uploads.push_back(sender.SendLogFiles(user, folder, name, text, token, userIdFirst, topFolder));
  return uploads;
}

}  // namespace ladle::zeph::inline feedback
