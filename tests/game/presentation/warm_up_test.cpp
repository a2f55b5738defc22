#include "app/host/warm_up.hpp"

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/paint/painter.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/presentation/screens_game.hpp"

using namespace ladle;

namespace {

/// Where the atlas would put the next thing: it has been given nothing in between if two of these are neighbours.
glm::vec4 nextPlace(Atlas& atlas) {
  return atlas.add(Picture({2, 2})).outlinePart;
}

TEST(WarmUp, LeavesNothingToMakeWhenAScreenOpensInAnyLanguage) {
  ScreensGame game({{"Truck", Framed("popup", R"("PlainScreen": {})", R"("Hoard": {"components": {
    "Rectangle": {}, "ImageView": {"picture": "drawings/hoards/gems-5.png"}}})")}});
  Host& host = game.driver().host();
  Painter painter(host.atlas(), host.icons());
  WarmUp warmUp(host);
  for (std::string locale : {"en", "de"}) {
    game.Get<StringTables>().select(locale);
    for (; !warmUp.isDone(); host.loop().frame())
      while (warmUp.step()) continue;
    EXPECT_FALSE(game.On<ImageView>("Truck/Hoard").lacksItsPicture());

    glm::vec4 before = nextPlace(host.atlas());
    for (std::string screen : {"ProductLine", "Truck"}) {
      game.Do("open " + screen);
      game.Do("run 1");
      host.interface().paint(painter);
    }
    glm::vec4 after = nextPlace(host.atlas());
    if (after.x == 0) after.x = before.z + 1;  // the row was full
    EXPECT_EQ(after.x, before.z + 1) << locale;
  }
}

}  // namespace
