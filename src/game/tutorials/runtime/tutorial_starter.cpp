/*
 * Takes requests for tutorials and runs them through a task queue, keeping the names of unfinished
 * ones in the preferences so that the next session can settle them. TutorialSequence waits for
 * AsyncInitialize and the tutorial data, turns some requests away, and awaits StartTutorial as a
 * queued task. The queue makes the canvas before a sequence and removes it afterwards, and
 * StartTutorial uses the shared canvas_ in between. Each change of queued_ is followed by
 * UpdatePrefs.
 */
#include "game/tutorials/runtime/tutorial_starter.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "engine/scene/object.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/session_info.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/tutorials/runtime/autocomplete.hpp"
#include "game/tutorials/runtime/tutorial_canvas.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "game/world_core/interfaces/tutorial_toggle.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {

// The log message in Restore spells out the 10 seconds, so the two have to change together.
static constexpr double restoreDelay = 1, restoreTimeOut = 10;
static constexpr double leavingSeconds = 0.3;  // in which the last line's panel goes

/// What holds while a tutorial runs, and is undone however that ends: advertisements outlive the world.
class TutorialStarter::Running {
 public:
  Running(TutorialStarter& starter, std::shared_ptr<const TutorialData> data) : starter_(starter) {
    starter_.active_ = std::move(data);
    starter_.ads_.StopInterstitials();
  }
  ~Running() {
    starter_.ads_.OpenInterstitials();
    starter_.active_ = nullptr;
  }
  // A copy's destructor would let advertisements in again while the tutorial still runs.
  Running(const Running&) = delete;

 private:
  TutorialStarter& starter_;
};

TutorialStarter::TutorialStarter(TutorialContextAccessor& tutorials, ITutorialDataAccess& marks,
                                 TutorialDataLoadingSystem& loaded, ITutorialManager& manager,
                                 Owned<zeph::AsyncTaskQueue> queue, zeph::IAdManager& ads,
                                 universe::IWorldManager& world, Preferences& preferences, const SessionInfo* session,
                                 SignalBus& signals, zeph::IZephLogger& logger)
    : tutorials_(tutorials),
      marks_(marks),
      loaded_(loaded),
      manager_(manager),
      taskQueue_(std::move(queue)),
      ads_(ads),
      world_(world),
      preferences_(preferences),
      session_(session),
      signals_(signals),
      logger_(logger) {
  // Both actions are added before Start, so that the very first sequence has its canvas.
  taskQueue_->AddBeforeEachSequencePrepAction([this] { return LoadCanvas(); });
  taskQueue_->AddAfterSequenceOverAction([this] { return CleanCanvas(); });
  taskQueue_->Start();
}

TutorialStarter::~TutorialStarter() = default;

// The queue that the last session left

std::string TutorialStarter::QueueKey() const {
  return std::string(QueueKeyBase) + "_" + world_.Identifier().worldIdentifier;
}

void TutorialStarter::UpdatePrefs() {
  // Names "a" and "b" are stored as "a:b" and split at the colon on the next start, so an
  // identifier must not contain one.
  preferences_.set(QueueKey(), join(queued_, ":"));
}

Task<> TutorialStarter::AsyncInitialize() {
  co_await seconds(restoreDelay);
  const std::string saved = preferences_.text(QueueKey());
  std::vector<std::string> interrupted;
  for (auto identifier : split(saved, ':')) interrupted.emplace_back(identifier);
  if (!saved.empty()) co_await Restore(std::move(interrupted));
  // Set last, because TutorialSequence waits for it: a new request would otherwise overwrite the
  // saved queue before it was dealt with.
  isInitialized_ = true;
}

Task<> TutorialStarter::Restore(std::vector<std::string> interrupted) {
  std::erase_if(interrupted, [this](const std::string& id) { return !tutorials_.IsPending(id); });
  // A tutorial that stops being pending during the wait counts as settled too, since its data may
  // never arrive.
  auto isSettled = [this](const std::string& id) { return loaded_.TutorialLoaded(id) || !tutorials_.IsPending(id); };
  CancelSource patience;
  patience.cancelAfter(restoreTimeOut);
  if (!co_await when([&] { return std::ranges::all_of(interrupted, isSettled); }, patience.token()).quietly()) {
    logger_.E("Timed out after 10 seconds while waiting for tutorial datas: {0}", {join(interrupted, ", ")});
    // Leaves the saved queue as it is; the next UpdatePrefs replaces it.
    co_return;
  }
  for (const std::string& id : interrupted)
    if (auto data = loaded_.GetTutorial(id); data && !data->continueAfterRelaunch)
      AutocompleteTutorial(id, marks_, signals_);
  co_await Save();
  // Requests are still held back and queued_ is empty, so this clears the saved list. That
  // includes tutorials with continueAfterRelaunch, which are neither completed nor started here.
  UpdatePrefs();
}

/// The device may forget a tutorial only when the save knows of its end: its trigger may never come again.
Task<> TutorialStarter::Save() {
  co_await world_.DataSaver().SaveDataToLocal({});
}

// Requests

bool TutorialStarter::IsSwitchedOff(const std::string& identifier) const {
  // Needs a session, a development build and a stored value of exactly 1; otherwise the tutorial
  // runs as usual.
  return session_ && session_->IsDevelopmentBuild() &&
         preferences_.integer(universe::ITutorialToggle::AutocompleteKey(identifier)) == 1;
}

bool TutorialStarter::Refuses(const std::string& identifier) const {
  // A duplicate of a waiting or running tutorial is turned away without a log entry.
  if (contains(queued_, identifier)) return true;
  if (tutorials_.IsPending(identifier)) return false;
  // Serves the message only: complete and invalid tutorials are both refused.
  const bool isValid = tutorials_.IsTutorialAddressValid(identifier);
  logger_.W("Attempted to start an {0} tutorial: {1}", {isValid ? "already complete" : "invalid", identifier});
  return true;
}

Task<TutorialStarter::Outcome> TutorialStarter::TutorialSequence(std::string identifier) {
  co_await when([this] { return isInitialized_ && loaded_.AllIncompleteTutorialsLoaded(); });
  // Checked after the wait, with no suspension before queued_ grows. Of two early requests for one
  // tutorial, the second to resume is therefore refused.
  if (Refuses(identifier)) co_return Outcome{};
  if (IsSwitchedOff(identifier)) {
    AutocompleteTutorial(identifier, marks_, signals_);
    co_return Outcome{true, true};
  }

  // Recorded before the turn begins, so that a session ending midway leaves the name for Restore.
  queued_.push_back(identifier);
  UpdatePrefs();
  co_await taskQueue_->Enqueue(std::bind_front(&TutorialStarter::StartTutorial, this), identifier);
  co_await Save();
  std::erase(queued_, identifier);
  UpdatePrefs();
  // The marks are asked because StartTutorial also returns normally when it skipped the tutorial.
  co_return Outcome{true, marks_.IsTutorialCompleted(identifier)};
}

// Turns

Task<> TutorialStarter::StartTutorial(CancelToken token, std::string identifier) {
  // Asked again at its turn, since the tutorial may have been completed and unloaded while it
  // waited.
  if (!loaded_.CanRunTutorial(identifier)) co_return;
  try {
    canvas_->SetUpCanvas(identifier);
    // This shared hold keeps the data alive even if completion removes the loading system's entry
    // during the run.
    auto data = loaded_.GetTutorial(identifier);
    signals_.fire(TutorialAboutToStartEvent{identifier});
    // Lives inside the try, so on a failure it is undone before the handler below runs.
    Running running(*this, data);
    co_await manager_.StartTutorial(token, data);
  } catch (const std::exception&) {
    logger_.E("The tutorial {0} has failed, and is left out", {identifier}, std::current_exception());
    AutocompleteTutorial(identifier, marks_, signals_);
  }
  // Reached after success and failure alike; the test covers a canvas that could not be made.
  if (canvas_) canvas_->Clear();
}

Task<> TutorialStarter::LoadCanvas() {
  try {
    canvas_ = loaded_.CreateAndGetCanvas().get<TutorialCanvas>();
  } catch (const std::exception&) {  // the queue would stop for good
    logger_.E("The tutorial canvas cannot be made", {}, std::current_exception());
  }
  co_return;
}

Task<> TutorialStarter::CleanCanvas() {
  // canvas_ is emptied at once while the old object lingers for 0.3 seconds, so a new sequence can
  // set its own canvas without touching the departing one.
  if (auto canvas = std::exchange(canvas_, nullptr)) canvas->object().destroyAfter(leavingSeconds);
  co_return;
}

}  // namespace ladle::world
