#include "game/universe/network_gap.hpp"

#include "engine/device/device.hpp"
#include "kernel/waits.hpp"

namespace ladle::universe {

Task<bool> NetworkReturns(const Lifetime&, const Device& device, CancelToken token) {
  CancelSource patience{token};
  patience.cancelAfter(20, TimeKind::Real);
  co_await when([&device] { return device.isOnline(); }, patience.token()).quietly();
  token.throwIfCancelled();
  co_return device.isOnline();
}

}  // namespace ladle::universe
