#pragma once
#include <set>
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/advertising/ad_service.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Stands in for it, and advertises the game's own kitchen. The reward comes when an advertisement is closed after its
/// time, so that the player sees it arrive.
class LocalAdService final : public Lifetime, public AdService {
 public:
  struct Line : ServiceLine {
    bool hasNone = false;      // no load finds one
    bool failsToShow = false;  // those that are loaded cannot be shown
    float seconds = 5;         // until the reward is earned
    DESCRIBED(Line);
  };

  INJECTED(LocalAdService, (const Device& device, Prefabs& prefabs, Stage& stage))
      : device_(device), prefabs_(prefabs), stage_(stage) {}

  Line& line() { return line_; }

  void initialize(std::string, std::string) override { start().forget(); }
  Event<>& initialized() override { return initialized_; }
  void setHasUserConsent(bool) override {}

  void load(AdKind kind, std::string unit) override { fetch(kind, std::move(unit)).forget(); }
  bool isReady(AdKind kind, const std::string& unit) const override;
  void show(AdKind kind, std::string unit) override { present(kind, std::move(unit)).forget(); }
  Events& events(AdKind kind) override { return kind == AdKind::Rewarded ? rewarded_ : interstitial_; }

 private:
  Task<> start();
  Task<> fetch(AdKind kind, std::string unit);
  Task<> present(AdKind kind, std::string unit);
  /// The line's time passes; a silent one answers when it is silent no more.
  Task<> answer();

  const Device& device_;
  Prefabs& prefabs_;
  Stage& stage_;
  Line line_;
  Event<> initialized_;
  Events rewarded_, interstitial_;
  std::set<std::pair<AdKind, std::string>> loaded_;
  Ref<Object> screen_;
};

}  // namespace ladle
