#pragma once
#include "game/decoration/skins/game_object_skin_manager.hpp"
#include "game/decoration/skins/quor_skin_manager.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle::world::inline decorations {

class CustomizationSkeletonAnimationGetter;
class QuorDecorationTransformSet;

/// A spot of a restaurant whose skins are prefabs. Until the spot and the chosen skin are unlocked it keeps the object
/// that the scene gave it. Those that share a cluster, as the tables do, all show what the player tries
/// on, and follow his choice.
class QuorGameObjectSkinManager final : public GameObjectSkinManager,
                                        public IQuorSkinManager,
                                        public universe::IWorldAsyncInitialLoader {
 public:
  INJECT(QuorGameObjectSkinManager,
         (SkinShop & shop, const IDecorationMode& mode, universe::InitialLoaderRegistry& loaders));

  /// Saves the choice. False at once while another change runs.
  Task<bool> Change(int skinIndex, Changing how) override;
  bool Validate(const std::string& skinID) const override;
  /// Buys it, but does not show it.
  bool Unlock(int skinIndex) override { return shop_->Buy(Cluster(), skinIndex); }
  /// Skins are loaded while it has the focus, and only loaded ones can be previewed.
  void ChangeFocus(bool visibility) override;

  const SkinEvents& Events() const override { return events_; }
  int LatestSetSkinIndex() const override { return latestSetSkinIndex_; }
  bool Preview(int skinIndex, std::function<void(Object&)> onObjectChanged) override;
  void StopPreview(bool disableAnim) override;

  std::string LoaderName() const override { return Cluster().clusterName; }
  Task<> Load(CancelToken token) override;

  // For furniture that comes into the room later
  void SetObjectInSceneActive(bool active);
  void SetDecorationPrefIndexNow() { latestSetSkinIndex_ = shop_->Choice(Cluster()); }
  /// The first call grants that skin.
  void EnsureInitialUnlocks(int skinIndex);
  /// Of the skin that is shown; it may have none.
  CustomizationSkeletonAnimationGetter* Skeleton() const;

  /// So far nearer to the camera along its view, but not behind it.
  static glm::vec3 TowardsCamera(const Object& camera, glm::vec3 point, float maxDistance);

 private:
  DESCRIBED(QuorGameObjectSkinManager);
  void started() override;
  void FollowChoice();
  void OnNewObject(Object& shown, const Callback& onAnimationsFinished);
  void TakeOverPlaces(Object& shown);
  std::vector<QuorGameObjectSkinManager*> AllOfItsCluster() const;
  Object& ShowPreview(const Prefab& prefab);
  void AnimatePreview(Object& shown);
  void EndPreview(bool disableAnim);
  void Trigger(Object& shown, const std::string& trigger);
  Task<> MoveTowardsCamera(Ref<Object> shown);

  SkinEvents events_;
  Ref<QuorDecorationTransformSet> baseTransformSet_;
  std::string previewAnimationTrigger_ = "Preview", instantiateAnimationTrigger_ = "Instantiate";

  SkinShop* shop_ = nullptr;
  const IDecorationMode* mode_ = nullptr;
  Ref<Object> previewObjectInScene_;
  int latestSetSkinIndex_ = 0;
  int followedChoice_ = -1;
  bool isLoaded_ = false, isChanging_ = false, initialUnlocksEnsured_ = false;
  Subscription following_;
};

}  // namespace ladle::world::inline decorations
