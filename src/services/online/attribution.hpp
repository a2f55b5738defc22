#pragma once
#include <functional>
#include <string>
#include <vector>

namespace ladle::zeph::inline analytics {

/// Tells whoever brought the player here what became of him.
class IAttributionManager {
 public:
  virtual ~IAttributionManager() = default;
  /// Once a session; goes on by itself.
  virtual void StartAttribution(std::string userId) = 0;
  virtual void SendAttributionEvent(const std::string& token) = 0;
};

/// Stands in for it: sends nothing, and remembers.
class LocalAttribution final : public IAttributionManager {
 public:
  const std::vector<std::string>& sent() const { return sent_; }
  void StartAttribution(std::string) override {}
  void SendAttributionEvent(const std::string& token) override { sent_.push_back(token); }

 private:
  std::vector<std::string> sent_;
};

}  // namespace ladle::zeph::inline analytics
