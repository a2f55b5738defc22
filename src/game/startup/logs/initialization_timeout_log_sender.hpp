#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::inline startup {

/// Sends the last logs of a start that has taken two minutes in the foreground, once for each installation. A
/// component, so that it hears when the player leaves.
class QuorInitializationTimeoutLogSender final : public Component, public IInitializationTimeoutLogSender {
 public:
  void InitializationStarted() override;
  void InitializationEnded() override { watch_.cancel(); }

 private:
  void paused(bool isPaused) override { isPaused_ = isPaused; }
  Task<> Watch(CancelToken token);
  Task<> SendLogs(CancelToken token);

  zeph::IZephLogger* logger_ = nullptr;
  zeph::IZephLogSender* logSender_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  Preferences* preferences_ = nullptr;
  const Device* device_ = nullptr;
  CancelSource watch_;
  bool isPaused_ = false, sendingLogs_ = false;
  WANTS(QuorInitializationTimeoutLogSender, logger_, logSender_, authentication_, preferences_, device_);
};

}  // namespace ladle::inline startup
