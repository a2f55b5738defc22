#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/tutorial_toggle.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle {
class Toggle;
}

namespace ladle::universe {

/// One tutorial's switch. On: it is played.
class TutorialToggleEntry final : public Component {
 public:
  void StartToggle(const std::string& identifier);
  void Switch(bool isOn);

 private:
  DESCRIBED(TutorialToggleEntry);
  void Keep();

  Ref<Label> textField_;
  Ref<Toggle> toggle_;
  Preferences* preferences_ = nullptr;
  std::string key_;
  Subscription changes_;
  WANTS(TutorialToggleEntry, preferences_);
};

/// The panel of the ITutorialToggle. The choice is kept in the preferences, where the tutorials find it.
class TutorialToggleUI final : public SceneInstaller, public ITutorialToggle {
 public:
  INJECT(TutorialToggleUI, (Prefabs & prefabs, const SessionInfo& session));
  /// Only in development builds that play tutorials.
  void Install(Container& container) override;

  /// Its preference is 1 for a tutorial that is to be completed at once.
  static std::string GetKey(const std::string& tutorial) { return ITutorialToggle::AutocompleteKey(tutorial); }

  /// Does not ask about a world without tutorials.
  Task<> Begin(std::string worldIdentifier, std::vector<std::string> tutorials) override;
  void ContinuePressed() { Completion<>(chosen_).set(); }
  void SwitchAll(bool value);

 private:
  DESCRIBED(TutorialToggleUI);

  std::string entry_;
  Ref<Object> parent_;
  Ref<Label> worldName_;
  Prefabs* prefabs_ = nullptr;
  bool isWanted_ = false;
  std::vector<Ref<TutorialToggleEntry>> entries_;
  Completion<> chosen_;
};

}  // namespace ladle::universe
