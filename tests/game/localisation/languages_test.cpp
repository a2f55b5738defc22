/*
 * Starts whole games on devices set to Japanese or German and follows the download of the Japanese
 * language with its typeface. The tests steer the network and the speed of the cloud, answer the
 * question that offers the download, and then read the language in use and the typefaces that
 * shape a Japanese text. Commands given with "at-start" apply from the next start on, so they have
 * to come before the restart.
 */
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/paint/fonts.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "support/running_game.hpp"

namespace ladle {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

Driver::Settings OnADeviceIn(std::string locale, std::vector<std::string> atStart = {}) {
  return {.cloud = packedFolder() / "cloud",
          .build = BuildType::TestRelease,
          .locale = std::move(locale),
          .tutorials = Tutorials::Off,
          .atStart = std::move(atStart)};
}

// Reads the language of the loaded texts, which can differ from the one that the device asks for.
std::string Language(RunningGame& game) {
  return game.driver().host().container().get<StringTables>().locale().code;
}

/// Syllables and signs come from one typeface, and it is not the game's own.
bool WritesJapanese() {
  // One Latin letter, a syllable, the mark for a long vowel and a Chinese character. The last
  // three must share a face that differs from the first.
  std::vector<Glyph> glyphs;
  Fonts::shared().shape("Aあー広", glyphs);
  return glyphs[1].face != glyphs[0].face && glyphs[2].face == glyphs[1].face && glyphs[3].face == glyphs[1].face &&
         Fonts::shared().fallbacks().front().ends_with("FontJa.otf");
}

TEST(Languages, JapaneseArrivesAtTheFirstStartAndStaysWithoutANetwork) {
  {
    RunningGame game(OnADeviceIn("ja"));
    game.Do("run 1");
    EXPECT_EQ(Language(game), "ja");
    EXPECT_TRUE(WritesJapanese());

    // Nobody waits for the reload; the five seconds that follow carry it out.
    game.Get<zeph::SessionReloader>().ReloadSession().forget();
    game.Do("run 5");
    EXPECT_EQ(Language(game), "ja");

    game.Do("at-start network off");
    // Now the language can come only from what the device has kept.
    game.Restart();
    game.Do("run 1");
    EXPECT_EQ(Language(game), "ja");
    EXPECT_TRUE(WritesJapanese());
  }
  EXPECT_FALSE(WritesJapanese()) << "the typefaces are shared with whatever runs next";
}

TEST(Languages, AFirstStartWithoutANetworkIsEnglishAndTheNextOneAsks) {
  RunningGame game(OnADeviceIn("ja", {"network off"}));
  game.Do("run 1");
  EXPECT_EQ(Language(game), "en");
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("Internet is not reachable")));
  // Without a command after it, this clears the list, so the next start has its network again.
  game.Do("at-start");
  game.Restart();
  game.Do("run 1");
  EXPECT_EQ(Language(game), "ja");
}

TEST(Languages, WhoDeclinesAtTheStartReadsWhyAndPlaysInEnglish) {
  Driver::Settings settings = OnADeviceIn("ja");
  // Shows the steps of the start to the test, which has to answer them itself.
  settings.watchesStart = true;
  RunningGame game(settings);
  game.Do("run 5");
  EXPECT_EQ(game.Text("Terms/Panel/Body/Continue"), "続ける");
  game.Tap("Terms/Panel/Body/Continue");
  game.Do("run 5");
  // The question is in both languages, so that it can be read by someone who knows just one of
  // them.
  EXPECT_THAT(game.Text("Ask/Question"), AllOf(HasSubstr("日本語で遊べます"), HasSubstr("Japanese")));
  EXPECT_EQ(game.Text("Ask/Reject"), "あとで");
  // No world is loaded until the question is answered.
  EXPECT_FALSE(game.driver().host().activeWorld());
  game.Tap("Ask/Reject");
  game.Do("run 3");
  EXPECT_TRUE(game.driver().host().activeWorld());
  EXPECT_EQ(Language(game), "en");
}

TEST(Languages, ADownloadThatCannotGoOnLeavesTheLanguageAndCanBeTriedAgain) {
  RunningGame game(OnADeviceIn("de"));
  auto ask = [&] {
    game.Do("console set-locale ja");
    game.Do("run 1");
  };
  game.Do("run 1");
  ask();
  EXPECT_THAT(game.Text("Ask/Question"), HasSubstr("Japanisch"));
  game.Do("network off");
  game.Tap("Ask/Download");
  EXPECT_TRUE(game.Shows("Body/NoInternet"));

  game.Do("network wifi");
  // So slow that the download is still at 0 % when it is closed. Closing it is the player's choice
  // and leaves no fault.
  game.Do(R"(cloud {"bytesPerSecond": 1000})");
  game.Tap("Ask/Download");
  EXPECT_THAT(game.Text("Progress/Info"), HasSubstr("0 %"));
  game.Tap("download/Panel/Close");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  // Full speed again, but the cloud gives nothing, so this time the download fails by itself.
  game.Do(R"(cloud {"isDown": true, "bytesPerSecond": 1e8})");
  ask();
  game.Tap("Ask/Download");
  game.Do("run 20");
  EXPECT_THAT(game.Text("Ask/Question"), HasSubstr("Der Download wurde nicht abgeschlossen."));
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("FontsJa completed unsuccessful")));
  EXPECT_EQ(Language(game), "de");

  game.Do(R"(cloud {"isDown": false})");
  // The question that reports the failure offers the download again, without a new request for the
  // language.
  game.Tap("Ask/Download");
  EXPECT_EQ(Language(game), "ja");
  EXPECT_TRUE(WritesJapanese());
  auto arrivals = game.Signals("LanguageDownloadAnalyticsEvent");
  // Four taps on the download, but one event, for the one that arrived.
  ASSERT_EQ(arrivals.size(), 1u);
  EXPECT_EQ(arrivals[0]["State"].integer(), 1);
}

}  // namespace
}  // namespace ladle
