/*
 * Plays named states of an Animator in turn. The front of the queue is what plays: `begin` starts
 * it, and `lateUpdate` sees it end, tells the listeners and moves on. Pausing is done by setting
 * the animator's speed to 0.
 */
#include "engine/motion/animation_queue.hpp"

#include "engine/content/content.hpp"
#include "engine/motion/animator.hpp"
#include "engine/scene/scene.hpp"

namespace ladle {

FIELDS(AnimationQueue)

Animator* AnimationQueue::animator() const {
  return object().get<Animator>();
}

bool AnimationQueue::hasData() const {
  return animator() && animator()->controller() && !animator()->controller()->states.empty();
}

std::shared_ptr<AnimationQueue::Entry> AnimationQueue::add(std::string name, bool loops) {
  auto entry = entries_.emplace_back(std::make_shared<Entry>(Entry{std::move(name), loops}));
  if (entries_.size() == 1) begin();
  return entry;
}

void AnimationQueue::clear() {
  entries_.clear();
  run(false);
}

void AnimationQueue::rest() {
  clear();
  // The speed stays 0 after `clear`, so the state is posed at its start and held.
  if (hasData()) animator()->play(animator()->controller()->states.front().name);
}

void AnimationQueue::run(bool isRunning) {
  if (animator()) animator()->setSpeed(isRunning ? 1 : 0);
}

void AnimationQueue::begin() {
  run(current() && isActive());
  if (!current() || !hasData()) return;
  animator()->play(current()->name);
  // `play` ignores unknown names, which shows in the state's name.
  if (animator()->stateName() != current()->name)
    scene().content().complain("\"" + object().path() + "\" has no animation \"" + current()->name + "\"");
}

/// An animation that is not there is over at once, so that those behind it still play.
void AnimationQueue::lateUpdate() {
  if (!current() || !hasData()) return;
  if (animator()->stateName() == current()->name && animator()->progress() < 1) return;
  // Holds the entry while listeners run, as they may clear the queue.
  auto entry = entries_.front();
  completed_();
  if (current() != entry.get()) return;  // a listener has begun something else
  // A looping entry that is alone stays in front and begins again.
  if (!entry->loops || entries_.size() > 1) entries_.pop_front();
  begin();
}

}  // namespace ladle
