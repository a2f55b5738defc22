/*
 * Shows prefab skins at one spot, saves the choice and keeps the spots of a cluster alike. Loading
 * runs once and puts on the saved skin if skin and spot are unlocked. Change lets the base class
 * swap the object, dresses it through OnNewObject and saves the index; other spots pick the new
 * choice up in FollowChoice. A preview is a second object that hides the real one until it ends,
 * made from a prefab that is already loaded. isChanging_ and followedChoice_ keep overlapping
 * changes in order.
 */
#include "game/decoration/skins/quor_game_object_skin_manager.hpp"

#include "engine/motion/animator.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/decoration/skins/skin_parts.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/presentation/sequencing/skeleton_container_manager.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline decorations {

FIELDS_OF(QuorGameObjectSkinManager, GameObjectSkinManager, events_, baseTransformSet_, previewAnimationTrigger_,
          instantiateAnimationTrigger_)

void QuorGameObjectSkinManager::Inject(SkinShop& shop, const IDecorationMode& mode,
                                       universe::InitialLoaderRegistry& loaders) {
  shop_ = &shop;
  mode_ = &mode;
  loaders.Add(*this);
}

void QuorGameObjectSkinManager::started() {
  RegisterDataToDecorationsHolder();
  Load(token()).forget();  // for one that is made after the world's load
}

Task<> QuorGameObjectSkinManager::Load(CancelToken token) {
  // Whoever calls second loads nothing and only waits for the running change, so that it does not
  // go on while the spot is half made.
  if (std::exchange(isLoaded_, true)) co_return co_await when([this] { return !isChanging_; }, token);
  DecorationAccessor& decorations = shop_->Decorations();
  // Read before the subscription, so that FollowChoice has a value to compare with.
  followedChoice_ = decorations.GetDecorationPref(Cluster().clusterID);
  following_ = decorations.RegisterToDecorationChange([this] { FollowChoice(); });
  SetDecorationPrefIndexNow();
  const SkinData* skin = Cluster().Skin(latestSetSkinIndex_);
  if (skin && Validate(skin->skinID) && decorations.IsDecorationSpotUnlocked(Cluster().clusterID))
    co_await Change(latestSetSkinIndex_, {token});
}

// Changing

bool QuorGameObjectSkinManager::Validate(const std::string& skinID) const {
  return shop_->Decorations().IsDecorationUnlocked(skinID);
}

Task<bool> QuorGameObjectSkinManager::Change(int skinIndex, Changing how) {
  if (isChanging_) co_return false;
  // The capture copies the caller's callback before the assignment replaces it. That callback runs
  // first, ahead of the animations.
  how.onObjectChanged = [this, callers = how.onObjectChanged](Object& shown, const Callback& onAnimationsFinished) {
    if (callers) callers(shown, onAnimationsFinished);
    OnNewObject(shown, onAnimationsFinished);
  };
  int choiceBefore = followedChoice_;
  {
    // Cleared at the end of this block, before the follow-up Change below, which would otherwise
    // be refused.
    While changing(isChanging_);
    if (!co_await GameObjectSkinManager::Change(skinIndex, std::move(how))) co_return false;
  }
  latestSetSkinIndex_ = skinIndex;
  // An unchanged followedChoice_ means that nobody chose during the load. Say it was 1 and this
  // call loads 2: if another spot saves 3 meanwhile, FollowChoice stores 3 but its Change is
  // refused, so here 3 differs from both 1 and 2 and is put on now.
  if (followedChoice_ == choiceBefore) {
    // Stored before the save, so that FollowChoice sees no difference when this spot's own save is
    // announced.
    followedChoice_ = skinIndex;
    shop_->Decorations().SetDecorationPref(Cluster().clusterID, skinIndex);
  } else if (followedChoice_ != skinIndex) {  // he has chosen again at another spot meanwhile
    Change(followedChoice_, {}).forget();
  }
  co_return true;
}

void QuorGameObjectSkinManager::FollowChoice() {
  int choice = shop_->Decorations().GetDecorationPref(Cluster().clusterID);
  if (std::exchange(followedChoice_, choice) != choice) Change(choice, {}).forget();
}

void QuorGameObjectSkinManager::OnNewObject(Object& shown, const Callback& onAnimationsFinished) {
  TakeOverPlaces(shown);
  Trigger(shown, instantiateAnimationTrigger_);
  auto* skeleton = shown.get<SkeletonWorldController>();
  auto* skeletons = shown.get<SkeletonControllerContainerManager>();
  if (skeleton) skeleton->StartFromAnimation(instantiateAnimationTrigger_, IgnoreSkipping::Yes);
  // Only the container manager is given the callback to run when its animations end; without one
  // it runs at once, so the caller is not left waiting.
  if (skeletons)
    skeletons
        ->TriggerAnimations(token(), instantiateAnimationTrigger_,
                            {.invokeEvents = mode_->Visibility(), .onAnimationsFinished = onAnimationsFinished})
        .forget();
  else if (onAnimationsFinished)
    onAnimationsFinished();
  if (skeleton || skeletons) MoveTowardsCamera(&shown).forget();
}

void QuorGameObjectSkinManager::TakeOverPlaces(Object& shown) {
  auto* places = shown.get<QuorDecorationTransformSet>();
  auto *own = object().get<BoxCollider>(), *given = shown.get<BoxCollider>();
  // A dynamic_cast of a null pointer gives null, so an object without places leaves the collider
  // as it is; only tables take over the new box.
  if (own && given && dynamic_cast<QuorTableTransformSet*>(places)) own->setBox(given->centre(), given->size());
  if (places && baseTransformSet_) baseTransformSet_->UpdateTransforms(*places);
}

void QuorGameObjectSkinManager::Trigger(Object& shown, const std::string& trigger) {
  auto* places = shown.get<QuorDecorationTransformSet>();
  Animator* animator = places && places->GetAnimator() ? places->GetAnimator() : shown.getBelow<Animator>();
  if (!animator)
    Logger().W("Animator did not set. Preview Animation may not be played.");
  else if (trigger.empty())
    Logger().W("Animation name is Empty. Try entering a valid value.");
  else
    animator->setTrigger(trigger);
}

glm::vec3 QuorGameObjectSkinManager::TowardsCamera(const Object& camera, glm::vec3 point, float maxDistance) {
  glm::vec3 seen = camera.toLocal(point);
  // A point at depth 12 with a maxDistance of 5 comes to 7; one at depth 3 stops at 0, level with
  // the camera.
  return camera.toWorld({seen.x, seen.y, std::max(seen.z - maxDistance, 0.f)});
}

Task<> QuorGameObjectSkinManager::MoveTowardsCamera(Ref<Object> shown) {
  co_await when([this] { return Camera::of(scene()) != nullptr; });
  // The wait for a camera can outlast the object, hence the check.
  if (shown) shown->setPosition(TowardsCamera(Camera::of(scene())->object(), shown->position(), 5));
}

// Trying on

void QuorGameObjectSkinManager::ChangeFocus(bool visibility) {
  for (const SkinData& skin : Cluster().skins) {
    if (skin.objectAddress.empty()) continue;
    // Loading again is cheap for prefabs that are kept. When the focus goes, the skin last put on
    // keeps its prefab and the others are released.
    if (visibility)
      LoadPrefab(skin.objectAddress).forget();
    else if (&skin != Cluster().Skin(latestSetSkinIndex_))
      Release(skin.objectAddress);
  }
}

bool QuorGameObjectSkinManager::Preview(int skinIndex, std::function<void(Object&)> onObjectChanged) {
  const SkinData* skin = shop_->InRange(Cluster(), skinIndex);
  // The prefab comes from this spot alone; the others of the cluster show it without having loaded
  // it themselves.
  auto prefab = skin ? Loaded(skin->objectAddress) : nullptr;
  if (!prefab) return false;
  for (QuorGameObjectSkinManager* spot : AllOfItsCluster()) {
    Object& shown = spot->ShowPreview(*prefab);
    // Outside the mode the object is swapped without callback or animation.
    if (!mode_->Visibility()) continue;
    if (spot == this && onObjectChanged) onObjectChanged(shown);
    spot->AnimatePreview(shown);
  }
  return true;
}

void QuorGameObjectSkinManager::StopPreview(bool disableAnim) {
  for (QuorGameObjectSkinManager* spot : AllOfItsCluster()) spot->EndPreview(disableAnim);
}

std::vector<QuorGameObjectSkinManager*> QuorGameObjectSkinManager::AllOfItsCluster() const {
  auto spots = scene().getAll<QuorGameObjectSkinManager>();
  std::erase_if(spots, [this](auto* spot) { return spot->Cluster().clusterID != Cluster().clusterID; });
  return spots;
}

Object& QuorGameObjectSkinManager::ShowPreview(const Prefab& prefab) {
  SetObjectInSceneActive(false);
  if (previewObjectInScene_) previewObjectInScene_->destroy();
  // The real object is only hidden, so its parent can still be used; an empty spot puts the
  // preview under itself.
  previewObjectInScene_ = &prefab.make(scene(), ObjectInScene() ? ObjectInScene()->parent() : &object());
  return *previewObjectInScene_;
}

void QuorGameObjectSkinManager::AnimatePreview(Object& shown) {
  Trigger(shown, previewAnimationTrigger_);
  auto* skeleton = shown.get<SkeletonWorldController>();
  auto* skeletons = shown.get<SkeletonControllerContainerManager>();
  if (skeleton) skeleton->PlayAnimationPack(previewAnimationTrigger_);
  if (skeletons) skeletons->TriggerAnimations(token(), previewAnimationTrigger_, {}).forget();
  if (skeleton || skeletons) MoveTowardsCamera(&shown).forget();
}

void QuorGameObjectSkinManager::EndPreview(bool disableAnim) {
  if (previewObjectInScene_) previewObjectInScene_->destroy();
  SetObjectInSceneActive(true);
  auto* animator = ObjectInScene() ? ObjectInScene()->getBelow<Animator>() : nullptr;
  if (animator && disableAnim) animator->setSpeed(1000);
}

// For furniture

void QuorGameObjectSkinManager::SetObjectInSceneActive(bool active) {
  if (ObjectInScene()) ObjectInScene()->setActive(active);
}

void QuorGameObjectSkinManager::EnsureInitialUnlocks(int skinIndex) {
  if (std::exchange(initialUnlocksEnsured_, true)) return;
  if (const SkinData* skin = shop_->InRange(Cluster(), skinIndex)) shop_->Grant(*skin);
}

CustomizationSkeletonAnimationGetter* QuorGameObjectSkinManager::Skeleton() const {
  return ObjectInScene() ? ObjectInScene()->get<CustomizationSkeletonAnimationGetter>() : nullptr;
}

}  // namespace ladle::world::inline decorations
