#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class TutorialContextAccessor;
}

inline namespace tutorials {

class ITutorialDataAccess;
class TutorialCanvas;
struct TutorialData;
class TutorialDataLoadingSystem;

/// Starts all of a world's tutorials, one after another on one canvas. The device remembers those that wait or run:
/// when the game ends meanwhile, the next start counts them as complete, unless they `continueAfterRelaunch`.
/// One whose graph is broken counts as complete too.
class TutorialStarter final : public Lifetime, public IInitializable {
 public:
  struct Outcome {
    bool taken = false;  // else it is queued or complete already, or none of this world
    bool completed = false;
    bool operator==(const Outcome&) const = default;
  };
  static constexpr std::string_view QueueKeyBase = "TutorialQueueKey";

  INJECTED(TutorialStarter,
           (TutorialContextAccessor & tutorials, ITutorialDataAccess& marks, TutorialDataLoadingSystem& loaded,
            ITutorialManager& manager, Owned<zeph::AsyncTaskQueue> queue, zeph::IAdManager& ads,
            universe::IWorldManager& world, Preferences& preferences, const SessionInfo* session, SignalBus& signals,
            zeph::IZephLogger& logger));
  ~TutorialStarter() override;

  void Initialize() override { AsyncInitialize().forget(); }

  /// Ends when the tutorial has had its turn, or is refused.
  Task<Outcome> TutorialSequence(std::string identifier);
  bool TutorialInProgress() const { return bool(active_); }
  const TutorialData* ActiveTutorial() const { return active_.get(); }
  /// A developer has chosen not to play it: asking for it completes it.
  bool IsSwitchedOff(const std::string& identifier) const;
  std::string QueueKey() const;

 private:
  class Running;
  Task<> AsyncInitialize();
  Task<> Restore(std::vector<std::string> interrupted);
  bool Refuses(const std::string& identifier) const;
  Task<> StartTutorial(CancelToken token, std::string identifier);
  Task<> LoadCanvas();
  Task<> CleanCanvas();
  Task<> Save();
  void UpdatePrefs();

  TutorialContextAccessor& tutorials_;
  ITutorialDataAccess& marks_;
  TutorialDataLoadingSystem& loaded_;
  ITutorialManager& manager_;
  Owned<zeph::AsyncTaskQueue> taskQueue_;
  zeph::IAdManager& ads_;
  universe::IWorldManager& world_;
  Preferences& preferences_;
  const SessionInfo* session_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;

  bool isInitialized_ = false;
  std::vector<std::string> queued_;  // with the one that runs
  std::shared_ptr<const TutorialData> active_;
  Ref<TutorialCanvas> canvas_;
};

}  // namespace tutorials

}  // namespace ladle::world
