#pragma once
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/asset_makers.hpp"
#include "engine/bundles/bundle_error_code.hpp"
#include "engine/bundles/bundle_files.hpp"
#include "engine/bundles/bundle_manifests.hpp"
#include "engine/bundles/bundle_shelf.hpp"
#include "engine/bundles/held_assets.hpp"
#include "engine/bundles/scene_loading.hpp"
#include "kernel/background.hpp"
#include "kernel/cancel.hpp"
#include "kernel/task.hpp"

namespace ladle {

class Device;
class Downloads;

/// Work on bundles that is under way.
struct BundleOperation {
  bool isDone = false;
  float progress = 0;
  BundleErrorCode error = BundleErrorCode::NotFinished;
  CancelSource stop;
};

/// An asset that is being loaded; none when that failed.
struct AssetLoading {
  bool isDone = false;
  float progress = 0;
  Assets assets;
};

/// The game's content in bundles: files that are fetched from the cloud when they are needed, kept on the device, and
/// laid under the other content when they are loaded. One content version is in use at a time; its manifest says what
/// there is. The program may carry a manifest and bundles itself: it uses them as long as the cloud has not been asked.
/// A bundle stays until its successor has come, and serves in its place for a session that cannot have it, or would
/// have to wait for it too long; then the successor comes in the background, for the next session. Nothing that was
/// fetched counts as there before a power cut would leave it there. What is fetched never takes the room that saves
/// need, and where it ends for lack of room it leaves nothing behind. Where nobody hosts bundles, everything lies loose
/// in the content and "bundles.json" says what would be where: for tests, and for work on the content.
class BundleSystem final : public Lifetime {
 public:
  struct Ground {
    Content& content;
    Prefabs& prefabs;
    Stage& stage;
    const AssetMakers& makers;
    Downloads* downloads;  // this and the next: none where nobody hosts bundles
    const Device* device;
    std::filesystem::path cache, carried;  // the second may be missing
    std::string target = "Linux";
  };
  /// Where a file of a version can be fetched; empty when that cannot be told.
  using Hosting = std::function<Task<std::string>(std::string target, std::string buildVersion, std::string version,
                                                  std::string file, std::string bucketUri)>;
  /// Told of each bundle that was fetched: its result, the seconds it took, its name and its group.
  using Fetched = std::function<void(int result, float time, const std::string& bundle, const std::string& group)>;
  enum class Manifest { None, Remote, Kept, Carried, Loose };

  explicit BundleSystem(Ground ground);
  ~BundleSystem();

  void setHosting(Hosting hosting) { hosting_ = std::move(hosting); }
  void setVersion(std::function<std::string()> provider) { manifests_.setVersion(std::move(provider)); }
  /// Whether anything may be fetched.
  void setRemote(bool isAllowed) { isRemoteAllowed_ = isAllowed; }
  /// Whether assets are watched after their release; see HeldAssets.
  void setTracking(bool isOn) { held_.setTracking(isOn); }

  // Versions. An empty bucket means the last one. With Reload, groups that are loaded change to the new version.
  enum class Reload { No, Yes };
  std::shared_ptr<BundleOperation> initialize(Fetched fetched, std::string bucketUri, Reload reload);
  bool isInitialized() const { return manifest_ != Manifest::None; }
  Manifest manifest() const { return manifest_; }
  /// Takes away what has not arrived whole.
  void giveUpDownloads() { shelf_.sweep(BundleShelf::Parts::Remove); }
  /// Forgets everything but what is on the device.
  void reset();
  /// And that too, but for what the program carries.
  void clearCache();

  // Groups
  std::shared_ptr<BundleOperation> ensure(std::vector<std::string> groups, Fetched fetched);
  /// The player waits for this group now: whatever else is being fetched gives way to it, and goes on later.
  void putFirst(std::string group) { awaited_ = std::move(group); }
  /// All of it is on the device, if in an older version, but not all is loaded.
  bool isOnlyDownloaded(std::string_view group) const;
  bool isLoaded(std::string_view group) const;
  struct Amounts {
    int fetchedBundles = 0, bundles = 0;
    std::int64_t fetchedBytes = 0, bytes = 0;
  };
  Amounts amounts(std::string_view group) const;
  /// Of what a download lacks, so much must come in 20 seconds: else the rest would take more than ten minutes, and the
  /// line is as good as dead.
  static std::int64_t leastOf(std::int64_t missing) { return missing / 30 + 1; }

  // Assets. Every load takes a reference on the address, even if it finds nothing; release() gives one back.
  // What is loaded at once must be on the device; a load in the background fetches its bundle first.
  bool exists(std::string_view address) const { return places_.contains(address); }
  Assets loadNow(const AssetKind& kind, const std::string& address);
  std::shared_ptr<AssetLoading> load(const AssetKind& kind, std::string address);
  /// All of this kind in a bundle, without references.
  Assets loadAll(const AssetKind& kind, std::string_view bundle);
  void release(const std::string& address) { held_.release(address); }
  int references(std::string_view address) const { return held_.references(address); }

  /// nullptr when there is no such scene.
  std::shared_ptr<SceneLoading> loadScene(std::string address, SceneLoadMode mode, std::string group);

  const HeldAssets& held() const { return held_; }

 private:
  using Bundle = BundleManifest::Bundle;
  struct Place {
    const Bundle* bundle;
    std::string file;
  };

  Task<> fetchManifest(Completion<BundleManifest> fetched, CancelToken token);
  Task<> initializeNow(std::shared_ptr<BundleOperation> operation, Fetched fetched, Reload reload);
  Task<> ensureNow(std::shared_ptr<BundleOperation> operation, std::vector<std::string> groups, Fetched fetched);
  Task<> loadLater(std::shared_ptr<AssetLoading> loading, AssetKind kind, std::string address);
  Task<> loadSceneLater(std::shared_ptr<SceneLoading> loading, std::string address, SceneLoadMode mode,
                        std::string group);
  template <class Work>
  std::shared_ptr<BundleOperation> begin(Work work);
  Task<> run(std::shared_ptr<BundleOperation> operation, Task<> work);

  void use(BundleManifest bundles, Manifest manifest);
  void takeOldVersionsAway();
  void useManifestOnDevice(std::exception_ptr whyNotRemote);
  void useLooseFiles();
  Task<> bring(std::vector<Bundle> bundles, Fetched fetched, std::function<void(float)> progress, CancelToken token);
  enum class Source { Program, Cloud };
  Task<Source> fetchInTime(Bundle bundle, std::function<void(std::int64_t)> received, CancelToken token);
  Task<Source> fetch(Bundle bundle, std::function<void(std::int64_t)> received, CancelToken token);
  Task<> fetchFile(std::string file, std::int64_t most, std::filesystem::path to,
                   std::function<void(std::int64_t)> received, CancelToken token);
  Task<> catchUp(CancelToken token);
  bool claimLine(const std::string& group);
  CancelToken beginTurn(std::string group, CancelToken token);
  void mustFit(const Bundle& bundle) const;
  /// Bytes of its file.
  std::int64_t arrivedOf(const Bundle& bundle) const;

  std::vector<Bundle> bundlesOf(std::string_view group) const;
  bool isOnDevice(const Bundle& bundle) const;
  bool isMounted(const Bundle& bundle) const;
  void mount(const Bundle& bundle);
  void mount(const Bundle& bundle, std::filesystem::path folder);
  bool mountForerunner(const Bundle& bundle);
  const Assets& make(HeldAssets::Made& held, const AssetKind& kind, const std::string& address);

  Ground ground_;
  BundleShelf shelf_;
  BundleManifests manifests_;
  HeldAssets held_;
  Hosting hosting_;
  std::string bucketUri_;
  bool isRemoteAllowed_ = true, isFetching_ = false;
  std::string fetching_, awaited_;  // groups: the one that has the line, and the one for which the player waits
  Lane writing_;
  double waited_ = 0;  // seconds of this session, for what an older version stands in for now

  Manifest manifest_ = Manifest::None;
  BundleManifest bundles_;
  std::map<std::string, Place, std::less<>> places_;                   // by address
  std::map<std::string, std::filesystem::path, std::less<>> mounted_;  // by bundle
  std::set<std::string, std::less<>> standIns_;                        // bundles of which an older version is mounted
  std::deque<Bundle> overdue_;                                         // which come in the background
  bool isCatchingUp_ = false;
  CancelSource session_, turn_;
  std::optional<Completion<BundleManifest>> arriving_;  // the latest manifest that was asked for
};

}  // namespace ladle
