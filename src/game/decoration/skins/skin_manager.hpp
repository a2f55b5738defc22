#pragma once
#include <functional>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "engine/view/mesh_view.hpp"
#include "foundation/forward.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline decorations {

class IDecorationsDataHolder;

/// Stands on a spot, and has it show one skin of its cluster. What cannot be done is logged and answered with false.
/// Unless a derived class knows better, the device's preferences say which skins are unlocked.
class SkinManager : public Component {
 public:
  using Callback = std::function<void()>;
  /// Gets the object that shows the skin now, and whom to tell when its animations have finished.
  using OnObjectChanged = std::function<void(Object& shown, const Callback& onAnimationsFinished)>;
  struct Changing {
    CancelToken token{};
    OnObjectChanged onObjectChanged{};
    Callback onAnimationsFinished{};
  };

  const SkinCluster& Cluster() const { return skinCluster_; }
  virtual Task<bool> Change(int skinIndex, Changing how) = 0;
  /// Whether it may be shown.
  virtual bool Validate(const std::string& skinID) const;
  virtual bool Unlock(int skinIndex);
  /// The player attends to this spot, or no longer.
  virtual void ChangeFocus(bool) {}

  Subscription RegisterToUnlock(Callback callback) { return unlockHappened_.add(std::move(callback)); }
  void UnlockHappened() { unlockHappened_(); }
  void RegisterDataToDecorationsHolder();

 protected:
  DESCRIBED(SkinManager);
  void started() override { RegisterDataToDecorationsHolder(); }
  /// The skin, if there is one of that index.
  const SkinData* ValidateSafety(int skinIndex) const;
  /// The same, if it may be shown too.
  const SkinData* Showable(int skinIndex) const;
  zeph::IZephLogger& Logger() const { return *logger_; }

 private:
  static std::string PlayerPrefsKeyFromSkinID(const std::string& skinID) { return "Skin " + skinID; }

  SkinCluster skinCluster_;
  Ref<Object> inspectionPoint_;  // where the inspector walks; without one, to the spot itself
  IDecorationsDataHolder* decorationsDataHolder_ = nullptr;
  Preferences* preferences_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  Event<> unlockHappened_;
  WANTS(SkinManager, maybe(decorationsDataHolder_), preferences_, logger_);
};

/// Its skins are meshes, tints, or both.
class MeshSkinManager : public SkinManager {
 public:
  Task<bool> Change(int skinIndex, Changing how) override;

 protected:
  DESCRIBED(MeshSkinManager);
  Ref<MeshView> meshRenderer_;
};

/// Its skins are pictures.
class SpriteSkinManager final : public SkinManager {
 public:
  Task<bool> Change(int skinIndex, Changing how) override;

 private:
  DESCRIBED(SpriteSkinManager);
  Ref<SpriteView> spriteRenderer_;
};

}  // namespace ladle::world::inline decorations
