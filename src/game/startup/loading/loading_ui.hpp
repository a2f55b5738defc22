#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::inline startup {

class Splash;

/// The line that tells what is going on. It goes round its texts, one step with each stage, and follows the language.
class SplashLoadingBar final : public Component {
 public:
  void IncrementIndex();

 private:
  DESCRIBED(SplashLoadingBar);
  void created() override { ApplyIndex(); }
  void ApplyIndex();

  std::vector<std::string> statusKeys_;
  Ref<Label> statusText_;
  std::size_t index_ = 0;
};

/// The loading screen. Its scenery with the large pictures is a prefab that is only there while it is shown.
class LoadingUI final : public Component {
 public:
  /// At once.
  void Show();
  /// It fades away, and lets touches pass from now on.
  void Hide();
  void IncrementIndex();
  /// While any card lies on it, the logo makes room.
  void CountGuest(int change) { guests_ += change; }

 private:
  DESCRIBED(LoadingUI);
  void update() override;
  Task<> FadeAway(CancelToken token);

  std::string scenery_;
  Ref<Object> sceneryPlace_;
  Ref<SplashLoadingBar> loadingBar_;
  Ref<Splash> splash_;  // only at the first start of a run
  Ref<CanvasGroup> group_;
  float fadeSeconds_ = 0.25f;

  Prefabs* prefabs_ = nullptr;
  Ref<Object> shownScenery_;
  CancelSource fading_;
  int guests_ = 0;
  float room_ = 0;  // how much of it has been made, 0 to 1
  WANTS(LoadingUI, prefabs_);
};

/// Lies on a card that stands on the loading screen.
class LoadingScreenGuest final : public Component {
 public:
  INJECT(LoadingScreenGuest, (Stage & stage));

 private:
  DESCRIBED(LoadingScreenGuest);
  void enabled() override { Tell(1); }
  void disabled() override { Tell(-1); }
  void Tell(int change);

  Ref<LoadingUI> screen_;
};

/// Shows the content's version and the program's, once the first is settled.
class VersionInfoView final : public Component {
  DESCRIBED(VersionInfoView);
  void created() override;
  void UpdateText(const std::string& version);

  Ref<Label> versionText_;
  SessionInfo* sessionInfo_ = nullptr;
  const Device* device_ = nullptr;
  Subscription following_;
  WANTS(VersionInfoView, sessionInfo_, device_);
};

}  // namespace ladle::inline startup
