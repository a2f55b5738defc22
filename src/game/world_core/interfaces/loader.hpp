#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ladle::inline startup {

/// The account of one load. Loaders claim their units before it begins, and log them as they are done.
class LoadProgress {
 public:
  explicit LoadProgress(std::function<void()> advanceStatus = {}) : advanceStatus_(std::move(advanceStatus)) {}

  /// Has no effect once the load has begun.
  void Claim(int amount) { claimedUnits_ += canClaim_ ? amount : 0; }
  void DisableClaimingPeriod() { canClaim_ = false; }
  void Log(int amount) { loggedUnits_ += amount; }
  /// For developers; players read the screen's status.
  void SetMessage(std::string message) { message_ = std::move(message); }
  /// The screen shows its next status.
  void IncrementUIIndex() const {
    if (advanceStatus_) advanceStatus_();
  }

  const std::string& Message() const { return message_; }

 private:
  std::function<void()> advanceStatus_;
  int claimedUnits_ = 0, loggedUnits_ = 0;
  bool canClaim_ = true;
  std::string message_ = "Preparing to load";
};

/// A node in the tree of those who take part in a load.
class ILoader {
 public:
  virtual ~ILoader() = default;
  /// Not called for a root that comes while another load is under way: begin with a progress of your own.
  virtual void InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) = 0;
  virtual std::vector<ILoader*> GetChildren() { return {}; }
};

/// The one loading screen, which outlives sessions.
class ILoadingUISystem {
 public:
  enum class KeepUIOpen : bool { No, Yes };

  virtual ~ILoadingUISystem() = default;
  /// Lets the whole tree claim, parents first, and shows the screen with its next status. While a load is under way,
  /// the new root is ignored.
  virtual void StartLoading(ILoader& rootLoader) = 0;
  /// A screen that stays open serves the next load.
  virtual void CompleteLoading(KeepUIOpen keepUIOpen) = 0;
};

/// Watches the time from the start's first step to the end of the first world's load.
class IInitializationTimeoutLogSender {
 public:
  virtual ~IInitializationTimeoutLogSender() = default;
  virtual void InitializationStarted() = 0;
  virtual void InitializationEnded() = 0;
};

struct DummyInitializationTimeoutLogSender final : IInitializationTimeoutLogSender {
  void InitializationStarted() override {}
  void InitializationEnded() override {}
};

}  // namespace ladle::inline startup
