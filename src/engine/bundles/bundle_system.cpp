#include "engine/bundles/bundle_system.hpp"

#include <algorithm>
#include <set>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/bundles/downloads.hpp"
#include "engine/device/device.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle {
namespace {

constexpr double stalled = 20;  // seconds without a byte after which a download counts as broken

struct Failure : std::runtime_error {
  Failure(BundleErrorCode code, const std::string& text) : std::runtime_error(text), code(code) {}
  BundleErrorCode code;
};

BundleManifest readManifest(const std::filesystem::path& file) {
  const StoredFile stored = readStored(file);
  if (!stored.isWhole())
    throw Failure(BundleErrorCode::ManifestNotFound, "there is no " + file.filename().string() + " " + stored.why);
  BundleManifest manifest;
  JsonProblems problems = fromJson(manifest, stored.content, file.filename().string());
  for (const std::string& problem : manifest.prepare()) problems.push_back(problem);
  if (manifest.bundles.empty()) problems.push_back(file.filename().string() + " names no bundles");
  if (!problems.empty()) throw Failure(BundleErrorCode::ManifestParseError, problems.front());
  return manifest;
}

void discard(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

}  // namespace

BundleSystem::BundleSystem(Ground ground) : ground_(std::move(ground)), shelf_(ground_.cache, ground_.carried) {
  if (!ground_.downloads) return;
  // What an earlier run has left. Half a download is gone on with, but not where saves need the room.
  shelf_.sweep(ground_.device->hasRoomFor(0) ? BundleShelf::Parts::Keep : BundleShelf::Parts::Remove);
}
BundleSystem::~BundleSystem() = default;

// Operations

template <class Work>
std::shared_ptr<BundleOperation> BundleSystem::begin(Work work) {
  auto operation = std::make_shared<BundleOperation>();
  operation->stop = CancelSource{session_.token()};
  run(operation, work(operation)).forget();
  return operation;
}

Task<> BundleSystem::run(std::shared_ptr<BundleOperation> operation, Task<> work) {
  try {
    bool cameThrough = co_await std::move(work).quietly();
    operation->error = cameThrough ? BundleErrorCode::Success : BundleErrorCode::Cancelled;
  } catch (const Failure& failure) {
    console::warn(std::string("bundles: ") + failure.what());
    operation->error = failure.code;
  } catch (const std::exception&) {  // a full disk, say
    console::report(std::current_exception(), "working on bundles");
    operation->error = BundleErrorCode::BundleNotFound;
  }
  operation->isDone = true;
}

std::shared_ptr<BundleOperation> BundleSystem::initialize(Fetched fetched, std::string bucketUri, Reload reload) {
  if (!bucketUri.empty()) bucketUri_ = std::move(bucketUri);
  return begin([&](auto operation) { return initializeNow(operation, std::move(fetched), reload); });
}

std::shared_ptr<BundleOperation> BundleSystem::ensure(std::vector<std::string> groups, Fetched fetched) {
  return begin([&](auto operation) { return ensureNow(operation, std::move(groups), std::move(fetched)); });
}

// Versions

Task<> BundleSystem::initializeNow(std::shared_ptr<BundleOperation> operation, Fetched fetched, Reload reload) {
  if (!hosting_) {
    useLooseFiles();
    co_return;
  }
  CancelToken token = operation->stop.token();
  std::exception_ptr failure;
  auto kept = keptManifest();
  makeWayFor(kept);
  try {
    makeFolderOf(ground_.cache / "bundles/any");
  } catch (const std::system_error&) {  // whoever needs it says so
  }
  if (isRemoteAllowed_) {
    auto arriving = kept;
    arriving += ".new";
    makeWayFor(arriving);
    discard(arriving);
    try {
      co_await fetchFile("manifest.json", arriving, [](std::int64_t) {}, token);
      BundleManifest bundles = readManifest(arriving);
      std::filesystem::rename(arriving, kept);  // before old bundles go
      use(std::move(bundles), Manifest::Remote);
    } catch (const std::exception&) {  // also the disk's: what is there may do
      failure = std::current_exception();
    }
  }
  if (failure || !isRemoteAllowed_) useManifestOnDevice(failure);

  std::vector<Bundle> loaded;
  for (const Bundle& bundle : bundles_.bundles)
    if (mounted_.contains(bundle.name) && !isMounted(bundle)) loaded.push_back(bundle);
  if (reload == Reload::Yes && !loaded.empty())
    co_await bring(std::move(loaded), std::move(fetched), [=](float part) { operation->progress = part; }, token);
}

void BundleSystem::useManifestOnDevice(std::exception_ptr whyNotRemote) {
  auto carried = ground_.carried / "manifest.json";
  try {
    if (std::filesystem::exists(keptManifest())) return use(readManifest(keptManifest()), Manifest::Kept);
  } catch (const Failure& failure) {
    console::warn(std::string("bundles: ") + failure.what());
  }
  if (whyNotRemote && !std::filesystem::exists(carried)) std::rethrow_exception(whyNotRemote);
  use(readManifest(carried), Manifest::Carried);
}

/// A release that names a group no more, or only a part of it, must not keep those out who have it from the program.
void BundleSystem::addLostGroups(BundleManifest& bundles) const {
  std::vector<Bundle> lost;
  try {
    lost = readManifest(ground_.carried / "manifest.json").bundles;
  } catch (const Failure&) {  // it carries none
  }
  std::erase_if(lost, [&](const Bundle& bundle) {
    auto replaces = [&](const Bundle& other) {
      auto has = [&](auto& one) {
        return std::ranges::any_of(other.addresses, [&](auto& its) { return its.first == one.first; });
      };
      return other.group == bundle.group && (other.name == bundle.name || std::ranges::any_of(bundle.addresses, has));
    };
    return std::ranges::any_of(bundles.bundles, replaces) || shelf_.carriedFile(bundle).empty();
  });
  for (const Bundle& bundle : lost) console::warn("bundles: " + bundle.name + " is not in the manifest any more");
  bundles.bundles.insert(bundles.bundles.end(), lost.begin(), lost.end());
}

void BundleSystem::use(BundleManifest bundles, Manifest manifest) {
  if (manifest == Manifest::Remote || manifest == Manifest::Kept) addLostGroups(bundles);
  bundles_ = std::move(bundles);
  manifest_ = manifest;
  standIns_.clear();
  places_.clear();
  for (const Bundle& bundle : bundles_.bundles)
    for (auto& [address, file] : bundle.addresses) places_[address] = places_[file] = {&bundle, file};
  takeOldVersionsAway();
}

void BundleSystem::takeOldVersionsAway() {
  if (manifest_ != Manifest::Remote) return;
  std::set<std::filesystem::path> mounted;
  for (auto& [name, folder] : mounted_) mounted.insert(folder);
  shelf_.clean(bundles_.bundles, std::move(mounted));
}

void BundleSystem::useLooseFiles() {
  auto release = ground_.content.get<BundleRelease>("bundles.json");
  if (!release) throw Failure(BundleErrorCode::ManifestNotFound, "nobody hosts bundles, and no files lie loose");
  use(listBundles(planBundles(ground_.content, release->groups)), Manifest::Loose);
}

void BundleSystem::reset() {
  session_.cancel();
  session_ = CancelSource();
  for (auto& [name, folder] : mounted_) ground_.content.unmount(folder);
  mounted_.clear();
  standIns_.clear();
  shelf_.forget();
  held_.clear();
  places_.clear();
  bundles_ = {};
  manifest_ = Manifest::None;
}

void BundleSystem::clearCache() {
  reset();
  shelf_.clear();
  std::error_code ignored;
  for (auto& entry : std::filesystem::directory_iterator(ground_.cache, ignored))
    if (entry.path().filename().string().starts_with("bundles-")) std::filesystem::remove(entry, ignored);
}

// Fetching and loading

Task<> BundleSystem::ensureNow(std::shared_ptr<BundleOperation> operation, std::vector<std::string> groups,
                               Fetched fetched) {
  if (!isInitialized())
    throw Failure(BundleErrorCode::NotInitialized, "groups are asked for before there is a manifest");
  std::vector<Bundle> bundles;
  for (const std::string& group : groups) {
    auto inside = bundlesOf(group);
    if (inside.empty()) throw Failure(BundleErrorCode::GroupNotExistInManifest, "there is no group \"" + group + '"');
    bundles.insert(bundles.end(), inside.begin(), inside.end());
  }
  co_await bring(
      std::move(bundles), std::move(fetched), [=](float part) { operation->progress = part; }, operation->stop.token());
}

/// Bundles are fetched one after the other, since they share one line; what is on the device needs no turn.
Task<> BundleSystem::bring(std::vector<Bundle> bundles, Fetched fetched, std::function<void(float)> progress,
                           CancelToken token) {
  std::int64_t total = 0, done = 0;
  for (const Bundle& bundle : bundles) total += isOnDevice(bundle) ? 0 : bundle.size;
  for (const Bundle& bundle : bundles) {
    while (!isOnDevice(bundle)) {
      if (isFetching_) {
        co_await nextFrame(token);
        continue;
      }
      While fetching(isFetching_);
      Clock& clock = Loop::current().clock();
      double start = clock.unscaledTime();
      auto tell = [&](BundleErrorCode result) {
        if (fetched) fetched(int(result), float(clock.unscaledTime() - start), bundle.name, bundle.group);
      };
      try {
        const Source source = co_await fetch(
            bundle, [&](std::int64_t received) { progress(float(done + received) / float(total)); }, token);
        if (source == Source::Cloud) tell(BundleErrorCode::Success);
      } catch (const Failure& failure) {
        tell(failure.code);
        if (!mountForerunner(bundle)) throw;
        break;
      }
      done += bundle.size;
    }
    mount(bundle);
  }
}

Task<BundleSystem::Source> BundleSystem::fetch(Bundle bundle, std::function<void(std::int64_t)> received,
                                               CancelToken token) {
  const std::filesystem::path carried = shelf_.carriedFile(bundle), part = shelf_.partOf(bundle);
  if (carried.empty()) {
    mustFit(bundle);
    auto fits = [&](std::int64_t bytes) { mustFit(bundle), received(bytes); };
    co_await fetchFile(bundle.file, part, fits, token);
    if (hashFile(part) != bundle.hash) {
      discard(part);
      throw Failure(BundleErrorCode::NetworkError, bundle.file + " arrived damaged");
    }
  }
  try {
    shelf_.unpack(bundle, carried.empty() ? part : carried);
  } catch (const std::exception& failure) {
    discard(part);
    throw Failure(BundleErrorCode::CatalogParseError, bundle.file + ": " + failure.what());
  }
  discard(part);
  if (carried.empty()) co_return Source::Cloud;
  if (!ground_.device->hasRoomFor(0)) takeOldVersionsAway();  // the program still has the new one, whatever happens
  co_return Source::Program;
}

/// There must be room for the rest of its file, and for all of it once more when it is unpacked.
void BundleSystem::mustFit(const Bundle& bundle) const {
  const auto part = shelf_.partOf(bundle);
  std::error_code none;
  const auto arrived = std::filesystem::file_size(part, none);
  if (ground_.device->hasRoomFor(2 * bundle.size - (none ? 0 : std::int64_t(arrived)))) return;
  discard(part);
  throw Failure(BundleErrorCode::BundleNotFound, "saves need the room that " + bundle.file + " would take");
}

Task<> BundleSystem::fetchFile(std::string file, std::filesystem::path to, std::function<void(std::int64_t)> received,
                               CancelToken token) {
  if (!isRemoteAllowed_)
    throw Failure(BundleErrorCode::NetworkError, "nothing may be fetched, so " + file + " is missing");
  std::string address;
  try {
    address = co_await hosting_(ground_.target, "", version_ ? version_() : "", file, bucketUri_).endedBy(token);
  } catch (const std::exception& failure) {
    throw Failure(BundleErrorCode::CantAccessToURL, file + ": " + failure.what());
  }
  if (address.empty()) throw Failure(BundleErrorCode::CantAccessToURL, "nobody tells where " + file + " is");
  CancelSource patience{token};
  auto stillComes = [&, has = std::int64_t(-1)](std::int64_t bytes) mutable {
    if (std::exchange(has, bytes) != bytes) patience.cancelAfter(stalled, TimeKind::Real);
    received(bytes);
  };
  patience.cancelAfter(stalled, TimeKind::Real);
  try {
    std::filesystem::create_directories(to.parent_path());
    if (!co_await ground_.downloads->fetch(address, to, stillComes, patience.token()).quietly()) {
      token.throwIfCancelled();
      throw std::runtime_error("nothing comes any more");
    }
  } catch (const Failure&) {
    throw;
  } catch (const std::system_error& failure) {  // the disk's
    discard(to);
    throw Failure(BundleErrorCode::BundleNotFound, file + ": " + failure.what());
  } catch (const std::exception& failure) {
    throw Failure(BundleErrorCode::NetworkError, file + ": " + failure.what());
  }
}

void BundleSystem::mount(const Bundle& bundle) {
  if (!isMounted(bundle)) mount(bundle, shelf_.folderOf(bundle));
}

void BundleSystem::mount(const Bundle& bundle, std::filesystem::path from) {
  auto& folder = mounted_[bundle.name];
  if (!folder.empty()) {
    ground_.content.unmount(folder);
    for (auto& [address, place] : places_)  // those who have its assets keep them; others get the new ones
      if (auto* made = place.bundle->name == bundle.name ? held_.find(address) : nullptr) made->clear();
  }
  folder = std::move(from);
  ground_.content.mount(folder);
}

bool BundleSystem::mountForerunner(const Bundle& bundle) {
  const std::filesystem::path folder = shelf_.openForerunner(bundle);
  if (folder.empty()) return false;
  console::warn("bundles: " + folder.filename().string() + " stands in for its successor, which can't be had");
  standIns_.insert(bundle.name);
  if (mounted_[bundle.name] != folder) mount(bundle, folder);
  return true;
}

// Groups

std::vector<BundleSystem::Bundle> BundleSystem::bundlesOf(std::string_view group) const {
  std::vector<Bundle> inside;
  std::ranges::copy_if(bundles_.bundles, std::back_inserter(inside), [&](auto& one) { return one.group == group; });
  return inside;
}

std::filesystem::path BundleSystem::keptManifest() const {
  std::string version = version_ ? version_() : "";
  std::ranges::replace(version, '/', '-');
  return ground_.cache / ("bundles-" + version + ".json");
}

bool BundleSystem::isOnDevice(const Bundle& bundle) const {
  return isMounted(bundle) || shelf_.has(bundle);
}
bool BundleSystem::isMounted(const Bundle& bundle) const {
  if (manifest_ == Manifest::Loose) return true;
  auto mounted = mounted_.find(bundle.name);
  return mounted != mounted_.end() && (mounted->second == shelf_.folderOf(bundle) || standIns_.contains(bundle.name));
}

bool BundleSystem::isLoaded(std::string_view group) const {
  auto inside = bundlesOf(group);
  return !inside.empty() && std::ranges::all_of(inside, [this](auto& bundle) { return isMounted(bundle); });
}
bool BundleSystem::isOnlyDownloaded(std::string_view group) const {
  auto inside = bundlesOf(group);
  return !inside.empty() && !isLoaded(group) && std::ranges::all_of(inside, [this](auto& bundle) {
    return isOnDevice(bundle) || shelf_.hasForerunner(bundle);
  });
}

BundleSystem::Amounts BundleSystem::amounts(std::string_view group) const {
  Amounts amounts;
  for (const Bundle& bundle : bundlesOf(group)) {
    ++amounts.bundles;
    amounts.bytes += bundle.size;
    std::error_code none;
    if (isOnDevice(bundle)) {
      ++amounts.fetchedBundles;
      amounts.fetchedBytes += bundle.size;
    } else if (auto size = std::filesystem::file_size(shelf_.partOf(bundle), none); !none) {
      amounts.fetchedBytes += std::int64_t(size);
    }
  }
  return amounts;
}

// Assets

const Assets& BundleSystem::make(HeldAssets::Made& held, const AssetKind& kind, const std::string& address) {
  static const Assets none;
  if (auto made = held.find(*kind.type); made != held.end()) return made->second;
  auto place = places_.find(address);
  if (place == places_.end() || !isOnDevice(*place->second.bundle)) {
    console::error("bundles: \"" + address +
                   (place == places_.end() ? "\" does not exist" : "\" is not on the device"));
    return none;
  }
  mount(*place->second.bundle);
  Assets made = ground_.makers.make(kind, {address, place->second.file});
  return made.empty() ? none : held.emplace(*kind.type, std::move(made)).first->second;
}

Assets BundleSystem::loadNow(const AssetKind& kind, const std::string& address) {
  return make(held_.hold(address), kind, address);
}

std::shared_ptr<AssetLoading> BundleSystem::load(const AssetKind& kind, std::string address) {
  auto loading = std::make_shared<AssetLoading>();
  held_.hold(address);
  loadLater(loading, kind, std::move(address)).forget();
  return loading;
}

Task<> BundleSystem::loadLater(std::shared_ptr<AssetLoading> loading, AssetKind kind, std::string address) {
  try {
    auto place = places_.find(address);
    if (place != places_.end() && isOnDevice(*place->second.bundle))
      mount(*place->second.bundle);  // without a copy of all its addresses
    else if (place != places_.end())
      co_await bring(
          {*place->second.bundle}, {}, [=](float part) { loading->progress = part; }, session_.token())
          .quietly();
  } catch (const std::exception& failure) {
    console::warn(std::string("bundles: ") + failure.what());
  }
  if (auto* held = held_.find(address)) loading->assets = make(*held, kind, address);  // or it was released meanwhile
  loading->isDone = true;
}

Assets BundleSystem::loadAll(const AssetKind& kind, std::string_view bundle) {
  Assets all;
  auto found = std::ranges::find(bundles_.bundles, bundle, &Bundle::name);
  if (found == bundles_.bundles.end() || !isOnDevice(*found)) return all;
  mount(*found);
  for (auto& [address, file] : found->addresses) {
    if (!ground_.makers.isOf(kind, file)) continue;
    Assets made = ground_.makers.make(kind, {address, file});
    if (!made.empty()) all.push_back(made.front());
  }
  return all;
}

// Scenes

std::shared_ptr<SceneLoading> BundleSystem::loadScene(std::string address, SceneLoadMode mode, std::string group) {
  if (!exists(address)) return nullptr;
  auto loading = std::make_shared<SceneLoading>();
  loadSceneLater(loading, std::move(address), mode, std::move(group)).forget();
  return loading;
}

Task<> BundleSystem::loadSceneLater(std::shared_ptr<SceneLoading> loading, std::string address, SceneLoadMode mode,
                                    std::string group) {
  std::vector<Bundle> bundles = bundlesOf(group);
  const Place place = places_.find(address)->second;
  bundles.push_back(*place.bundle);
  try {
    bool cameThrough = co_await bring(
                           std::move(bundles), {}, [=](float part) { loading->progress = part; }, session_.token())
                           .quietly();
    if (cameThrough) loading->scene = openScene(ground_.stage, ground_.prefabs, address, place.file, mode).id();
  } catch (const std::exception& failure) {
    console::warn(std::string("bundles: ") + failure.what());
  }
  loading->isDone = true;
}

}  // namespace ladle
