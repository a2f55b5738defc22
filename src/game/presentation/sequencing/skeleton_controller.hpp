#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/motion/animation_queue.hpp"
#include "engine/scene/object.hpp"

/// Figures and ornaments that play packs of animations. A skeleton is an object with an Animator and an AnimationQueue.
namespace ladle::world::inline skeletons {

struct LoopableSkeletonAnim {
  std::string AnimationName;
  int LoopCount = 1;  // passes; at least one is played
  DESCRIBED(LoopableSkeletonAnim);
};

struct LoopableSkeletonAnimPack {
  std::string AnimationKey;
  std::vector<LoopableSkeletonAnim> LoopableSkeletonAnims;
  int LoopCount = 1;  // 0 is once too; below that it never ends
  DESCRIBED(LoopableSkeletonAnimPack);
};

/// Plays one pack at a time, animation by animation.
class SkeletonAnimPackPlayer {
 public:
  /// In the place of what played before. The pack must have animations, and outlive its playing.
  void Start(AnimationQueue& skeleton, const LoopableSkeletonAnimPack& pack, std::function<void()> packOver);
  void Clear();

 private:
  void QueueCurrent();
  void OnCurrentTrackComplete();

  Ref<AnimationQueue> skeleton_;
  const LoopableSkeletonAnimPack* pack_ = nullptr;
  std::function<void()> packOver_;
  std::shared_ptr<AnimationQueue::Entry> entry_;
  std::size_t animation_ = 0;
  int passes_ = 0;
  Subscription completions_;
};

enum class IgnoreSkipping : bool { No, Yes };

/// Steps through the packs of one skeleton: the one that it names, or else the one on its own object.
class SkeletonController : public Component {
 public:
  void StartAnimation();
  void StartFirstPack() { StartAnimation(); }
  /// Back to the pose at rest.
  void StopAnimation();

 protected:
  virtual bool ReturnsBack() const = 0;
  virtual bool Skips(const std::string& key) const = 0;
  void created() override;
  AnimationQueue* Skeleton() const;
  void StartSequence(std::size_t pack, IgnoreSkipping ignoreSkipping);
  void Play(std::size_t pack, std::function<void()> packOver);
  void Finish();
  std::optional<std::size_t> IndexOf(const std::string& key) const;

 private:
  DESCRIBED(SkeletonController);
  void OnCurrentPackOver();

  Ref<AnimationQueue> skeletonAnimation_;
  std::vector<LoopableSkeletonAnimPack> loopableSkeletonAnimPacks_;

  SkeletonAnimPackPlayer player_;
  std::size_t currentPack_ = 0;
  int currentLoopCount_ = 0;
  Subscription switchingOff_;
};

/// On a button or a panel. It goes round and round.
class SkeletonUIController final : public SkeletonController {
 private:
  DESCRIBED(SkeletonUIController);
  bool ReturnsBack() const override { return true; }
  bool Skips(const std::string&) const override { return false; }
};

class SkeletonWorldController final : public SkeletonController {
 public:
  void StartFromAnimation(const std::string& key, IgnoreSkipping ignoreSkipping);
  /// Once, and the sequence does not go on after it. `onComplete` is called after each pass of any animation, until the
  /// next pack is played this way.
  void PlayAnimationPack(const std::string& key, std::function<void()> onComplete = {});

  /// The child that holds what is seen of it; none if the prefab names none.
  Object* MeshRenderer() const { return meshRenderer_.get(); }

 private:
  DESCRIBED(SkeletonWorldController);
  bool ReturnsBack() const override { return returnsBackWhenFinished_; }
  bool Skips(const std::string& key) const override;

  std::vector<std::string> skipKeys_;
  bool returnsBackWhenFinished_ = false;
  Ref<Object> meshRenderer_;
  Subscription completions_;
};

}  // namespace ladle::world::inline skeletons
