#include "engine/device/string_tables.hpp"

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/content/content.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

struct Source : TextSource {
  std::vector<Locale> locales() override { return {{"en", "English"}, {"de", "Deutsch"}, {"de-AT", "Österreichisch"}}; }
  Table read(const std::string& table, const std::string& locale) override {
    ++reads;
    if (table != "Menu") return {};
    if (locale == "en") return {{"soup", "Soup"}, {"price", "{0} for {Amount}"}, {"bill", "The bill"}};
    if (locale == "de") return {{"soup", "Suppe"}, {"price", "{Amount} kostet {0}"}};
    return {{"soup", "Supperl"}};
  }
  Completion<> whenReady() override { return ready; }
  Completion<> ready;
  int reads = 0;
};

class StringTablesTest : public testing::Test {
 protected:
  void SetUp() override { console::setEcho(console::Echo::Off); }
  void TearDown() override { console::setEcho(console::Echo::All); }

  Owned<StringTables> make(std::string_view wished) {
    auto made = std::make_unique<Source>();
    source = made.get();
    return makeOwned<StringTables>(std::move(made), wished);
  }
  Loop loop{std::make_unique<VirtualClock>()};
  Source* source = nullptr;
  std::string logged;
  Subscription log = console::listen([this](auto, std::string_view text) { logged += text; });
};

TEST_F(StringTablesTest, FallBackToTheLanguageThenTheDefaultThenTheKey) {
  auto tables = make("de-AT");
  EXPECT_EQ(tables->text("Menu", "soup"), "Supperl");
  EXPECT_EQ(tables->text("Menu", "price"), "{Amount} kostet {0}");
  EXPECT_EQ(tables->text("Menu", "bill"), "The bill");
  EXPECT_EQ(source->reads, 3);
  EXPECT_EQ(tables->text("Menu", "soup", "en"), "Soup");
  EXPECT_EQ(source->reads, 3) << "each table is read once";
  EXPECT_EQ(logged, "");
  EXPECT_EQ(tables->text("Menu", "salad"), "[salad]");
  EXPECT_EQ(tables->text("Menu", "salad", "en"), "[salad]");
  EXPECT_EQ(logged, "no text [salad] in the table \"Menu\"");

  EXPECT_EQ(make("de-CH")->locale().code, "de");
  EXPECT_EQ(make("fr")->locale().code, "en");
}

TEST_F(StringTablesTest, FillPlacesOnce) {
  TextArguments arguments{{"0", "{Amount}"}, {"Amount", "5"}};
  for (auto [text, filled] : {
           std::pair("{0} and {Amount}", "{Amount} and 5"),
           std::pair("{other} {{Amount}} {", "{other} {5} {"),
           std::pair("} {Amount", "} {Amount"),
           std::pair("", ""),
       })
    EXPECT_EQ(fillText(text, arguments), filled);
}

TEST_F(StringTablesTest, FollowTheLocale) {
  auto tables = make("en");
  std::string shown, told;
  auto change = tables->localeChanged().add([&](const Locale& locale) { told += locale.name; });
  auto label = tables->follow({"Menu", "price", {{"0", "2"}, {"Amount", "1"}}}, [&](auto& text) { shown = text; });
  EXPECT_EQ(shown, "2 for 1");
  EXPECT_TRUE(tables->select("de"));
  EXPECT_TRUE(tables->select("de"));
  EXPECT_FALSE(tables->select("fr"));
  EXPECT_EQ(shown, "1 kostet 2");
  EXPECT_EQ(told, "Deutsch");
  label.end();
  tables->select("en");
  EXPECT_EQ(shown, "1 kostet 2");
}

TEST_F(StringTablesTest, ComeFromFiles) {
  TemporaryFolder folder;
  folder.write("texts/locales.json", R"({"en": "English", "de": "Deutsch"})");
  folder.write("texts/en/The Menu.json", R"({"price": "{0} coins", "soup": "Soup"})");
  folder.write("texts/de/The Menu.json", "{\"price\": \"{0} Taler\",\n \"soup\": [1]}");
  Content content({folder.path()});
  auto tables = makeOwned<StringTables>(std::make_unique<ContentTexts>(content), "de-AT");
  LocalisedText price;
  EXPECT_TRUE(fromJson(price, R"({"table": "The Menu", "key": "price", "arguments": {"0": "3"}})").empty());
  EXPECT_EQ(tables->text(price), "3 Taler");
  EXPECT_EQ(tables->text("The Menu", "soup"), "Soup");
  EXPECT_EQ(logged.find("texts/de/The Menu.json:2: "), 0) << logged;
  EXPECT_EQ(tables->text("No such", "soup"), "[soup]");
  EXPECT_EQ(tables->defaultLocale().name, "English");
}

TEST_F(StringTablesTest, MayBeSpreadOverFiles) {
  TemporaryFolder folder;
  folder.write("texts/locales.json", R"({"en": "English"})");
  folder.write("texts/en/Menu.json", R"({"soup": "Soup"})");
  folder.write("texts/en/Menu/bar.json", "{\"tea\": \"Tea\",\n \"soup\": \"Broth\"}");
  folder.write("texts/en/Shop/gems.json", R"({"gem": "Gem"})");
  Content content({folder.path()});
  ContentTexts texts(content);
  EXPECT_EQ(texts.read("Menu", "en"), (TextSource::Table{{"soup", "Soup"}, {"tea", "Tea"}}));
  EXPECT_EQ(texts.read("Shop", "en"), (TextSource::Table{{"gem", "Gem"}}));
  EXPECT_EQ(logged, "texts/en/Menu/bar.json:2: \"soup\" is given twice, first at texts/en/Menu.json:1");
}

struct Screen : Lifetime {
  std::string shown;
  Task<> show(StringTables& tables) {
    Locale locale = co_await tables.localeWhenReady();
    shown += locale.code + ":";
    shown += co_await tables.textWhenReady("Menu", "soup");
  }
  Task<> showText(StringTables& tables) { shown += co_await tables.textWhenReady("Menu", "soup"); }
};

TEST_F(StringTablesTest, AnswerLateWhereTheSourceDoes) {
  auto tables = make("de");
  auto screen = makeOwned<Screen>(), closed = makeOwned<Screen>();
  screen->showText(*tables).forget();
  closed->showText(*tables).forget();
  EXPECT_EQ(tables->text("Menu", "soup"), "Suppe") << "those who cannot wait need not";
  tables->select("en");
  EXPECT_EQ(screen->shown, "");
  closed.reset();
  source->ready.set();
  EXPECT_EQ(screen->shown, "Suppe") << "in the language of the time it was asked for";
  screen->show(*tables).forget();
  EXPECT_EQ(screen->shown, "Suppeen:Soup") << "at once when it is there";

  auto others = make("de");
  auto waiting = others->textWhenReady("Menu", "soup");
  others.reset();  // its waits end with it
  EXPECT_TRUE(waiting.isDone());
}

}  // namespace
