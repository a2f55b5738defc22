/*
 * Plays packs of animations on a skeleton's queue, on two levels. SkeletonAnimPackPlayer counts
 * the passes of each animation and calls packOver after the last; SkeletonController then repeats
 * the pack, moves on to the next or finishes. The world controller can also play a single pack by
 * key, which goes straight to Finish when it is over. Both ways share one player, so a new pack
 * takes the place of the one that is playing.
 */
#include "game/presentation/sequencing/skeleton_controller.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline skeletons {

CLASS_SPACE("World.BixWorld.Animation.Skeleton")

FIELDS(LoopableSkeletonAnim, AnimationName, LoopCount)
FIELDS(LoopableSkeletonAnimPack, AnimationKey, LoopableSkeletonAnims, LoopCount)
FIELDS(SkeletonController, skeletonAnimation_, loopableSkeletonAnimPacks_)
FIELDS_OF(SkeletonUIController, SkeletonController)
FIELDS_OF(SkeletonWorldController, SkeletonController, skipKeys_, returnsBackWhenFinished_, meshRenderer_)
METHODS(SkeletonController, StartAnimation, StartFirstPack, StopAnimation)

// One pack

void SkeletonAnimPackPlayer::Start(AnimationQueue& skeleton, const LoopableSkeletonAnimPack& pack,
                                   std::function<void()> packOver) {
  skeleton_ = skeleton;
  pack_ = &pack;
  packOver_ = std::move(packOver);
  animation_ = 0;
  skeleton.clear();
  completions_ = skeleton.completed().add([this] { OnCurrentTrackComplete(); });
  QueueCurrent();
  // Switched on last, with the subscription and the first entry already there.
  skeleton.setEnabled(true);
}

void SkeletonAnimPackPlayer::Clear() {
  completions_.end();
  if (skeleton_) skeleton_->clear();
}

void SkeletonAnimPackPlayer::QueueCurrent() {
  const LoopableSkeletonAnim& animation = pack_->LoopableSkeletonAnims[animation_];
  passes_ = 0;
  // Just the first animation is queued at the start; each later one is added when the one before
  // it has had its passes.
  entry_ = skeleton_->add(animation.AnimationName, animation.LoopCount > 1);
}

void SkeletonAnimPackPlayer::OnCurrentTrackComplete() {
  // With a LoopCount of 3, the first two completions return here and the third goes on. With 0 or
  // 1 the first goes on.
  if (++passes_ < pack_->LoopableSkeletonAnims[animation_].LoopCount) return;
  // Lets the queue leave a looping entry for the one added next.
  entry_->loops = false;
  if (++animation_ < pack_->LoopableSkeletonAnims.size()) return QueueCurrent();
  // Before packOver_, which may start another pack at once: clearing afterwards would wipe that
  // pack's entry and subscription. packOver_ is moved out for the same reason, as Start assigns a
  // new one while it runs.
  Clear();
  std::exchange(packOver_, {})();
}

// The sequence

AnimationQueue* SkeletonController::Skeleton() const {
  return skeletonAnimation_ ? skeletonAnimation_.get() : object().get<AnimationQueue>();
}

void SkeletonController::created() {
  if (!Skeleton()) throw std::logic_error("Skeleton Animation cannot be null.");
}

void SkeletonController::StartAnimation() {
  currentLoopCount_ = 0;
  StartSequence(0, IgnoreSkipping::No);
}

void SkeletonController::StopAnimation() {
  player_.Clear();
  if (!Skeleton()) return;
  Skeleton()->rest();
  Skeleton()->setEnabled(false);
}

/// With the first pack from there on that can be played. It looks at each once: all of them may be skipped.
void SkeletonController::StartSequence(std::size_t pack, IgnoreSkipping ignoreSkipping) {
  auto& packs = loopableSkeletonAnimPacks_;
  // With three packs and a start at 2, it looks at 2, then at 0 and 1 if ReturnsBack(), and
  // otherwise stops after 2. A start just past the end is allowed and wraps or finishes likewise.
  for (std::size_t tried = 0; tried < packs.size(); ++tried, ++pack) {
    if (pack >= packs.size() && !ReturnsBack()) break;
    pack %= packs.size();
    // IgnoreSkipping::Yes holds for the first pack looked at; those after it are skipped as usual.
    bool isSkipped = Skips(packs[pack].AnimationKey) && (tried > 0 || ignoreSkipping == IgnoreSkipping::No);
    if (isSkipped || packs[pack].LoopableSkeletonAnims.empty()) continue;
    // Another pack begins its own count, while a repeat of the same one keeps it.
    if (std::exchange(currentPack_, pack) != pack) currentLoopCount_ = 0;
    return Play(pack, [this] { OnCurrentPackOver(); });
  }
  Finish();
}

void SkeletonController::OnCurrentPackOver() {
  int wanted = loopableSkeletonAnimPacks_[currentPack_].LoopCount;
  // With a LoopCount of 2, the first end counts 1 and repeats, the second counts 2 and moves on. A
  // repeat ignores skipping, so that a pack that was let in despite its key can finish its passes.
  if (wanted < 0 || ++currentLoopCount_ < wanted) return StartSequence(currentPack_, IgnoreSkipping::Yes);
  currentLoopCount_ = 0;
  StartSequence(currentPack_ + 1, IgnoreSkipping::No);
}

void SkeletonController::Play(std::size_t pack, std::function<void()> packOver) {
  if (!Skeleton() || loopableSkeletonAnimPacks_[pack].LoopableSkeletonAnims.empty()) return;
  // Otherwise the timer from an earlier Finish would switch the skeleton off while this pack
  // plays.
  switchingOff_.end();
  player_.Start(*Skeleton(), loopableSkeletonAnimPacks_[pack], std::move(packOver));
}

void SkeletonController::Finish() {
  constexpr double afterglow = 2;  // seconds
  player_.Clear();
  // The skeleton stays on for a while after the last animation, without going to rest as in
  // StopAnimation. The Ref covers a skeleton that goes before the time is up.
  switchingOff_ = Loop::current().after(afterglow, [skeleton = Ref(Skeleton())] {
    if (skeleton) skeleton->setEnabled(false);
  });
}

std::optional<std::size_t> SkeletonController::IndexOf(const std::string& key) const {
  auto found = std::ranges::find(loopableSkeletonAnimPacks_, key, &LoopableSkeletonAnimPack::AnimationKey);
  if (found == loopableSkeletonAnimPacks_.end()) return {};
  return found - loopableSkeletonAnimPacks_.begin();
}

// In the world

bool SkeletonWorldController::Skips(const std::string& key) const {
  return std::ranges::find(skipKeys_, key) != skipKeys_.end();
}

void SkeletonWorldController::StartFromAnimation(const std::string& key, IgnoreSkipping ignoreSkipping) {
  auto pack = IndexOf(key);
  if (!pack) return console::warn("Did not find the animation having key: " + key);
  StartSequence(*pack, ignoreSkipping);
}

void SkeletonWorldController::PlayAnimationPack(const std::string& key, std::function<void()> onComplete) {
  auto pack = IndexOf(key);
  if (!pack) return console::warn("Animation key not found.");
  Play(*pack, [this] { Finish(); });
  // Assigned even without a callback, so that one from an earlier call does not hear the passes of
  // this pack.
  completions_ = onComplete && Skeleton() ? Skeleton()->completed().add(std::move(onComplete)) : Subscription();
}

}  // namespace ladle::world::inline skeletons
