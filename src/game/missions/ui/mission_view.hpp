#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/missions/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {
class Gauge;
}

namespace ladle::world::inline ui {

class CurrencyRewardVisualizer;

/// Shows a mission, and follows its progress and the language. The cards and the popup each have one, whose prefab
/// names the parts that it has.
class MissionView final : public Component {
 public:
  void Show(std::shared_ptr<MissionAccessor> mission);
  /// Lets go of the mission, and leaves its picture alone.
  void Release();
  /// None after Release().
  const std::shared_ptr<MissionAccessor>& Mission() const { return mission_; }
  /// Told when that happens before the player's eyes.
  Event<>& GoalAchieved() { return goalAchieved_; }

 private:
  DESCRIBED(MissionView);
  void ShowWords();
  void ShowProgress(double seconds);
  void ShowProgressText();
  void ShowGoal();

  std::vector<Ref<zeph::AssetIcon>> missionIcons_;
  std::vector<Ref<Label>> missionTexts_;
  Ref<Label> detailedDescription_, progressText_;
  std::string unlockString_;  // stands for the numbers of a mission that unlocks something, if it is given
  int unitFontSize_ = 0;      // of the word beside the numbers; 0 leaves it out
  Ref<Gauge> fillBar_;
  Ref<CurrencyRewardVisualizer> rewardVisualiser_;
  std::string rewardPrefix_;
  Ref<Object> goButton_;
  std::vector<Ref<Object>> beforeGoal_, atGoal_;  // are there only then

  zeph::LocalizationUtils* texts_ = nullptr;
  std::shared_ptr<MissionAccessor> mission_;
  Event<> goalAchieved_;
  Subscriptions following_;
  WANTS(MissionView, texts_);
};

}  // namespace ladle::world::inline ui
