#include <gmock/gmock.h>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/text.hpp"
#include "own_missions.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct MissionsInTheGame : testing::Test {
  MissionContent content;
};

std::vector<std::string> Missions(RunningGame& game) {
  std::vector<std::string> lines;
  const JsonNode answer = game.Do("console missions");
  for (auto& line : answer["lines"].items()) lines.emplace_back(line.text());
  return lines;
}

}  // namespace

TEST_F(MissionsInTheGame, BeginWithTheSalad) {
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::On});
  EXPECT_THAT(Missions(game), ElementsAre("not enabled"));
  game.Do("console add-gold 100000");
  for (std::string thing : {"product-line PL2", "recipe soup", "product lettuce", "recipe salad"})
    game.Do("console purchase-" + thing);
  game.Do("run 1");
  game.Restart(120);
  EXPECT_THAT(Missions(game),
              ElementsAre("group 0, 0 of " + toText(allMissions) + " completed", "0 open 0/10 Serve 10 guests",
                          HasSubstr("1 open 1/5 Get"), HasSubstr("2 open 0/1 Unlock")));
}

TEST_F(MissionsInTheGame, RealGuestsCountAndAClaimOutlastsARestart) {
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  for (int minute = 0; minute < 10 && Missions(game).at(1).starts_with("0 open"); ++minute) game.Do("run 60");
  game.Restart();
  game.Do("console claim-mission 0");
  game.Restart();
  game.Refused("console claim-mission 0");
  EXPECT_EQ(Missions(game).at(1), "0 claimed 10/10 Serve 10 guests");
  EXPECT_EQ(game.Balance("STAR"), 1);

  const zeph::BigNum gems = game.Balance("HC");
  game.Do("console skip-missions 2");
  for (int start = 0; start < 2; ++start) {
    game.Restart();
    EXPECT_EQ(game.Balance("HC"), gems + 10);
  }
}

TEST_F(MissionsInTheGame, AllHaveTextsInEachLanguage) {
  for (std::string locale : {"de", "ja"}) {
    RunningGame game({.locale = locale, .tutorials = Tutorials::Off});
    const int all = game.Get<MissionSystemAccessor>().TotalNumOfOverridenMissions();
    for (int completed = 0; completed < all; ++completed) {
      const int group = game.Get<MissionGroupContextAccessor>().GetActiveGroup();
      auto& missions = game.Get<MissionContextAccessor>();
      for (int slot = 0; missions.IsMissionValid(group, slot); ++slot) {
        auto mission = missions.Get(group, slot);
        const std::string texts =
            mission->GenerateMissionText() + mission->GenerateDetailedMissionDescription() + mission->GetSliderIcon();
        EXPECT_EQ(texts.find_first_of("[{"), texts.npos) << texts;
        EXPECT_NE(mission->GetMissionIconAddress(), "");
      }
      game.Do("console skip-missions 1");
    }
  }
}

TEST_F(MissionsInTheGame, TheChestComesWithTheLastOneAndPaysOnce) {
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  game.Do("console skip-missions " + toText(allMissions - 1));
  game.Restart();
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 1");
  EXPECT_FALSE(game.Sees("Chest/Open"));
  game.Do("console skip-missions 1");
  game.Do("run 1");
  const zeph::BigNum gems = game.Balance("HC");
  game.Tap("Chest/Open");
  EXPECT_FALSE(game.Sees("Chest/Open"));
  game.Restart();
  game.Do("run 1");
  EXPECT_FALSE(game.Sees("Chest/Open"));
  EXPECT_EQ(game.Balance("HC"), gems + 50);
}

TEST_F(MissionsInTheGame, GoSellsNoLineOutOfItsOrderOrBelowItsLevel) {
  RunningGame game({.tutorials = Tutorials::Off});
  auto& lines = game.Get<ProductLineContextAccessor>();
  auto goToTheThird = [&] {
    game.Get<MissionGoToSystem>().GoToProduct(lines.Get(2)->ProducedProducts().front());
    game.Do("run 1");
  };
  game.Do("console add-gold 100000");
  goToTheThird();
  game.Tap("Body/Unlock");
  game.Do("run 2");
  EXPECT_TRUE(lines.Get(1)->IsUnlocked());
  goToTheThird();
  EXPECT_FALSE(game.Shows("Body/Unlock"));
  EXPECT_THAT(game.Text("Body/Level"), HasSubstr("level 3"));
  EXPECT_THAT(game.TakeFaults(), testing::IsEmpty());
}

TEST_F(MissionsInTheGame, GoLeadsToWhereTheyAreDone) {
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::Off});
  auto& canvases = game.Get<IUICanvasManager>();
  auto go = [&](int slot) {
    const JsonNode answer = game.Do("console go-to-mission " + std::to_string(slot));
    game.Do("run 1");
    return std::string(answer["lines"].items()[0].text());
  };
  auto follows = [&](const char* key) {
    return game.Get<CameraManager>().IsCameraFollowing(zeph::Registrator::Get(key)->object());
  };
  game.Do("run 1");
  EXPECT_EQ(go(0), "Recipe");
  EXPECT_EQ(go(2), "Product");
  EXPECT_TRUE(canvases.IsCanvasOpen("Unlock")) << "potatoes grow in the garden";
  EXPECT_TRUE(follows("productLinePosition1"));

  game.Do("console start-timer PL2@0 600");
  go(2);
  EXPECT_FALSE(canvases.IsAnyPopupOpen());
  EXPECT_TRUE(follows("productLinePosition1"));
  game.Do("drag 300 700 600 700 0.3");
  EXPECT_FALSE(follows("productLinePosition1")) << "the player has the camera back";

  game.Get<MissionGoToSystem>().GoToProduct("dough");
  EXPECT_TRUE(canvases.IsCanvasOpen("ProductLine"));
  game.Do("console skip-missions 6");
  EXPECT_EQ(go(0), "WorldRegistrator");
  EXPECT_FALSE(canvases.IsAnyPopupOpen());
  EXPECT_TRUE(follows("tables"));
}
