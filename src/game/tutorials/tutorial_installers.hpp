#pragma once
#include "engine/scene/scene_installer.hpp"
#include "game/data/forward.hpp"
#include "game/data/tutorial_trigger_data.hpp"

namespace ladle::world::inline installers {

/// How far the player has got with the tutorials.
class TutorialStateInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(TutorialStateInstaller);
};

/// What tutorials do to a restaurant. A world that has some lists its trigger data here; without any, all is open.
class TutorialInstaller final : public SceneInstaller {
 public:
  INJECT(TutorialInstaller, (const EconomicData& economicData, const PersistentStateData& state));
  void Install(Container& container) override;

  std::vector<TutorialTriggerData> triggerDataList;

 private:
  DESCRIBED(TutorialInstaller);
  /// The one with which the save began, or else the one that the content names, or else the first.
  TutorialTriggerData ChosenTriggerData() const;

  std::string wanted_;
  TutorialTriggerData chosen_;
};

}  // namespace ladle::world::inline installers
