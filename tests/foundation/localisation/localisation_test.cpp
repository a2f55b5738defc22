/*
 * Checks translated texts and the time spans built from them. The tables wait for a Completion
 * that the test sets by hand, so requests can be made before the texts are there. The fixture is
 * itself the source of the active world, which decides whether a late answer is still wanted.
 */
#include <gmock/gmock.h>

#include "foundation/localisation/localization_utils.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "kernel/loop.hpp"
#include "support/recording_logger.hpp"

namespace ladle::zeph {
namespace {

using namespace std::chrono_literals;

struct Texts final : TextSource {
  explicit Texts(Completion<>& ready) : ready(ready) {}
  std::vector<Locale> locales() override { return {{"en", "English"}, {"de", "Deutsch"}, {"ja", "日本語"}}; }
  Table read(const std::string&, const std::string& locale) override {
    if (locale == "ja") return {{"FSP_secondLetter", "秒"}, {"FSP_minuteLetter", "分"}, {"hour", "時間"}};
    // German has no letters for days, minutes or seconds, and Japanese none for days; this is how
    // the fallback to English shows.
    if (locale == "de") return {{"soup", "Suppe"}, {"hour", "Std"}};
    return {
        {"soup", "Soup"}, {"FSP_secondLetter", "s"}, {"FSP_minuteLetter", "m"}, {"hour", "h"}, {"FSP_dayLetter", "d"}};
  }
  Completion<> whenReady() override { return ready; }
  // A reference, so that a test can put a new Completion in its place and make the tables wait
  // again.
  Completion<>& ready;
};

struct Localisation : testing::Test, ILocalizationWorldIDGetter {
  struct Asker final : Lifetime {};
  std::string GetActiveWorldID() override { return world; }

  Loop loop{std::make_unique<VirtualClock>()};
  std::string world = "A", told;
  Completion<> ready;
  RecordingLogger logger;
  Owned<StringTables> tables = makeOwned<StringTables>(std::make_unique<Texts>(ready), "de");
  Owned<LocalizationUtils> utils = makeOwned<LocalizationUtils>(*tables, this);
  Owned<Asker> asker = makeOwned<Asker>();
  LocalizationUtils::OnTranslated Tell(std::string name) {
    return [this, name](const std::string& text) { told += name + ":" + text + " "; };
  }
};

TEST_F(Localisation, ALateTextReachesOnlyThoseWhoAreStillThere) {
  auto gone = makeOwned<Asker>();
  // Three requests are made in world A before the texts are ready. This one names no world and is
  // dropped once the world is B; the next asks for B and arrives; the third also asks for B, but
  // its asker is gone.
  utils->GetTranslationAsync(*asker, "T", "soup", Tell("left"));
  utils->GetTranslationAsync(*asker, "T", "soup", utils->GetLocale("en"), Tell("entered"), "B");
  utils->GetTranslationAsync(*gone, "T", "soup", Tell("gone"), "B");
  gone.reset();
  world = "B";
  ready.set();
  // Once the texts are ready the answer comes within the call, and naming the world A, which is no
  // longer active, does not hold it back.
  utils->GetTranslationAsync(*asker, "T", "soup", Tell("at once"), "A");
  EXPECT_EQ(told, "entered:Soup at once:Suppe ");
}

TEST_F(Localisation, AnUnknownLanguageIsRefused) {
  EXPECT_THROW(utils->SetCurrentLocale("fr"), std::runtime_error);
  // The refused change leaves German in place.
  EXPECT_EQ(utils->GetTranslation("T", "soup"), "Suppe");
}

TEST_F(Localisation, TimesHaveTheUnitsOfTheLastLanguage) {
  auto times = makeOwned<LocalizedTimeSpanToStringConverter>(*utils, logger);
  times->Initialize();
  EXPECT_FALSE(times->IsInitialized());
  // Until the tables are ready, built-in units are used.
  EXPECT_EQ(times->ConvertToString(1h + 5s), "1h 5s");
  ready.set();
  EXPECT_TRUE(times->IsInitialized());
  // 25 hours and 4 minutes are 1 day, 1 hour and 4 minutes; the limit of 2 drops the minutes.
  // "Std" is German, "d" comes from English.
  EXPECT_EQ(times->ConvertToStringLimited(25h + 4min, 2), "1d 1Std");

  ready = Completion<>();
  // Both changes wait for the same Completion, and the later one must win.
  utils->SetCurrentLocale("en");
  utils->SetCurrentLocale("ja");
  ready.set();
  EXPECT_EQ(times->ConvertToStringAnchoredToMax(5min + 9s, 3), "05分 09秒");
}

}  // namespace
}  // namespace ladle::zeph
