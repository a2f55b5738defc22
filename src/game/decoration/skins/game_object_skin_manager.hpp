#pragma once
#include <map>

#include "foundation/assets/asset_provider.hpp"
#include "game/decoration/skins/skin_manager.hpp"

namespace ladle::world::inline decorations {

/// Its skins are prefabs. The old object goes before the new one is loaded, so the spot is empty meanwhile.
class GameObjectSkinManager : public SkinManager {
 public:
  Task<bool> Change(int skinIndex, Changing how) override;
  /// None while the spot is empty.
  Object* ObjectInScene() const { return objectInScene_.get(); }

 protected:
  DESCRIBED(GameObjectSkinManager);
  // Prefabs are kept until they are released
  /// None when there is none.
  Task<zeph::Asset<Prefab>> LoadPrefab(std::string address);
  zeph::Asset<Prefab> Loaded(const std::string& address) const;
  void Release(const std::string& address);

 private:
  Ref<Object> objectInScene_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  std::map<std::string, zeph::Asset<Prefab>> loadedAssets_;
  WANTS(GameObjectSkinManager, assets_);
};

}  // namespace ladle::world::inline decorations
