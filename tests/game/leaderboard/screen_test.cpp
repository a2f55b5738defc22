/*
 * Plays the leaderboard screen in a running game: the player's row among the others, the waiting
 * state, the pictures, and the editor for name, face, flag and world. A test usually publishes
 * lists, starts the game, opens the screen and reads texts by their place in the scene. Scores
 * change through the event for served tables, both while the screen is open and while it is
 * closed. Faults are taken out of the game as they are read, so a test empties them before it
 * counts new ones. Two tests go round the screen: one downloads pictures directly, and one builds
 * a single flag without a game.
 */
#include "app/driver/keys.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/paint/sheet.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/leaderboard/ui/picture_choice.hpp"
#include "game/leaderboard/ui/single_leaderboard_ui.hpp"
#include "game/leaderboard/ui/strangers.hpp"
#include "kernel/clock.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/online/authentication.hpp"
#include "services/web/known_hosts.hpp"
#include "support/finish.hpp"
#include "support/jpeg_file.hpp"
#include "support/popups.hpp"
#include "top_lists_fixture.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Leaderboard : TopListsGame {
  void Open() {
    running->Tap("Buttons/Ranks");
    running->Do("run 0.5");
  }
  void Close() { running->Tap("Leaderboard/Panel/Close"); }
  // Ranks start at 1 and the rows of the list at 0, so rank 59 is read from "List/58".
  std::string Row(int rank, const std::string& part) { return running->Text("List/" + toText(rank - 1) + '/' + part); }
  std::string Name(int rank) { return Row(rank, "Who/Name"); }
  const PersistentLeaderboardData& Profile() { return running->Get<LeaderboardAccessor>().LeaderboardData(); }
  Object& Find(const std::string& key) { return theOneMeantBy(key, shownObjects(running->driver().host()), "shown"); }
  // Takes the same address as Upload, whose empty file is then overwritten by the real picture.
  void UploadPicture(const std::string& name, glm::ivec2 size) {
    Upload(name, "");
    writePng(data.path() / "cloud/eu-store" / name, Picture(size));
  }
};

TEST_F(Leaderboard, ThePlayerClimbsIntoTheListAndThroughIt) {
  Publish(Chefs());
  RunningGame& game = Start();
  Open();
  EXPECT_EQ(game.Text("Own/Rank"), "9,999");
  EXPECT_TRUE(game.Shows("List/1/Silver"));
  // The second place has its medal instead of a number, and the fourth has no medal.
  EXPECT_FALSE(game.Shows("List/1/Gold") || game.Shows("List/1/Rank") || game.Shows("List/3/Copper"));
  Serve(500);
  EXPECT_EQ(game.Text("Own/Rank") + ' ' + game.Text("Own/Score"), "5,050 500");

  Close();
  // Makes 1400, the score of Chef 60. On a tie the player stands first, so Chef 60 moves to 61.
  Serve(900);
  Open();
  EXPECT_THAT((std::array{Name(59), Name(60), Name(61)}), ElementsAre("Chef 59", Profile().name, "Chef 60"));
  // Makes 1410, level with Chef 59. The screen is open this time, so the rows must change places
  // while they are shown.
  Serve(10);
  EXPECT_THAT((std::array{Name(59), Name(60), Row(60, "Rank")}), ElementsAre(Profile().name, "Chef 59", "60"));
  EXPECT_EQ(Row(59, "Score"), "1,410");
  EXPECT_TRUE(game.Shows("List/58/Golden") && !game.Shows("List/59/Golden"));

  for (int turn = 0; turn < 5; ++turn) game.Do("drag 540 500 540 1500 0.1");
  game.Do("run 3");
  // The player takes one of the 100 places, so Chef 100 drops out and there is no row 101.
  EXPECT_EQ(Name(100), "Chef 99");
  game.Refused("text List/100");
}

TEST_F(Leaderboard, KeepsThePlayersRowInTheNextWorld) {
  Publish(Chefs(50));
  RunningGame& game = Start();
  Open();
  // With 50 chefs, 1055 lies between Chef 44 with 1060 and Chef 45 with 1050. The 10 guests in
  // Italy make 1065, which passes Chef 44, so the total has to go on from the first world.
  Serve(1055);
  Close();
  HoldBackRewards(game);
  game.Do("console switch-world ItalyWorld");
  game.Do("run 3");
  game.Do("open Leaderboard");
  game.Do("run 1.5");
  Serve(10);
  EXPECT_THAT((std::array{Name(43), Name(44), Name(45), Name(46)}),
              ElementsAre("Chef 43", Profile().name, "Chef 44", "Chef 45"));
}

TEST_F(Leaderboard, IsOfTodayAlsoInAGameThatStandsOpenForDays) {
  Publish(Chefs());
  RunningGame& game = Start();
  Open();
  Close();
  zeph::PlayersList chefs = Chefs();
  chefs.list[0].name = "Newcomer";
  Publish(chefs);
  Open();
  // The list that was fetched at the start is less than a day old and stays, although the cloud
  // has a newer one.
  EXPECT_EQ(Name(1), "Chef 1");
  Close();
  // Moves the clock on by more than a day without a restart, so the next opening has to fetch.
  game.Do("set-clock 2026-01-07 10:00:00");
  Open();
  EXPECT_EQ(Name(1), "Newcomer");
}

TEST_F(Leaderboard, FindsThePlayerInThePublishedList) {
  RunningGame& game = Start();
  zeph::PlayersList chefs = Chefs();
  // The entry at index 36 gets the player's own id. Its rank, 37, then counts instead of an
  // estimate from the player's low score, and the row shows the profile's name instead of "Chef
  // 37".
  chefs.list[36].cloudId = game.Get<zeph::IAuthenticationManager>().GetActiveUser()->userId;
  Publish(chefs);
  Open();
  game.Do("run 1");
  EXPECT_EQ(game.Text("Own/Rank"), "37");
  EXPECT_THAT((std::array{Name(36), Name(37), Name(38)}), ElementsAre("Chef 36", Profile().name, "Chef 38"));
}

TEST_F(Leaderboard, FillsWhenTheNetworkIsBackAndAsksOnlyWhileItIsOpen) {
  RunningGame& game = Start({.atStart = {"network off"}});
  Serve(12);
  Open();
  EXPECT_TRUE(game.Shows("Waiting/Offline"));
  // Without a list there is nothing to estimate from, so the rank is a dash, but the score is
  // known.
  EXPECT_EQ(game.Text("Own/Rank") + ' ' + game.Text("Own/Score"), "– 12");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  Upload("Leaderboard/topScorers.json", "broken");  // so each try leaves a fault
  game.Do("network wifi");
  game.Do("run 4");
  EXPECT_TRUE(game.Shows("Waiting/Loading"));
  // One or two tries in four seconds: it asks again by itself, but not in each frame.
  EXPECT_THAT(game.TakeFaults(), SizeIs(AllOf(Ge(1), Le(2))));
  Close();
  game.TakeFaults();
  // Longer than the time in which the open screen has just tried at least once, so silence here
  // means that closing stops the asking.
  game.Do("run 7");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  Open();
  game.TakeFaults();
  Publish(Chefs());
  game.Do("run 3");
  EXPECT_FALSE(game.Shows("Body/Waiting"));
  EXPECT_EQ(Name(1), "Chef 1");
  // From 9999 to 100 over 1000 guests is 9.899 ranks a guest. 12 guests take off 118.8, and 9880.2
  // is rounded up.
  EXPECT_EQ(game.Text("Own/Rank"), "9,881");
}

TEST_F(Leaderboard, AnEarlyOpeningWaitsForTheListsThatAreOnTheirWay) {
  Upload("Leaderboard/topScorers.json", "broken");  // so each time that it comes leaves a fault
  RunningGame& game = Start({.atStart = {R"(cloud {"delay": 5})"}});
  Open();
  ASSERT_THAT(game.TakeFaults(), IsEmpty());
  // The start's request needs five seconds. Had the opening sent its own half a second later, that
  // answer would have come by now too and left a second fault.
  game.Do("run 5.5");
  EXPECT_THAT(game.TakeFaults(), SizeIs(1));
}

TEST_F(Leaderboard, TakesNoHarmFromWhatOthersSayOfThemselves) {
  zeph::PlayersList chefs = Chefs(4);
  // The numbers are out of range, the name carries a markup tag and a line break, and the world
  // and picture are no real ones.
  chefs.list[0] = {std::numeric_limits<int>::max(), "<size=900>A\nB", {-1, 3, 77, 1}, "../..", "-9", 1 << 30};
  chefs.list[1] = {5, std::string(200'000, 'i'), std::vector(50'000, 2), "MYTWorld", "file:///etc/passwd", -1};
  chefs.list[2].picture = "cloud://../../Saves";
  chefs.list[3].picture = "cloud://eu-store/me.png";
  UploadPicture("me.png", {64, 64});
  Publish(chefs);
  RunningGame& game = Start();
  Open();
  // The tag is shown as text instead of setting the size, and the line break becomes a space.
  EXPECT_THAT(Name(1), EndsWith("size=900>A B"));
  // Of 200,000 letters 24 are left. The row also stays second with its score of 5, since the
  // published order is kept.
  EXPECT_EQ(Name(2), std::string(24, 'i'));
  EXPECT_TRUE(game.Shows("List/0/Who/Badges/2") && !game.Shows("List/0/Who/Badges/3"));
}

TEST_F(Leaderboard, DownloadsOnlyModestPicturesFromSafeAddresses) {
  UploadPicture("photo.png", {1000, 601});
  UploadPicture("huge.png", {20'000, 1});
  Upload("photo.jpg", jpegFile(400, 600));
  Upload("text.png", "no picture");
  RunningGame& game = Start();
  CloudStorage& cloud = game.Get<CloudStorage>();
  auto download = [&](const char* address) {
    return finish(DownloadPicture(cloud, cloud, game.Get<KnownHosts>(), address));
  };
  // The pictures come back square and reduced. The sizes fit the shorter side divided by a whole
  // number: 601 / 4 rounded up is 151, and 400 / 2 is 200.
  EXPECT_EQ(download("cloud://eu-store/photo.png")->size(), glm::ivec2(151, 151));
  EXPECT_EQ(download("cloud://eu-store/photo.jpg")->size(), glm::ivec2(200, 200));
  // These addresses are refused for what they say, hence the other exception: this machine, plain
  // http, a local file, no scheme, and a path that climbs out of its folder.
  for (const char* address :
       {"https://localhost/a.png", "http://localhost/a.png", "file:///a.png", "eu-store/photo.png", "cloud://../a.png"})
    EXPECT_THROW(download(address), std::invalid_argument) << address;
  // These addresses are in order, but what they lead to is too wide, no picture, or not there.
  for (const char* address : {"cloud://eu-store/huge.png", "cloud://eu-store/text.png", "cloud://eu-store/none.png"})
    EXPECT_THROW(download(address), std::runtime_error) << address;
  // Now even the good picture takes longer than the download is allowed to wait.
  cloud.line().delay = 11;
  EXPECT_THROW(download("cloud://eu-store/photo.png"), std::runtime_error);
}

TEST_F(Leaderboard, KeepsWhatThePlayerChoosesInTheEditor) {
  Publish(Chefs());
  RunningGame& game = Start({.locale = "de"});
  Open();
  game.Tap("Foot/Edit");
  EXPECT_TRUE(game.Shows("Worlds/USWorld/Tick") && game.Shows("Worlds/ItalyWorld/Ground/Lock"));
  game.Refused("text Worlds/PRWorld");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Stage/Change");
  game.Tap("Faces/7");
  game.Tap("Faces/12");
  // The second choice takes the tick from the first.
  EXPECT_TRUE(game.Shows("Faces/12/Tick") && !game.Shows("Faces/7/Tick"));
  game.Tap("Body/ToFlags");
  game.Tap("Flags/4");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Choice/Panel/Close");
  game.Tap("Profile/Panel/Body/Social");
  game.Tap("robin");
  game.Do("run 1");
  EXPECT_EQ(game.Text("Profile/Panel/Body/Stage/Name") + ", " + game.Text("Own/Who/Name"), "Robin Baker, Robin Baker");
  EXPECT_TRUE(game.Shows("Body/SocialDone"));

  HoldBackRewards(game);
  game.Do("console skip-missions 12");
  game.Do("open Leaderboard");
  game.Do("run 1");
  game.Tap("Foot/Own");
  EXPECT_TRUE(game.Shows("Worlds/ItalyWorld/Tick")) << "the newest world is shown";
  game.Tap("Worlds/USWorld");
  game.Restart();
  // The account's name and picture have replaced the chosen face, while flag 4 stays. The world is
  // the one picked by hand, not the newest, and all of it comes from the save.
  EXPECT_THAT(Profile(), FieldsAre("Robin Baker", _, _, "USWorld", EndsWith("robin.png"), 4));
}

TEST_F(Leaderboard, ShowsThePhotoOfASocialAccountUntilThatIsUnlinkedOrAFaceIsChosen) {
  RunningGame& game = Start({.content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud"});
  auto showsPhoto = [&] {
    game.Do("run 0.5");
    // A face from the game has an icon name. A photo has none, so an empty name means that the
    // photo is shown. The short run before gives it time to arrive.
    return Find("Foot/Own/Portrait/Disc/Face").get<ImageView>()->icon().empty();
  };
  Open();
  game.Tap("Foot/Edit");
  EXPECT_FALSE(showsPhoto());
  game.Tap("Profile/Panel/Body/Social");
  game.Tap("ada");
  EXPECT_TRUE(showsPhoto());
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("SocialDone/Unlink");
  EXPECT_TRUE(game.Sees("Profile/Panel/Body/Social"));
  // Looks once right after the unlinking and once after a restart, so the photo must be gone from
  // the save as well. The last round leaves the screen open for the steps below.
  for (int start = 0; start < 2; ++start) {
    EXPECT_FALSE(showsPhoto());
    EXPECT_THAT(game.Text("Foot/Own"), HasSubstr("chef_"));
    game.Restart();
    Open();
  }
  game.Tap("Foot/Edit");
  game.Tap("Profile/Panel/Body/Social");
  game.Tap("ada");
  EXPECT_TRUE(showsPhoto());
  EXPECT_THAT(game.Text("Foot/Own"), HasSubstr("Ada"));
  game.Tap("Stage/Change");
  game.Tap("Faces/0");
  EXPECT_FALSE(showsPhoto());
}

TEST_F(Leaderboard, HasOneVisitButtonOpenAtMost) {
  Publish(Chefs());
  RunningGame& game = Start();
  Open();
  // Calls the row directly, so the test rests on the rows' agreement with each other and not on
  // where a tap lands.
  auto open = [&](const char* row) { Find(row).get<SingleLeaderboardUI>()->OpenVisitButton(); };
  open("List/2");
  open("List/3");
  EXPECT_TRUE(game.Shows("List/3/Visit") && !game.Shows("List/2/Visit"));
  // Moving the list closes the button too.
  game.Do("drag 540 900 540 1000 0.5");
  EXPECT_FALSE(game.Shows("List/3/Visit"));
}

TEST_F(Leaderboard, APlainFlagGrowsWhenItIsSelected) {
  // The prefab has a rectangle, a button and the flag component, and nothing else that selecting
  // could lean on.
  data.write("content/screens/flag.json", R"({"components": {"Rectangle": {}, "Button": {},
      "LeaderBoardEditPanelFlag": {"pictureButton": ".", "sprite": "FlagDE"}}})");
  Content content({data.path() / "content"});
  Loop loop{std::make_unique<VirtualClock>()};
  Scene scene("Flags");
  Object& flag = Prefabs(content).make("screens/flag.json", scene);
  flag.get<LeaderBoardEditPanelFlag>()->SelectFlag();
  EXPECT_EQ(flag.localScale(), glm::vec3(1.1f));
  // A selected flag cannot be pressed again.
  EXPECT_FALSE(flag.get<Button>()->isInteractable());
}

}  // namespace
}  // namespace ladle::world
