#include "app/host/content_start.hpp"

#include <algorithm>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/content.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"

namespace ladle {
namespace {

/// What no session can do without.
constexpr const char* groups[] = {"UniversalGroup", "USWorld"};

}  // namespace

Task<> ContentStart::Bring() {
  for (double pause = 1; !co_await TryToBring(); pause = std::min(pause * 2, 30.0)) {
    logger_.W("The game's content is not complete; trying again in {0} seconds", {pause});
    co_await seconds(pause, TimeKind::Real);
  }
}

Task<bool> ContentStart::TryToBring() {
  auto release = content_.get<BundleRelease>("bundles.json");
  if (!release) throw std::runtime_error("the program lies without its content");
  auto initialisation = assets_.Initialize(release->version, {}, true, release->bucket);
  if (!initialisation) co_return false;
  co_await initialisation->GetAwaiter();
  if (!initialisation->Success()) co_return false;
  for (const char* group : groups) {
    auto loading = assets_.EnsureBundleGroupIsLoaded(group, {});
    co_await loading->GetAwaiter();
    if (!loading->Success()) co_return false;
  }
  co_return true;
}

}  // namespace ladle
