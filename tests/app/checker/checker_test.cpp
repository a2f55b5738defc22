/*
 * Tests the content checker on the game's own assets, first as they are and then with faults
 * planted on purpose. For data, faultsAfter reads the typed blocks, spoils them in memory, writes
 * them to a temporary folder and checks the world again. For screens, animations and texts, small
 * faulty files are written by hand and the complete list of faults is compared. In both ways the
 * temporary folder is put in front of the asset folders, so its files are found first.
 */
#include "app/checker/checker.hpp"

#include <functional>

#include <gmock/gmock.h>

#include "app/checker/rules.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/class.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::Contains;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace {

/// The game's own blocks, to be spoiled.
struct Blocks {
  EconomicData ec;
  PersistentStateData in;
  VisualData vi;
  MissionData mi;
  UniverseData un;
  PersistentUniverseStateData unin;

  // The blocks have different types, so the visitor must be generic. The names are paths below the
  // data folder without their ending, which lets the same walk serve for reading and for writing.
  template <class Visit>
  void each(Visit visit) {
    visit(ec, "USWorld/ec"), visit(in, "USWorld/in"), visit(vi, "USWorld/vi"), visit(mi, "USWorld/mi");
    visit(un, "Universe/un"), visit(unin, "Universe/unin");
  }
};

// Returned by reference, so that a case can change the missions in place.
std::vector<PremadeMission>& finals(Blocks& blocks) {
  return blocks.mi.missionSystemSettings.finalMissions;
}

// The identifier must be in the list, since the result of the search is dereferenced without a
// look at the end. The item comes back by reference and can be spoiled directly.
template <class Item>
Item& named(const char* identifier, std::vector<Item>& items) {
  return *std::ranges::find(items, identifier, &Item::identifier);
}

// Reads all blocks afresh, lets spoil change them and gives back what the checker has to say. As
// each call begins with the unspoiled assets, no case can influence the next.
std::vector<std::string> faultsAfter(const std::function<void(Blocks&)>& spoil) {
  auto folders = assetFolders();
  Content whole(folders);
  Blocks blocks;
  blocks.each([&](auto& block, const std::string& name) {
    // Nothing may come back from reading the originals, otherwise a later fault could stem from
    // the reading and not from spoil.
    EXPECT_THAT(fromJson(block, *whole.document("data/" + name + ".json")), IsEmpty());
  });
  spoil(blocks);
  TemporaryFolder folder;
  // All six blocks are written, not just the spoiled one, because spoil may touch any of them and
  // does not say which.
  blocks.each([&](auto& block, const std::string& name) {
    folder.write("data/" + name + ".json", toJson(block, JsonStyle::Pretty));
  });
  // In first place the spoiled copies hide the originals of the same name, while everything else
  // still comes from the assets.
  folders.insert(folders.begin(), folder.path());
  Content content(folders);
  Rules rules(content);
  // The universe is checked first, as its result is an argument for the check of the world. Both
  // report into the same rules, so one list holds the faults of either.
  checkWorld(rules, "USWorld", checkUniverse(rules));
  return rules.faults();
}

}  // namespace

// The screen test below depends on this too: it compares complete lists, so a fault in the assets
// themselves would turn up there as an unexpected one.
TEST(Checker, FindsTheGameSound) {
  EXPECT_THAT(checkContent(assetFolders()), IsEmpty());
}

TEST(Checker, NamesFileLineAndRule) {
  // Reading and writing without any change must bring no fault. Only then can the faults below be
  // put down to the spoiling.
  EXPECT_THAT(faultsAfter([](Blocks&) {}), IsEmpty());
  struct Case {
    const char* fault;
    std::function<void(Blocks&)> spoil;
  };
  // Each pattern starts with the name of the block's file, without folder or ending, followed by a
  // piece of the message. The file is the one that gets the blame, which need not be the one that
  // was changed: shortening the levels of cake in ec is a fault of the mission in mi that asks for
  // more.
  const Case cases[] = {
      {"ec.*must not contain.*", [](Blocks& b) { b.ec.products[0].identifier = "bun@1"; }},
      {"ec.*second bun.*", [](Blocks& b) { b.ec.products[1].identifier = "bun"; }},
      {"ec.*from the second on.*", [](Blocks& b) { b.ec.rewards.levelRewards.emplace_back(); }},
      {"ec.*given in minutes.*", [](Blocks& b) { b.ec.boostsConfig.revenueBoostMaxDuration = 7200; }},
      {"ec.*wheel has 4.*", [](Blocks& b) { b.ec.boostsConfig.productSaleBoostAmount = 1; }},
      {"ec.*decorationFooterUI.*", [](Blocks& b) { b.ec.canvasUIsData.decorationFooterUIData.identifier = "Footer"; }},
      {"un.*record of SC.*", [](Blocks& b) { b.un.shopFreeItemDatas.freeItemDatas.pop_back(); }},
      {"ec.*prices are in SC here, not HC.*", [](Blocks& b) { b.ec.recipes[1].unlockPrice = {"HC", 5}; }},
      {"ec.*price that grows.*", [](Blocks& b) { b.ec.recipes[1].upgradeFunction.currencyIdentifier = "HC"; }},
      {"ec.*currencies must list \"XP\".*", [](Blocks& b) { b.ec.currencies = {"SC", "STAR"}; }},
      {"ec.*levelThresholds begin with 0.*", [](Blocks& b) { b.ec.levelThresholds[0] = 1; }},
      {"ec.*starLevelThresholds begin with 0.*", [](Blocks& b) { b.ec.starLevelThresholds[0] = 5; }},
      {"ec.*each level .* has one reward.*", [](Blocks& b) { b.ec.rewards.levelRewards.pop_back(); }},
      {"ec.*bun comes with its line.*", [](Blocks& b) { b.ec.products[0].unlockTime.hours = 1; }},
      {"ec.*a shelf holds 32.*", [](Blocks& b) { b.ec.products[0].stockByThreshold.back() = 33; }},
      {"ec.*this one is PL2.*", [](Blocks& b) { b.ec.productLines[1].identifier = "garden"; }},
      {"ec.*potato needs lettuce.*",
       [](Blocks& b) { named("potato", b.ec.products).productDependencyForUnlock = {"tomato"}; }},
      {"vi.*egg has .* up to 2.*",
       [](Blocks& b) { named("egg", b.vi.productVisualData).menuIconAddresses.pop_back(); }},
      {"ec.*thresholds are all levels.*", [](Blocks& b) { b.ec.products[0].thresholds.back() = 50; }},
      {"ec.*for every level.*", [](Blocks& b) { b.ec.products[0].stockByThreshold.pop_back(); }},
      {"ec.*exactly one product line.*", [](Blocks& b) { b.ec.productLines[0].producedProducts.pop_back(); }},
      {"ec.*5 are needed.*", [](Blocks& b) { b.ec.recipes.resize(4); }},
      {"ec.*one entry per threshold.*", [](Blocks& b) { b.ec.recipes[0].currencyRewardByThreshold.pop_back(); }},
      {"ec.*\"ham\" is no ingredient.*", [](Blocks& b) { b.ec.recipes[0].ingredientProducts[0] = {"ham", 1}; }},
      {"ec.*tables have a price, a level and a time.*", [](Blocks& b) { b.ec.tables.unlockTimes.pop_back(); }},
      {"ec.*spawnPerMinByLevel is above 0.*", [](Blocks& b) { b.ec.customers.spawnPerMinByLevel[2] = 0; }},
      {"ec.*rise to a satisfaction of 1.*",
       [](Blocks& b) { b.ec.customerSatisfactionData.customerSpawnSpeedCoefficients.Remove(1); }},
      {"ec.*three bands.*",
       [](Blocks& b) { b.ec.customerSatisfactionData.customerSpawnSpeedCoefficients = {{1.f, 1.f}}; }},
      {"ec.*stock boost brings something.*", [](Blocks& b) { b.ec.boostsConfig.stockBoostMinAmount = 0; }},
      {"ec.*stays away 60 seconds.*", [](Blocks& b) { b.ec.inspectorEconomicData.spawnFrequency = 10; }},
      {"ec.*60 minutes at most.*", [](Blocks& b) { b.ec.restaurantMouseEconomicData.spawnFrequency = 300; }},
      {"in.*there is no ham.*", [](Blocks& b) { b.in.persistentProductData.Add({"ham"}); }},
      {"in.*the first product line.*", [](Blocks& b) { b.in.persistentRecipeData[0].isUnlocked = false; }},
      {"in.*a flag for every table.*", [](Blocks& b) { b.in.persistentTablesData.isUnlocked.pop_back(); }},
      {"in.*accumulatedIncome is in SC.*",
       [](Blocks& b) { b.in.persistentOfflineEarningTruckData.accumulatedIncome = {}; }},
      {"vi.*recipeVisualData has nothing for burger.*", [](Blocks& b) { b.vi.recipeVisualData[0].identifier = "x"; }},
      {"vi.*nothing for star 2.*", [](Blocks& b) { b.vi.starRewardVisualData[2].identifier = "HC"; }},
      {"vi.*no icon \"Shoe\".*", [](Blocks& b) { b.vi.productVisualData[0].menuIconAddresses = {"Shoe"}; }},
      {"vi.*no prefab \"shoe.json\".*", [](Blocks& b) { b.vi.customerVisualData.prefabAddress = "shoe.json"; }},
      {"vi.*no text \"shoe\".*", [](Blocks& b) { b.vi.cooksVisualData[0].name = "shoe"; }},
      {"mi.*missionTemplates.*", [](Blocks& b) { b.mi.missionSystemSettings.missionTemplates.clear(); }},
      {"mi.*is given twice.*", [](Blocks& b) { finals(b)[1] = finals(b)[0]; }},
      {"mi.*no such mission.*", [](Blocks& b) { finals(b)[0].missionJson = "QuorMissionBase~{}"; }},
      {"mi.*no recipe \"tea\".*",
       [](Blocks& b) { finals(b)[4].missionJson = R"(UpgradeRecipeMission~{"targetRecipe":"tea"})"; }},
      {"mi.*cake has only 20 levels.*", [](Blocks& b) { named("cake", b.ec.recipes).levelStateCount = 20; }},
      {"mi.*no recipe of the category \"ChefsSpecial\".*",
       [](Blocks& b) { named("cake", b.ec.recipes).recipeCategory = "Meal"; }},
      {"mi.*no recipe needs egg.*",
       [](Blocks& b) {
         // Every recipe has to lose its egg, since a single one still using it would satisfy the
         // mission.
         for (auto& recipe : b.ec.recipes) recipe.ingredientProducts = {{"bun", 1}};
       }},
      {"mi.*guests pay in SC.*",
       [](Blocks& b) { finals(b)[2].missionJson = R"(ServeFoodValueMission~{"goalValue":{"identifier":"HC"}})"; }},
      {"mi.*one group for each.*", [](Blocks& b) { b.mi.missionSystemSettings.groupCount = 5; }},
      {"mi.*unlockWorldMissionAmount.*", [](Blocks& b) { b.mi.missionSystemSettings.unlockWorldMissionAmount = 1000; }},
      {"mi.*cards for 5 missions.*",
       [](Blocks& b) { b.mi.missionSystemSettings.missionCountOverrideList[0].simultaneousMissionCount = 6; }},
      {"mi.*widen the last group.*",
       [](Blocks& b) { b.mi.missionSystemSettings.missionCountOverrideList[0].overrideIndex = 9; }},
      {"un.*no world may be called Universe.*", [](Blocks& b) { b.un.allWorldIdentifiers[1].identifier = "Universe"; }},
      {"un.*whole weeks.*", [](Blocks& b) { b.un.dailyLoginData.dailyRewards.pop_back(); }},
      {"unin.*no balance of HC.*", [](Blocks& b) { b.unin.persistentCurrencyData[0].SetIdentifier("SC"); }},
      {"unin.*weekly event CutRush.*",
       [](Blocks& b) { b.unin.persistentWeeklyEventData[1].eventId = WeeklyEventType::CookRush; }},
  };
  for (auto& [fault, spoil] : cases) {
    // Puts the ending and a line number in front of the first ".*", so "ec.*second bun.*" becomes
    // "data/[a-zA-Z]+/ec.json:[0-9]+:.*second bun.*". A pattern without ".*" would make insert
    // throw, as find would return npos.
    std::string expected =
        "data/[a-zA-Z]+/" + std::string(fault).insert(std::string(fault).find(".*"), ".json:[0-9]+:");
    // One change can break several rules at once, so the expected fault only has to be among those
    // found. MatchesRegex covers the whole message, which is why the patterns end in ".*".
    EXPECT_THAT(faultsAfter(spoil), Contains(MatchesRegex(expected)));
  }
}

// Each faulty file is written next to the faults expected of it, and the two lists must agree in
// the end. A fault that is overlooked fails the test just like one too many.
TEST(Checker, ReadsScreensAndTexts) {
  TemporaryFolder folder;
  // Each fault has a line of its own, in a screen that is the only one to use its part.
  const std::pair<const char*, const char*> children[] = {
      {R"("components": {"Lable": {}})", "no component \"Lable\""},
      {R"("components": {"Label": {"sise": 3}})", "Label has no such field"},
      {R"("components": {"ImageView": {"icon": "Shoe"}})", "no icon \"Shoe\""},
      {R"("components": {"AssetIcon": {"icon": "Badges[Shoe]"}})", "no icon \"Badges.Shoe.\""},
      {R"("components": {"ImageView": {"picture": "shoe.png"}})", "no file \"shoe.png\""},
      {R"("components": {"ScrollView": {"content": "Nowhere"}})", "at \"Nowhere\""},
      {R"("extends": "screens/shoe.json")", "cannot extend"},
      {R"("components": {"RecyclingList": {"row": "screens/row.json"}})", "no file \"screens/row.json\""},
      {R"("components": {"Button": {"call": {"target": "/", "method": "Dance"}}})", "a method \"Dance\""},
      {R"("components": {"Button": {"sound": "moo"}})", "no sound \"moo\""},
      {R"("components": {"Animator": {"controller": "animations/wave.json"}})", "no part \"Hand\""},
      {R"("components": {"Label": {"key": "Test/shoe"}})", "no text \"shoe\" in the table \"Test\""},
      {R"("components": {"Label": {}, "FloatingText": {}})", "covers the Label"},
      {R"("components": {"Label": {"text": "Buy"}})", "words belong in the tables"},
      {R"("components": {"Label": {"text": "買う"}})", "words belong in the tables"},
      {R"("components": {"Label": {"text": "<sprite name=Shoe>"}})", "no icon \"Shoe\""},
      {R"("components": {"Label": {"text": "<b>×1.5aa</b> <sprite name=Coin> 2h 30m"}})", nullptr},
      {R"("components": {"Label": {"fixed": "Copper Ladle"}, "Label 2": {"sample": "Soup"}})", nullptr},
      {R"("components": {"Label": {"key": "Test/buy"}, "Label 2": {"key": "World/SC"}})", nullptr},
      {R"("extends": "screens/sound-part.json")", nullptr},
      {R"("extends": "screens/wrong-part.json")", nullptr},
  };
  // The screen is put together as text, not through JsonNode, so that the line of every child is
  // known. A child whose fault is null must pass without complaint.
  std::string screen = R"({"children": {)";
  std::vector<testing::Matcher<std::string>> expected;
  // The fault is read as a regular expression. That is why the table writes "Badges.Shoe." with
  // dots where the message has the brackets of Badges[Shoe].
  auto expect = [&](const std::string& place, const std::string& fault) {
    expected.push_back(MatchesRegex(place + ": .*" + fault + ".*"));
  };
  int line = 1;
  for (auto [child, fault] : children) {
    const std::string number = std::to_string(++line);
    // The last child leaves a comma before the closing braces, which the reader has to accept.
    screen += "\n\"" + number + "\": {" + child + "},";
    if (fault) expect("screens/test.json:" + number, fault);
  }
  folder.write("screens/test.json", screen + "}}");
  folder.write("screens/twice.json", "{\"tag\": \"Shoe\",\n\"tag\": \"Sock\"}");
  expect("screens/twice.json:2", "the key \"tag\" is given twice");
  folder.write("screens/of-a-world.json", R"({"components": {"Label": {"key": "World/shoe"}}})");
  // A key beginning with World/ is looked up in the table of each world, so this single label
  // brings one fault for every entry in the worlds folder.
  for (auto& world : std::filesystem::directory_iterator(assetFolders().front() / "worlds"))
    expect("screens/of-a-world.json:1",
           "no text \"shoe\" in the table \"" + world.path().filename().string() + " Table");
  // The missing base screen is reported twice: as "cannot extend" at the child that names it, and
  // once more here. This second message has no file or line in front, so it is compared whole.
  expected.push_back(testing::Eq("there is no \"screens/shoe.json\""));
  // No fault is expected in this file. The complaint about Hand goes to the child whose Animator
  // plays it, because that child has no such part.
  folder.write("animations/wave.json", R"({"states": [{"name": "Wave", "clip": "wave"}],
    "clips": {"wave": {"tracks": [{"part": "Hand", "keys": [{"time": 0}]}]}}})");

  // What a part refers to is judged where it is used; the rest even when nobody uses it.
  folder.write("screens/sound-part.json", R"({"components": {"RefusalPrompt": {"text": "/3"}}})");
  // The part before this one refers to "/3", which the test screen has because its children are
  // named after their lines. "/Gone" is nowhere, and the fault is reported in the part's file
  // although it shows only through the use.
  folder.write("screens/wrong-part.json", R"({"components": {"RefusalPrompt": {"text": "/Gone"}}})");
  expect("screens/wrong-part.json:1", "at \"/Gone\"");
  // No screen uses this part, so its call to ".." cannot be judged and brings no fault. The icon
  // on the second line depends on no surroundings and is reported all the same.
  folder.write("screens/parts/unused.json", R"({"components": {"Button": {"call": {"target": "..", "method": "Buy"}},
    "ImageView": {"icon": "Sock"}}})");
  expect("screens/parts/unused.json:2", "no icon \"Sock\"");

  // The de table lies in a folder called Test instead of a file, yet its keys begin with Test/ as
  // well. Its "buy" has the placeholders of the en text in another order, which is allowed.
  folder.write("texts/en/Test.json", "{\"buy\": \"Buy {0} {what}\",\n\"sell\": \"Sell\"}");
  folder.write("texts/de/Test/more.json", "{\"buy\": \"{what}: {0} kaufen\",\n\"lend\": \"Leihen\"}");
  folder.write("texts/ja/Test.json", R"({"buy": "{1}", "sell": "売る"})");
  expect("texts/en/Test.json:2", "de lacks \"Test/sell\"");
  // The ja table has no "lend" either, but only en is expected to be named.
  expect("texts/de/Test/more.json:2", "en lacks \"Test/lend\"");
  // "{1}" matches neither "{0}" nor "{what}" of the en text.
  expect("texts/ja/Test.json:1", "placeholders");

  auto folders = assetFolders();
  folders.insert(folders.begin(), folder.path());
  // The order in which the checker walks the files does not matter here, only that each fault
  // comes exactly once.
  EXPECT_THAT(checkContent(folders), testing::UnorderedElementsAreArray(expected));
}

// Needs no content folder: it looks at the descriptions of the classes themselves.
TEST(Classes, AreDescribedSoundly) {
  EXPECT_THAT(classFaults(), IsEmpty());
}
