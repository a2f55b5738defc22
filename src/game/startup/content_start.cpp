/*
 * Fetches the listed bundle groups, retrying without end, and then runs the update stage for
 * "USWorld". A detached second task draws the progress meanwhile. The two share isUnderWay_ and
 * progress_: Bring() raises the flag before it starts the display, and lowering it at the end
 * makes the display remove its own object.
 */
#include "game/startup/content_start.hpp"

#include <algorithm>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle {
namespace {

/// What no session can do without.
constexpr const char* groups[] = {"UniversalGroup", "USWorld"};
constexpr double unnoticed = 0.4;  // seconds that nobody minds

}  // namespace

Task<> ContentStart::Bring() {
  isUnderWay_ = true;
  ShowProgress().forget();
  // The pauses are 1, 2, 4, 8 and 16 seconds, then 30 each time, since 32 is cut to 30.
  for (double pause = 1; !co_await TryToBring(); pause = std::min(pause * 2, 30.0)) {
    logger_.W("The game's content is not complete; trying again in {0} seconds", {pause});
    co_await seconds(pause, TimeKind::Real);
  }
  co_await releases_.StartUpdateStage("USWorld", {}, "eu-store/");
  isUnderWay_ = false;
}

Task<bool> ContentStart::TryToBring() {
  auto release = content_.get<BundleRelease>("bundles.json");
  // Throws instead of returning false, because the loop in Bring() would otherwise repeat an
  // attempt that waiting cannot mend.
  if (!release) throw std::runtime_error("the program lies without its content");
  auto initialisation = assets_.Initialize(release->version, {}, true, release->bucket);
  if (!initialisation) co_return false;
  co_await initialisation->GetAwaiter();
  if (!initialisation->Success()) co_return false;
  for (const char* group : groups) {
    auto loading = assets_.EnsureBundleGroupIsLoaded(group, {});
    while (!loading->IsComplete()) {
      co_await nextFrame();
      progress_ = loading->Progress();
    }
    if (!loading->Success()) co_return false;
  }
  co_return true;
}

Task<> ContentStart::ShowProgress() {
  co_await seconds(unnoticed, TimeKind::Real);
  // Content that was there within 0.4 seconds shows no display.
  if (!isUnderWay_) co_return;
  Object& delivery = prefabs_.make("boot/delivery.json", stage_.lasting());
  auto* bar = delivery.getBelow<Bar>();
  while (isUnderWay_) {
    bar->setShare(progress_);
    Rectangle::of(*bar->object().find("Truck"))->setAnchor({progress_, 1});
    co_await nextFrame();
  }
  delivery.destroy();
}

}  // namespace ladle
