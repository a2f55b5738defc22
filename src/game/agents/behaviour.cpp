/*
 * Queues the behaviours of a character and hands over from one to the next. AddBehaviour starts
 * one at once when nothing runs; otherwise it queues it and may ask the running one to give way.
 * That one answers through ReadyToInterrupt, at once or later, or reports BehaviourCompleted, and
 * both lead to RunNext. BaseBehaviour holds a pause or stop request back until it may be
 * interrupted.
 */
#include "game/agents/behaviour.hpp"

#include "kernel/console.hpp"

namespace ladle::world {

void BehaviourSystem::AddBehaviour(std::shared_ptr<IBehaviour> behaviour, InterruptionType interruptionType) {
  if (!current_) {
    // Set before the start, because a behaviour that completes while starting must already be the
    // current one to be heard.
    current_ = behaviour;
    return behaviour->StartBehaviour(agent_, *this);
  }
  if (interruptionType == InterruptionType::DontInterrupt) return next_.push_back(std::move(behaviour));

  // Queued before the running one is asked, since it may answer within the call and RunNext must
  // find the newcomer. TryInterrupt and ForceInterrupt are treated alike.
  urgent_.push_front(std::move(behaviour));
  auto running = current_;
  switch (running->GetInterruptibleType()) {
    case InterruptibleType::NotInterruptible:
      return;
    case InterruptibleType::PauseOnInterrupt:
      return running->PauseBehaviour();
    case InterruptibleType::CancelOnInterrupt:
      return running->StopBehaviour();
  }
}

void BehaviourSystem::ReadyToInterrupt(IBehaviour& behaviour, bool isPaused) {
  if (&behaviour != current_.get()) return console::warn("The Behaviour is not the same with currentBehaviour!!");
  // Goes behind those paused earlier, so the one paused first resumes first.
  if (isPaused) paused_.push_back(current_);
  RunNext();
}

void BehaviourSystem::BehaviourCompleted(IBehaviour& behaviour) {
  if (&behaviour != current_.get()) return console::error("This behaviour is not currently running behaviour!!");
  RunNext();
}

void BehaviourSystem::RunNext() {
  auto ended = std::exchange(current_, nullptr);
  auto& waiting = !urgent_.empty() ? urgent_ : !paused_.empty() ? paused_ : next_;
  if (waiting.empty()) return;
  // The local pointer keeps the behaviour alive should it complete, and current_ move on, during
  // its own start.
  auto next = current_ = waiting.front();
  waiting.pop_front();
  if (&waiting == &paused_)
    next->ResumeBehaviour();
  else
    next->StartBehaviour(agent_, *this);
}

void BaseBehaviour::StartBehaviour(IBehaviourAgent& behaviourAgent, world::BehaviourSystem& behaviourSystem) {
  agent_ = &behaviourAgent;
  system_ = &behaviourSystem;
  lifetime_ = behaviourAgent.GetCancellationToken();
  OnStart();
}

void BaseBehaviour::StopBehaviour() {
  shouldInterrupt_ = ShouldInterrupt::ShouldCancel;
  if (isInterruptibleAtTheMoment_) Interrupt();
}

void BaseBehaviour::PauseBehaviour() {
  // A later request replaces one still waiting: a pause after a stop leaves only the pause.
  shouldInterrupt_ = ShouldInterrupt::ShouldPause;
  if (isInterruptibleAtTheMoment_) Interrupt();
}

void BaseBehaviour::SetInterruptibleAtTheMoment(bool isInterruptible) {
  isInterruptibleAtTheMoment_ = isInterruptible;
  if (isInterruptible) Interrupt();
}

void BaseBehaviour::Interrupt() {
  // Taken out before the hooks run, so that a request is answered once. One made before the start
  // is dropped here.
  ShouldInterrupt request = std::exchange(shouldInterrupt_, ShouldInterrupt::None);
  if (request == ShouldInterrupt::None || !system_) return;
  auto self = shared_from_this();  // the system lets go of one that is cancelled
  bool isPaused = request == ShouldInterrupt::ShouldPause;
  isPaused ? OnPause() : OnCanceled();
  system_->ReadyToInterrupt(*this, isPaused);
}

bool BaseBehaviour::MayWalk() const {
  if (agent_->CanWalk()) return true;
  console::info("Agent cant walk!");
  return false;
}

Task<> BaseBehaviour::MoveTo(CancelToken token, Ref<Object> target, AnimatedMove move) {
  token.throwIfCancelled();
  if (MayWalk()) co_await agent_->MoveTo(token, target, std::move(move));
}

Task<> BaseBehaviour::MoveTo(Ref<Object> target, PlainMove move) {
  if (MayWalk()) co_await agent_->MoveTo(target, std::move(move));
}

}  // namespace ladle::world
