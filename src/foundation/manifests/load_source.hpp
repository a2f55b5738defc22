#pragma once
#include "kernel/describe.hpp"

namespace ladle::zeph::inline manifests {

/// Where a manifest or a unit of data came from: the device's cache, the program's own copy, or the cloud.
enum class LoadSource { Local, LocalBuild, Remote, External, Unknown };
ENUM(LoadSource, Local, LocalBuild, Remote, External, Unknown)

}  // namespace ladle::zeph::inline manifests
