#include <gmock/gmock.h>

#include "support/running_game.hpp"

namespace ladle {
namespace {

TEST(KitParts, NoTextIsCutNoTouchAreaSmallAndNoDrawingMissing) {
  RunningGame game;
  TemporaryFolder pictures;
  for (std::string sheet : {"parts", "drawings"}) {
    JsonNode shown = game.Do("show screens/kit/samples/" + sheet + ".json " + (pictures.path() / "sheet.png").string());
    EXPECT_EQ(toJson(shown["faults"]), "[]") << sheet;
  }
}

}  // namespace
}  // namespace ladle
