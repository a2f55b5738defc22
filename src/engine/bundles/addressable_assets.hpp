#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/bundles/asset_makers.hpp"
#include "engine/bundles/bundle_plan.hpp"
#include "engine/bundles/scene_loading.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// The same assets as in the bundles, by the same addresses, straight from the content's folders: for work on the
/// content, where nothing should be packed and fetched first.
class AddressableAssets final : public Lifetime {
 public:
  /// One load. It completes in a later frame.
  struct Handle {
    enum class Status { Running, Succeeded, Failed };
    Status status = Status::Running;
    float progress = 0;
    std::string address;
    std::int64_t size = 0;  // of its file
    Assets assets;
    Event<> completed;
  };

  /// Reads "bundles.json" of the content for the addresses.
  AddressableAssets(Content& content, const AssetMakers& makers, Prefabs& prefabs, Stage& stage);

  /// nullptr when there is no such address.
  std::shared_ptr<Handle> load(const AssetKind& kind, const std::string& address);
  /// The asset goes with the last who holds it.
  void release(Handle& handle) { handle.assets.clear(); }

  /// Failed from the start when there is no such scene.
  std::shared_ptr<SceneLoading> loadScene(const std::string& address, SceneLoadMode mode);

 private:
  Task<> finish(std::shared_ptr<Handle> handle, AssetKind kind, std::string file);
  Task<> finishScene(std::shared_ptr<SceneLoading> loading, std::string address, SceneLoadMode mode);

  Content& content_;
  const AssetMakers& makers_;
  Prefabs& prefabs_;
  Stage& stage_;
  std::map<std::string, std::string, std::less<>> files_;  // by address
};

}  // namespace ladle
