#include "game/universe/shop_offer_world_manager.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/remote_manifest.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/online/authentication.hpp"

namespace ladle::universe {

static void LogDownload(int result, float time, const std::string& asset, const std::string& world) {
  console::info("SHOPOFFERDOWNLOADED: BundleManager.DownloadCallback|| Name:" + asset + ", World: " + world +
                ", Result: " + toText(result) + ", Time: " + toText(time));
}

Task<bool> ShopOfferWorldManager::Load(CancelToken token, std::string world) {
  if (isDownloading_ && !IsShopOfferBundlesReady(world)) {
    if (!co_await when([this] { return !isDownloading_; }, token).quietly()) co_return false;
    if (latestWorld_ == world) co_return IsShopOfferBundlesReady(world);
  }
  if (IsShopOfferBundlesReady(world)) co_return true;

  latestWorld_ = world;
  try {
    While downloading(isDownloading_);
    if (!(co_await Download(token, world).quietly()).value_or(false)) {
      if (!device_.isOnline() && !awaitsNetwork_) LoadWithNetwork().forget();
      co_return false;
    }
  } catch (const std::exception&) {
    logger_.E("Error while downloading shop offer assets: ShopOfferWorldManager.Load" +
              console::describe(std::current_exception()));
    co_return false;
  }
  readyWorlds_.insert(world);
  loaded_();
  co_return true;
}

/// The shop may stand open meanwhile, and say that it needs the internet.
Task<> ShopOfferWorldManager::LoadWithNetwork() {
  {
    While waiting(awaitsNetwork_);
    co_await nextFrameWhen([this] { return device_.isOnline(); });
  }
  co_await Load(token(), latestWorld_);
}

std::vector<std::string> ShopOfferWorldManager::GroupsOf(const std::string& world) const {
  const std::string own = "ShopOffers" + world.substr(0, 2);
  if (assets_.GetDownloadInformationOfBundleGroup(own).totalBundles == 0) return {ShopOffersBundleGroupName};
  return {ShopOffersBundleGroupName, own};
}

Task<bool> ShopOfferWorldManager::Download(CancelToken token, std::string world) {
  auto isOnDevice = [this](const std::string& group) { return assets_.BundleGroupIsLoadedOrDownloaded(group); };
  if (!std::ranges::all_of(GroupsOf(world), isOnDevice)) {
    if (!co_await ReachTheCloud(token)) co_return false;
  }
  for (const std::string& group : GroupsOf(world)) {
    auto tracker = assets_.EnsureBundleGroupIsLoaded(group, LogDownload);
    co_await tracker->GetAwaiter();  // what has begun is seen through, whoever asked for it
    if (!tracker->Success()) co_return false;
  }
  co_return true;
}

Task<bool> ShopOfferWorldManager::ReachTheCloud(CancelToken token) {
  if (!authentication_.IsLoggedIn()) co_await authentication_.SignInAnonymously(token, zeph::PushLocal::Yes);
  if (token.isCancelled() || !authentication_.IsLoggedIn()) co_return false;
  if (!assets_.IsUsingLocalManifest()) co_return true;
  try {
    assets_.SetRemoteConnection(true);
    if (!co_await zeph::FetchRemoteManifest(*this, assets_, region_, logger_, LogDownload, token))
      throw zeph::AssetProviderException(zeph::AssetProviderFailedText, 0);
  } catch (const std::exception&) {
    errors_.FromException(std::current_exception(), {.crashMessage = zeph::NoRemoteManifestText});
  }
  co_return !assets_.IsUsingLocalManifest();
}

}  // namespace ladle::universe
