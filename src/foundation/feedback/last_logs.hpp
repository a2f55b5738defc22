#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "kernel/clock.hpp"
#include "services/online/log_sender.hpp"

namespace ladle::zeph::inline feedback {

/// What a folder of logs is called by the moment at which they are sent: "31.01.2026-14:05:09-PM".
std::string LogFolderAt(Utc moment);

/// Begins an upload for each of the last ten log files that has anything in it. Without a `topFolder`, they go to the
/// sender's own.
std::vector<Task<TaskResult>> SendLastLogs(IZephLogger& logger, IZephLogSender& sender, const std::string& user,
                                           const std::string& folder, const CancelToken& token, UserIdFirst userIdFirst,
                                           const std::optional<std::string>& topFolder = {});

}  // namespace ladle::zeph::inline feedback
