// He gives each dirty spot its cheapest clean look as soon as he has the tokens.
#include "app/player/player.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

using namespace world;

struct Plan {
  DecorationSpotIndicatorUI* marker;
  std::string button;  // in the footer
};

std::optional<Plan> nextPlan(Player& player) {
  auto& decorations = player.get<DecorationAccessor>();
  const bool areOnSale = !player.get<const IClosingWorld>().IsClosing();
  for (auto* marker : player.get<DecorationSpotUIManager>().Spots()) {
    const SkinCluster& spot = marker->FooterData().ClusterData();
    if (!decorations.IsDecorationSpotUnlocked(spot.clusterID) || !decorations.GetDecorationSkinIsDirty(spot)) continue;
    int cell = -1;
    for (const SkinData& skin : spot.skins) {
      cell += skin.showInUI;
      if (!skin.showInUI || skin.isDirty) continue;
      if (decorations.IsDecorationUnlocked(skin.skinID)) return Plan{marker, toText(cell) + "/Select"};
      if (areOnSale && !decorations.IsGiftOnly(skin.skinID) && decorations.CanAffordDecoration(skin.skinID))
        return Plan{marker, toText(cell) + "/Buy"};
    }
  }
  return {};
}

void switchMode(Player& player, const std::string& button) {
  player.tap(button);
  player.expect("the paint to pass", [&] { return !player.shown("InGame/Decoration/Blocker"); }, 3);
}

class EntersDecorationMode final : public Habit {
  bool act(Player& player) override {
    const std::string button = "InGame/Sides/Corner/Decoration";
    if (!nextPlan(player) || !player.canTap(button)) return false;
    switchMode(player, button);
    return true;
  }
};

/// However he has come into the mode, he does what there is to do, and leaves.
class Decorates final : public Habit {
  bool act(Player& player) override {
    if (!player.get<DecorationModeUIManager>().Visibility() || player.uppermost()) return false;
    const std::string done = "InGame/Decoration/Tools/Mode/Done";
    if (player.get<DecorationModeUIManager>().FocusChangeLockedByTutorial || !player.canTap(done))
      player.wait(0.5);
    else if (auto plan = nextPlan(player))
      follow(player, *plan);
    else
      switchMode(player, done);
    return true;
  }

  static void follow(Player& player, const Plan& plan) {
    const std::string spot = plan.marker->ClusterId();
    Object& pin = *plan.marker->object().find("Sign/Pop/Hop/Marker");
    player.expect("the marker of " + spot, [&] { return pin.isActive(); });
    player.wait(0.4);
    player.tapInTheWorld(pin);
    player.tap("decorationFooterUI/Panel/Body/" + plan.button);
    player.expect("the markers to return", [&] { return !player.get<DecorationModeUIManager>().Focus(); }, 3);
    player.noteDone("decorated " + spot);
  }
};

const Learned<EntersDecorationMode> entering{"decoration mode", Turn::Chore};
const Learned<Decorates> decorating{"decorating", Turn::Answer};

}  // namespace
}  // namespace ladle::player
