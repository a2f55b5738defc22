// He taps where the hand points. With tutorials=patient he also begins nothing of his own while one is about to speak;
// with tutorials=hasty he does, and is often ahead of it.
#include <glm/geometric.hpp>

#include "app/player/player.hpp"
#include "game/tutorials/framework/dialogue_manager.hpp"
#include "game/tutorials/framework/pointer_manager.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/tutorials/tutorial_dependent_system_handler.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "kernel/clock.hpp"

namespace ladle::player {
namespace {

using namespace world;

class FollowsTheHand final : public Habit {
  bool act(Player& player) override {
    constexpr double longestLesson = 120, longestPause = 5;
    const auto& manager = player.get<ITutorialManager>();
    if (!manager.ActiveTutorialExists()) return false;
    const std::string name = player.get<TutorialStarter>().ActiveTutorial()->identifier;
    double lastHeard = player.now();
    for (const double end = player.now() + longestLesson; manager.ActiveTutorialExists();) {
      if (player.now() > end) player.giveUp(name + " does not go on");
      const std::optional<glm::vec2> before = pointedAt(player);
      player.wait(0.3);
      const std::optional<glm::vec2> place = pointedAt(player);
      if (place && before && glm::distance(*place, *before) < 0.01f) {
        player.noteDone(name + ": follows the hand");
        player.tapAt(*place);
      } else if (isAskedToGoOn(player)) {
        player.noteDone(name + ": listens");
        player.tapAt({0.5, 0.5});
      } else {
        // What it has nothing to say about is in its way, and another habit closes it.
        if (player.uppermost() && player.now() > lastHeard + longestPause) return false;
        continue;
      }
      lastHeard = player.now();
    }
    return true;
  }

  /// In shares of the screen.
  static std::optional<glm::vec2> pointedAt(const Player& player) {
    const auto& hand = player.get<UIPointerManager::UIPointerManagerWrapper>().realInstance;
    if (!hand || !hand->Target()) return {};
    return hand->Target()->middle() / player.get<Stage>().screen();
  }

  static bool isAskedToGoOn(const Player& player) {
    const auto& dialogue = player.get<DialogueManager::DialogueManagerWrapper>().RealInstance;
    return dialogue && dialogue->WaitsForClick();
  }
};

class AwaitsTheLesson final : public Habit {
 public:
  explicit AwaitsTheLesson(Player& player)
      : isPatient_(player.choice("tutorials", {"patient", "hasty"}) == "patient") {}

 private:
  bool act(Player& player) override {
    constexpr double firstLook = 2;  // no tutorial begins in a world's first second
    if (!isPatient_ || !player.get<TutorialDependentSystemHandler>().TutorialsEnabled()) return false;
    if (!player.get<TutorialStarter>().TutorialInProgress() && player.get<Clock>().time() > firstLook) return false;
    player.wait(0.4);
    return true;
  }

  const bool isPatient_;
};

const Learned<FollowsTheHand> following{"tutorials", Turn::Urgent};
const Learned<AwaitsTheLesson> awaiting{"awaiting a tutorial", Turn::Chore};

}  // namespace
}  // namespace ladle::player
