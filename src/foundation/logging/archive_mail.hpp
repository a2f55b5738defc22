#pragma once
#include <string>
#include <vector>

#include "foundation/forward.hpp"

namespace ladle::zeph::inline logging {

/// A whole mail as mail programs open it, with the files attached.
std::string ArchiveMail(const LoggerConfig& config, const std::vector<std::string>& files);

}  // namespace ladle::zeph::inline logging
