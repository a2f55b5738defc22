// A release that was published with mistakes in it: what is broken is missing, and the restaurant goes on.
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace testing;

namespace {

/// One member of a file of the game's own, told by the names that lead to it.
struct Place {
  const char* file;
  std::vector<const char*> names;
};

/// Content in which the members are another thing, or, given null, are gone.
struct Spoilt : TemporaryFolder {
  void spoil(const Place& place, const JsonNode& with) {
    Content own(assetFolders());
    JsonNode document = *own.document(place.file);
    JsonNode* above = &document;
    for (std::size_t i = 0; i + 1 < place.names.size(); ++i) above = above->find(place.names[i]);
    ASSERT_TRUE(above && above->find(place.names.back())) << place.file;
    with.isNull() ? above->remove(place.names.back()) : void(above->set(place.names.back(), with));
    write(place.file, toJson(document));
  }
};

TEST(MistakesInContent, EndNoGame) {
  Spoilt content;
  content.spoil(
      {"prefabs/people/person.json", {"children", "Body", "children", "Head", "children", "Hat", "components"}}, {});
  content.spoil({"prefabs/people/boosted-cook.json", {"components", "BehaviourAgent"}}, {});
  content.spoil({"screens/parts/flight-element.json", {"components", "FlightElement", "image"}}, {});
  content.spoil({"prefabs/furniture/table.json", {"children"}},
                JsonNode::list().add(JsonNode::object()).add(JsonNode::object()));
  RunningGame game({.content = {content.path()}});
  const zeph::BigNum money = game.Balance("SC");
  game.Do("run 120");
  EXPECT_GT(game.Balance("SC"), money) << "guests come, eat and pay";
  EXPECT_THAT(game.TakeFaults(),
              IsSupersetOf({HasSubstr("MeshView"), HasSubstr("BehaviourAgent"), HasSubstr("image_")}));
}

}  // namespace
