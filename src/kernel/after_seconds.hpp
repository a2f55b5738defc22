#pragma once
#include "kernel/waits.hpp"

namespace ladle {

/// A condition for waits that holds once so many seconds have passed from now:
///
///   co_await when([&, isTime = afterSeconds(3)] { return isTapped || isTime(); });
inline auto afterSeconds(double seconds, TimeKind kind = TimeKind::Game) {
  return detail::inSeconds(seconds, kind);
}

}  // namespace ladle
