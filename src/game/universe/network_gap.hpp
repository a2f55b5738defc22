#pragma once
#include "engine/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::universe {

/// A phone has no network for a moment when it changes between Wi-Fi and mobile data, or in a tunnel. Whoever the
/// player waits for asks this before he tries again: it ends as soon as there is a network, and answers false when
/// there is none for twenty seconds.
Task<bool> NetworkReturns(const Lifetime& owner, const Device& device, CancelToken token);

}  // namespace ladle::universe
