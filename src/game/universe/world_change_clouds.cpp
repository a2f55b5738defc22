#include "game/universe/world_change_clouds.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/ease.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::universe {

static constexpr double moving = 0.7, resting = 0.1;  // seconds

Task<> WorldChangeClouds::Close() {
  co_await when([this] { return !isChanging_; });
  if (!std::exchange(isClosed_, true)) co_await Move(0, 1);
}

Task<> WorldChangeClouds::Open(Advertise advertise) {
  if (isClosed_) co_await when([this] { return !isChanging_; });
  if (view_) view_->CloseOverlay();
  if (!std::exchange(isClosed_, false)) co_return;
  co_await Move(1, 0);
  bool isWanted =
      advertise == Advertise::Yes && switches_.GetABTestValue(SimpleABTestImporter::ENABLE_WORLD_AD_STRING).truth();
  if (isWanted && ads_ && ads_->IsInterstitialReady()) ads_->ShowInterstitialAd().forget();
}

Task<> WorldChangeClouds::Move(float from, float to) {
  While changing(isChanging_);
  for (double passed = 0; passed < moving + resting;) {
    co_await nextFrame();
    passed += Loop::current().clock().unscaledDelta();
    if (view_) view_->SetClouds(std::lerp(from, to, ease(Ease::InOutQuad, float(std::min(passed / moving, 1.0)))));
  }
}

}  // namespace ladle::universe
