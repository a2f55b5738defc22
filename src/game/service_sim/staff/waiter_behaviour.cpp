/*
 * Runs a waiter's work as one cancellable task at a time. StartRun ends the previous run and
 * launches Run, which does the job he has, asks for another and rests if none came. A new run can
 * begin during any wait, so the steps check their token before they touch the waiter again.
 * Waiting and dancing points are borrowed from the WaiterTable and must be given back.
 */
#include "game/service_sim/staff/waiter_behaviour.hpp"

#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/staff/waiter.hpp"
#include "game/service_sim/staff/waiter_table.hpp"

namespace ladle::world {

WaiterBehaviour::WaiterBehaviour(Waiter& waiter, WaiterTable& places) : waiter_(waiter), places_(places) {}

void WaiterBehaviour::JukeboxPlaying() {
  musicPlaying_ = true;
  if (waiter_.IsAvailable()) StartRun(Heading::Anywhere);
}

void WaiterBehaviour::JukeboxStopped() {
  musicPlaying_ = false;
  if (dancingPoint_) StartRun(Heading::HisOwnPoint);
}

void WaiterBehaviour::OnCanceled() {
  run_.cancel();
  LeaveWaitingPoint();
  LeaveDancePoint();
}

void WaiterBehaviour::StartRun(Heading heading) {
  // The new source is in place before the old one is cancelled, so whatever the cancelling sets
  // off already sees the new run.
  std::exchange(run_, CancelSource()).cancel();
  LeaveDancePoint();
  Run(run_.token(), heading).forget();
}

Task<> WaiterBehaviour::Run(CancelToken run, Heading heading) {
  if (!waiter_.IsAvailable()) {
    LeaveWaitingPoint();
    co_await (waiter_.CurrentOrderPoint() ? Deliver(run) : TakeOrder(run));
    if (run.isCancelled()) co_return;
    heading = Heading::Anywhere;
  }
  waiter_.AskForNewJob();  // which starts a run of its own
  // If a job was found, the waiter has called NewJob, which cancelled this very token; only a run
  // that found nothing goes on to rest.
  if (!run.isCancelled()) co_await Rest(run, heading);
}

Task<> WaiterBehaviour::Deliver(CancelToken run) {
  co_await MoveTo(run, waiter_.CurrentOrderPoint()->WaiterPoint());
  run.throwIfCancelled();
  Object* besideTable = waiter_.PickOrderUp();
  if (!besideTable) co_return;
  co_await MoveTo(run, besideTable);
  run.throwIfCancelled();
  waiter_.ServeOrderToTable();
}

Task<> WaiterBehaviour::TakeOrder(CancelToken run) {
  waiter_.WalkWithOrder();
  AnimatedMove withMenu{.walkAnimation = false};
  co_await MoveTo(run, waiter_.CurrentTable()->WaiterPoint(), withMenu);
  run.throwIfCancelled();
  waiter_.TakeOrder();
  co_await waiter_.CurrentTable()->GetOrder(run, &waiter_);
  run.throwIfCancelled();
  waiter_.GiveOrder();
}

Task<> WaiterBehaviour::Rest(CancelToken run, Heading heading) {
  if (musicPlaying_) dancingPoint_ = places_->DancePoints().Take();
  if (dancingPoint_) {
    LeaveWaitingPoint();
    co_await MoveTo(run, dancingPoint_);
    if (!run.isCancelled()) waiter_.Dance();
    co_return;
  }
  // A waiting point that he still holds is kept.
  if (!waitingPoint_)
    waitingPoint_ = places_->WaitingPoints().Take(heading == Heading::HisOwnPoint ? waiter_.WaiterId() : -1);
  if (waitingPoint_) co_await MoveTo(run, waitingPoint_);
}

void WaiterBehaviour::LeaveWaitingPoint() {
  // The field is emptied first, so a second call gives nothing back twice.
  if (auto left = std::exchange(waitingPoint_, nullptr); left && places_) places_->WaitingPoints().GiveBack(left.get());
}

void WaiterBehaviour::LeaveDancePoint() {
  if (auto left = std::exchange(dancingPoint_, nullptr); left && places_) places_->DancePoints().GiveBack(left.get());
}

}  // namespace ladle::world
