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

constexpr double stalled = 20;       // seconds after which a download counts as broken that has not brought leastOf()
constexpr double worthWaiting = 15;  // seconds of a session, in all, for what an older version can stand in for
constexpr std::int64_t largestManifest = 1 << 20;

using Failure = BundleFailure;
using Of = BundleManifests::Of;

void discard(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

}  // namespace

BundleSystem::BundleSystem(Ground ground)
    : ground_(std::move(ground)),
      shelf_(ground_.cache, ground_.carried),
      manifests_(ground_.cache, ground_.carried, shelf_) {
  if (!ground_.downloads) return;
  // What an earlier run has left. Half a download is gone on with, but not where saves need the room.
  shelf_.sweep(ground_.device->hasRoomFor(0) ? BundleShelf::Parts::Keep : BundleShelf::Parts::Remove);
}
BundleSystem::~BundleSystem() {
  session_.cancel();  // also what others do for it
}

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
  makeWayFor(manifests_.kept());
  try {
    makeFolderOf(ground_.cache / "bundles/any");
  } catch (const std::system_error&) {  // whoever needs it says so
  }
  if (isRemoteAllowed_) {
    if (!arriving_ || arriving_->isDone()) fetchManifest(arriving_.emplace(), session_.token()).forget();
    const bool maySkipIt =
        !isInitialized() && (std::filesystem::exists(manifests_.carried()) || manifests_.lastKept(Of::ThisBuild));
    CancelSource patience{token};
    if (maySkipIt) patience.cancelAfter(worthWaiting, TimeKind::Real);
    const double start = Loop::current().clock().unscaledTime();
    try {
      const auto manifest = co_await arriving_->endedBy(patience.token());
      use(manifest, Manifest::Remote);
    } catch (const std::exception&) {  // also the disk's: what is there may do
      failure = std::current_exception();
    } catch (const OperationCancelled&) {
      token.throwIfCancelled();
      failure = std::make_exception_ptr(Failure(BundleErrorCode::NetworkError, "the manifest takes too long"));
    }
    if (maySkipIt) waited_ = Loop::current().clock().unscaledTime() - start;
  }
  if (failure || !isRemoteAllowed_) useManifestOnDevice(failure);

  std::vector<Bundle> loaded;
  for (const Bundle& bundle : bundles_.bundles)
    if (mounted_.contains(bundle.name) && !isMounted(bundle)) loaded.push_back(bundle);
  if (reload == Reload::Yes && !loaded.empty())
    co_await bring(std::move(loaded), std::move(fetched), [=](float part) { operation->progress = part; }, token);
}

/// Also where nobody waits for it any more: the next session may.
Task<> BundleSystem::fetchManifest(Completion<BundleManifest> fetched, CancelToken token) {
  const auto kept = manifests_.kept();
  auto arriving = kept;
  arriving += ".new";
  makeWayFor(arriving);
  discard(arriving);
  std::exception_ptr failure;
  try {
    co_await fetchFile("manifest.json", largestManifest, arriving, [](std::int64_t) {}, token);
    BundleManifest bundles = BundleManifests::read(arriving);
    std::string text = readStored(arriving).content;
    if (manifests_.addFetched(bundles, Of::ThisBuild)) text = toJson(bundles);
    if (text != readStored(kept).content) {  // before old bundles go
      const OnDisk when = text == readStored(manifests_.carried()).content ? OnDisk::Soon : OnDisk::Now;
      co_await writing_.run([kept, text = std::move(text), when] { replaceFile(kept, text, when); });
    }
    discard(arriving);
    fetched.set(std::move(bundles));
    co_return;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  fetched.fail(failure);
}

void BundleSystem::useManifestOnDevice(std::exception_ptr whyNotRemote) {
  if (auto last = manifests_.lastKept(Of::ThisBuild)) return use(std::move(*last), Manifest::Kept);
  if (whyNotRemote && !std::filesystem::exists(manifests_.carried())) std::rethrow_exception(whyNotRemote);
  use(BundleManifests::read(manifests_.carried()), Manifest::Carried);
}

void BundleSystem::use(BundleManifest bundles, Manifest manifest) {
  if (manifest == Manifest::Carried)  // after an update of the program
    manifests_.addFetched(bundles, Of::AllBuilds);
  else if (manifest != Manifest::Loose)
    manifests_.addCarried(bundles);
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
  arriving_.reset();
  overdue_.clear();
  awaited_.clear();
  waited_ = 0;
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
  manifests_.clear();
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

/// Whether the line is free now. Who has it gives way to what the player waits for, and what catches up to everybody;
/// what has come of it stays.
bool BundleSystem::claimLine(const std::string& group) {
  const bool givesWay = fetching_.empty() || (group == awaited_ && fetching_ != awaited_);
  if (isFetching_ && givesWay) turn_.cancel();
  return !isFetching_;
}

CancelToken BundleSystem::beginTurn(std::string group, CancelToken token) {
  fetching_ = std::move(group);
  turn_ = CancelSource{token};
  return turn_.token();
}

/// Bundles are fetched one after the other, since they share one line; what the device or the program has needs none.
Task<> BundleSystem::bring(std::vector<Bundle> bundles, Fetched fetched, std::function<void(float)> progress,
                           CancelToken token) {
  std::int64_t total = 0, done = 0;
  for (const Bundle& bundle : bundles) total += isOnDevice(bundle) ? 0 : bundle.size;
  for (const Bundle& bundle : bundles) {
    const bool needsLine = !isOnDevice(bundle) && shelf_.carriedFile(bundle).empty();
    while (!isOnDevice(bundle)) {
      if (needsLine && !claimLine(bundle.group)) {
        co_await nextFrame(token);
        continue;
      }
      std::optional<While> fetching;
      if (needsLine) fetching.emplace(isFetching_);
      const CancelToken turn = needsLine ? beginTurn(bundle.group, token) : token;
      Clock& clock = Loop::current().clock();
      double start = clock.unscaledTime();
      auto tell = [&](BundleErrorCode result) {
        if (fetched) fetched(int(result), float(clock.unscaledTime() - start), bundle.name, bundle.group);
      };
      try {
        const Source source = co_await fetchInTime(
            bundle, [&](std::int64_t received) { progress(float(done + received) / float(total)); }, turn);
        if (source == Source::Cloud) tell(BundleErrorCode::Success);
        done += bundle.size;
      } catch (const OperationCancelled&) {
        token.throwIfCancelled();
      } catch (const Failure& failure) {
        tell(failure.code);
        if (!mountForerunner(bundle)) throw;
        if (!failure.isTheFiles) overdue_.push_back(bundle);
        if (!isCatchingUp_) catchUp(session_.token()).forget();
        break;
      }
      fetching.reset();
      if (turn.isCancelled()) co_await seconds(1, TimeKind::Real, token);  // in which the other begins
    }
    mount(bundle);
  }
}

Task<BundleSystem::Source> BundleSystem::fetchInTime(Bundle bundle, std::function<void(std::int64_t)> received,
                                                     CancelToken token) {
  if (!shelf_.hasForerunner(bundle)) co_return co_await fetch(std::move(bundle), std::move(received), token);
  struct Stopwatch {
    double& total;
    double start = Loop::current().clock().unscaledTime();
    ~Stopwatch() { total += Loop::current().clock().unscaledTime() - start; }
  } const waiting{waited_};
  CancelSource patience{token};
  patience.cancelAfter(std::max(0.0, worthWaiting - waited_), TimeKind::Real);
  try {
    co_return co_await fetch(bundle, std::move(received), patience.token());
  } catch (const OperationCancelled&) {
    token.throwIfCancelled();
    throw Failure(BundleErrorCode::NetworkError, bundle.file + " takes too long");
  }
}

/// One after the other, and only while nobody waits for anything else. One that gets no further is left to the next
/// session.
Task<> BundleSystem::catchUp(CancelToken token) {
  const While catchingUp(isCatchingUp_);
  while (!overdue_.empty()) {
    co_await seconds(5, TimeKind::Real, token);
    co_await when([this] { return !isFetching_ && isRemoteAllowed_ && ground_.device->isOnline(); }, token);
    const Bundle bundle = overdue_.front();
    const std::int64_t had = arrivedOf(bundle);
    const While fetching(isFetching_);
    const CancelToken turn = beginTurn("", token);
    bool isOver = true;
    try {
      co_await fetch(bundle, [](std::int64_t) {}, turn);
    } catch (const OperationCancelled&) {
      token.throwIfCancelled();
      isOver = false;
    } catch (const std::exception& failure) {
      console::warn(std::string("bundles: ") + failure.what());
      isOver = arrivedOf(bundle) <= had;
    }
    if (isOver) overdue_.pop_front();
  }
}

Task<BundleSystem::Source> BundleSystem::fetch(Bundle bundle, std::function<void(std::int64_t)> received,
                                               CancelToken token) {
  const std::filesystem::path carried = shelf_.carriedFile(bundle), part = shelf_.partOf(bundle);
  if (carried.empty()) {
    mustFit(bundle);
    auto fits = [&](std::int64_t bytes) { mustFit(bundle), received(bytes); };
    co_await fetchFile(bundle.file, bundle.size, part, fits, token);
    if (hashFile(part) != bundle.hash) {
      discard(part);
      Failure failure(BundleErrorCode::NetworkError, bundle.file + " arrived damaged");
      failure.isTheFiles = true;
      throw failure;
    }
  }
  try {
    const std::filesystem::path folder = shelf_.folderOf(bundle);
    if (carried.empty())  // else the program has it after a power cut too
      co_await writing_.run([part, folder] { unpackBundle(part, folder, OnDisk::Now); });
    else
      unpackBundle(carried, folder);
  } catch (const std::exception& failure) {
    discard(part);
    throw Failure(BundleErrorCode::CatalogParseError, bundle.file + ": " + failure.what());
  }
  discard(part);
  shelf_.noteUnpacked(bundle);
  if (carried.empty()) co_return Source::Cloud;
  if (!ground_.device->hasRoomFor(0)) takeOldVersionsAway();  // the program still has the new one, whatever happens
  co_return Source::Program;
}

/// There must be room for the rest of its file, and for all of it once more when it is unpacked.
void BundleSystem::mustFit(const Bundle& bundle) const {
  if (ground_.device->hasRoomFor(2 * bundle.size - arrivedOf(bundle))) return;
  discard(shelf_.partOf(bundle));
  throw Failure(BundleErrorCode::BundleNotFound, "saves need the room that " + bundle.file + " would take");
}

std::int64_t BundleSystem::arrivedOf(const Bundle& bundle) const {
  std::error_code none;
  const auto size = std::filesystem::file_size(shelf_.partOf(bundle), none);
  return none ? 0 : std::int64_t(size);
}

Task<> BundleSystem::fetchFile(std::string file, std::int64_t most, std::filesystem::path to,
                               std::function<void(std::int64_t)> received, CancelToken token) {
  if (!isRemoteAllowed_)
    throw Failure(BundleErrorCode::NetworkError, "nothing may be fetched, so " + file + " is missing");
  std::string address;
  try {
    address = co_await hosting_(ground_.target, "", manifests_.version(), file, bucketUri_).endedBy(token);
  } catch (const std::exception& failure) {
    throw Failure(BundleErrorCode::CantAccessToURL, file + ": " + failure.what());
  }
  if (address.empty()) throw Failure(BundleErrorCode::CantAccessToURL, "nobody tells where " + file + " is");
  CancelSource patience{token};
  auto stillComes = [&, due = std::int64_t(0)](std::int64_t bytes) mutable {
    if (bytes >= due) {
      due = bytes + leastOf(most - bytes);
      patience.cancelAfter(stalled, TimeKind::Real);
    }
    received(bytes);
  };
  patience.cancelAfter(stalled, TimeKind::Real);
  try {
    std::filesystem::create_directories(to.parent_path());
    if (!co_await ground_.downloads->fetch(address, most, to, stillComes, patience.token()).quietly()) {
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
    const bool isThere = isOnDevice(bundle);
    amounts.fetchedBundles += isThere;
    amounts.fetchedBytes += isThere ? bundle.size : arrivedOf(bundle);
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
