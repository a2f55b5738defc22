#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/boot_scene.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/recovery/crash_ui.hpp"
#include "foundation/recovery/error_handler.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "services/crashes/crash_reports.hpp"
#include "support/recording_analytics.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;

namespace {

struct Crashes final : CrashReporter {
  void setKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }
  void log(std::string_view line) override { told += std::string(line) + "; "; }
  void report(std::exception_ptr failure) override { told += "reported " + console::describe(failure) + "; "; }
  std::map<std::string, std::string> keys;
  std::string told;
};

struct Boot final : BootScene {
  Completion<> load() override { return begun(), ++loads, loading = {}; }
  std::function<void()> begun = [] {};
  int loads = 0;
  Completion<> loading;
};

struct SlowTexts final : TextSource {
  explicit SlowTexts(Completion<> ready) : ready(ready) {}
  std::vector<Locale> locales() override { return {{"en", "English"}}; }
  Table read(const std::string& table, const std::string&) override {
    if (table == "Common")
      return {{"crashTitle", "Oh dear!"},
              {"CUI_NoConnection", "Check your connection."},
              {"CUI_Retry", "Try again"},
              {"CUI_Update", "Update"}};
    return {{"116", "A new version is available."}, {"135", "The restaurant could not be opened."}};
  }
  Completion<> whenReady() override { return ready; }
  Completion<> ready;
};

constexpr const char* dialog = R"({
  "components": {"Canvas": {}, "Frame": {},
                 "CLASS": {"frame": ".", "titleField": "Title", "errorCodeField": "Code", "errorMessageField": "Message", "errorButtonText": "Button"}},
  "children": {"Title": {"components": {"Label": {}}}, "Code": {"components": {"Label": {"text": "-"}}}, "Message": {"components": {"Label": {}}},
               "Button": {"components": {"Label": {}, "Button": {"call": {"target": "/", "method": "QuitPressed"}}}}}})";

struct ErrorsTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  HeadlessDevice device;
  Completion<> textsReady;
  Owned<StringTables> texts = makeOwned<StringTables>(std::make_unique<SlowTexts>(textsReady), "en");
  RecordingLogger logger;
  RecordingAnalytics analytics{loop.clock()};
  Crashes crashes;
  Boot boot;
  Container container;

  ErrorsTest() {
    container.bindInstance(stage);
    container.bindInstance(static_cast<Device&>(device));
    container.bindInstance(*texts);
    container.bindInstance<IZephLogger>(logger);
    container.bindInstance<IAnalyticsManager>(analytics.manager);
    container.bindInstance<CrashReporter>(crashes);
    container.bindInstance<BootScene>(boot);
    container.install<ZephErrorHandlerInstaller>();
    container.start();
    stage.setInjector([this](Component& component) { container.inject(component); });
    textsReady.set();
  }
  ~ErrorsTest() override { stage.lasting().clear(); }

  template <class Dialog>
  Dialog& make(const char* name, std::string text = dialog) {
    text.replace(text.find("CLASS"), 5, name);
    folder.write(name, text);
    prefabs.make(name, stage.open("Boot"));
    return *stage.get<Dialog>();
  }
  IErrorHandler& errors() { return container.get<IErrorHandler>(); }
};

/// "code line|message|button", or nothing while it is hidden.
std::string shown(const CrashUI& dialog) {
  auto text = [&](const char* part) { return dialog.object().find(part)->get<Label>()->text(); };
  return dialog.object().isActive() ? text("Code") + "|" + text("Message") + "|" + text("Button") : "";
}
void press(const CrashUI& dialog) {
  dialog.object().find("Button")->get<Button>()->click();
}

// What becomes of a report

TEST_F(ErrorsTest, EveryReportIsCountedAndExceptionsAreKept) {
  struct Case {
    const char* exception;
    bool forceQuit, dummyUI;
    const char *log, *crashes, *regular, *boot;
  };
  auto& regular = make<CrashUIManager>("CrashUIManager");
  auto& boot = make<CrashUIDummyScript>("CrashUIDummyScript");
  const char* text = "[Error Code 135]|The restaurant could not be opened.|Try again";
  for (Case one : {Case{nullptr, false, false, "", "", "", ""}, Case{nullptr, true, false, "", "", text, ""},
                   Case{"no oven", false, false, "W: [135] m \n\tno oven\n", "no oven; reported no oven; ", "", ""},
                   Case{"no oven", true, true, "E: [135] m \n\tno oven \n\t p\n", "no oven; reported no oven; ", "",
                        "[Error Code 135]|p|RETRY"}}) {
    logger.lines.clear(), crashes.told.clear();
    auto exception = one.exception ? std::make_exception_ptr(std::runtime_error(one.exception)) : nullptr;
    errors().FromException(exception, {"m", 135, one.forceQuit, "p", "w1", one.dummyUI});
    EXPECT_EQ(analytics.names.back(), "Progression_Initial_Error");
    EXPECT_EQ(analytics.parameters.back()["content"].text(), "135-");
    EXPECT_EQ(analytics.parameters.back()["world_id"].text(), "w1");
    EXPECT_EQ(logger.lines, one.log);
    EXPECT_EQ(crashes.told, one.crashes);
    EXPECT_EQ(shown(regular), one.regular);
    EXPECT_EQ(shown(boot), one.boot);
    regular.object().setActive(false);
  }
  EXPECT_EQ(analytics.names.size(), 4u);
}

struct ReviewException : ComponentException {
  explicit ReviewException(const std::string& message) : ComponentException("UserReview", message, 139) {}
};

TEST_F(ErrorsTest, TheBootDialogStandsInUntilThereIsAnother) {
  auto& boot = make<CrashUIDummyScript>("CrashUIDummyScript");
  errors().FromError({.crashMessage = "m", .errorCode = 123, .forceQuit = true, .userMessage = "p"});
  EXPECT_EQ(shown(boot), "[Error Code 123]|p|RETRY");
}

TEST_F(ErrorsTest, ErrorsBecomeExceptionsOfTheirKind) {
  errors().FromError({.crashMessage = "m", .errorCode = 135, .forceQuit = true, .userMessage = "p"});
  EXPECT_EQ(logger.lines, "E: [135] m \n\tm \n\t p\n");
  crashes.told.clear();
  errors().FromErrorWithType<ReviewException>({.crashMessage = "no stars"});
  EXPECT_THAT(crashes.told, testing::EndsWith("reported <b>[139] UserReview has encountered an issue:</b> no stars; "));
  crashes.told.clear();
  errors().LogMilestone("door open");
  EXPECT_EQ(crashes.told, "[LOG.MILESTONE] door open; ");
}

TEST_F(ErrorsTest, CrashReportsKnowThePlayersSituation) {
  ZephCrashReporting keys(crashes);
  keys.SetKeysInitial();
  keys.SetWorldKey("USWorld");
  keys.SetIsWorldSession(true);
  using Pair = std::pair<const std::string, std::string>;
  EXPECT_THAT(crashes.keys, ElementsAre(Pair("IsFirstSession", "TRUE"), Pair("Level", "NS"), Pair("OpeningState", "NS"),
                                        Pair("World", "USWorld")));
}

// The dialog

TEST_F(ErrorsTest, TheButtonDoesWhatTheCodeSays) {
  auto& dialog = make<CrashUIManager>("CrashUIManager");
  EXPECT_EQ(shown(dialog), "");

  dialog.ActivateCrashUI(116, "p");
  EXPECT_EQ(shown(dialog), "[Error Code 116]|A new version is available.|Update");
  press(dialog), press(dialog);
  EXPECT_THAT(device.opened(), ElementsAre(device.storePage(), device.storePage()));

  dialog.ActivateCustomCrashUI({.errorCode = 120, .message = "m", .buttonText = "b"});
  press(dialog);
  EXPECT_EQ(shown(dialog), "[Error Code 120]|m|b");

  const Label& title = *dialog.object().find("Title")->get<Label>();
  dialog.ActivateCustomCrashUI({.message = "m", .buttonText = "b", .title = "Good news!"});
  EXPECT_EQ(title.text() + shown(dialog), "Good news!|m|b");
  press(dialog);
  loop.run(0.3);
  EXPECT_EQ(shown(dialog), "");

  dialog.ActivateCrashUI(999, "p");
  EXPECT_EQ(title.text(), "Oh dear!");
  EXPECT_EQ(shown(dialog), "[Error Code 999]|p|Try again") << "a code that the table lacks keeps the player's message";
  press(dialog), press(dialog);
  EXPECT_EQ(boot.loads, 1);
  EXPECT_NE(shown(dialog), "");
  boot.loading.set();
  loop.frame();
  EXPECT_EQ(shown(dialog), "");
}

TEST_F(ErrorsTest, TheDialogOfOlderContentOpensWithoutATitle) {
  std::string older = dialog;
  const std::string title = R"("titleField": "Title", )";
  older.erase(older.find(title), title.size());
  auto& opened = make<CrashUIManager>("CrashUIManager", older);
  opened.ActivateCrashUI(999, "p");
  EXPECT_EQ(shown(opened), "[Error Code 999]|p|Try again");
  opened.ActivateCustomCrashUI({.message = "m", .buttonText = "b", .title = "Good news!"});
  EXPECT_EQ(shown(opened), "|m|b");
}

TEST_F(ErrorsTest, LateTextsDoNotReplaceNewerOnes) {
  texts = makeOwned<StringTables>(std::make_unique<SlowTexts>(textsReady = {}), "en");
  container.unbind<StringTables>();
  container.bindInstance(*texts);
  auto& dialog = make<CrashUIManager>("CrashUIManager");
  dialog.ActivateCrashUI(135, "p");
  EXPECT_EQ(shown(dialog), "[Error Code 135]|p|CUI_Retry");
  dialog.ActivateCustomCrashUI({.message = "m", .buttonText = "b"});
  textsReady.set();
  loop.frame();
  EXPECT_EQ(shown(dialog), "|m|b");
}

TEST_F(ErrorsTest, OneDialogOutlivesAllScenes) {
  CrashUI* first = &make<CrashUIManager>("CrashUIManager");
  EXPECT_EQ(&make<CrashUIManager>("CrashUIManager"), first);
  stage.closeAll();
  loop.frame();
  EXPECT_EQ(stage.get<CrashUIManager>(), first);
  EXPECT_EQ(stage.lasting().getAll<CrashUI>().size(), 1u);
}

struct Asker : Lifetime {
  Task<> Ask(IErrorHandler& errors) {
    co_await errors.Alert("No net", "OK");
    isAnswered = true;
  }
  bool isAnswered = false;
};

TEST_F(ErrorsTest, AnAlertEndsWithItsButton) {
  Asker asker;
  asker.Ask(errors()).forget();
  EXPECT_TRUE(std::exchange(asker.isAnswered, false)) << "without a dialog nobody waits";
  auto& dialog = make<CrashUIManager>("CrashUIManager");
  asker.Ask(errors()).forget();
  loop.run(1);
  EXPECT_EQ(shown(dialog), "|No net|OK");
  EXPECT_FALSE(asker.isAnswered);
  press(dialog);
  loop.run(0.3);
  EXPECT_TRUE(asker.isAnswered);

  errors().AlertNoConnection().forget();
  EXPECT_EQ(shown(dialog), "|Check your connection.|Try again") << "as the tables have it";
  container.get<SessionReloader>().ReloadSession().forget();
  EXPECT_EQ(shown(dialog), "") << "who wanted to tell it is gone";
  dialog.ActivateCrashUI(135, "old");
  container.get<SessionReloader>().ReloadSession().forget();
  EXPECT_EQ(shown(dialog), "") << "so is what could not go on";
}

// Reloading

TEST_F(ErrorsTest, AReloadTellsEverybodyBeforeTheBootSceneLoads) {
  SessionReloader reloader(container.signals(), &analytics.manager, logger, boot);
  std::string told;
  auto session = [&] {
    analytics.manager.TrackCustomAnalyticsEvent("", WithCurrency::No, WithWorldId::No, {});
    return *analytics.parameters.back()["zeph_session_id"].integer();
  };
  std::int64_t old = session();
  loop.run(2);
  auto signal = container.signals().on<SessionReloadStarted>([&] { told += session() == old ? "signal " : ""; });
  auto event = reloader.OnReloadSession().add([&] { told += session() > old ? "event " : ""; });
  boot.begun = [&] { told += "boot"; };
  CancelSource source;
  Task<bool> reload = reloader.ReloadSession(source.token());
  EXPECT_EQ(told, "signal event boot");
  EXPECT_EQ(boot.loads, 1);
  EXPECT_FALSE(reload.isDone());
  source.cancel();
  EXPECT_TRUE(reload.isDone());
  EXPECT_EQ(logger.lines, "");
}

TEST_F(ErrorsTest, AnErrorDuringTheReloadStaysOnTheScreen) {
  auto& dialog = make<CrashUIManager>("CrashUIManager");
  dialog.ActivateCrashUI(135, "first");
  press(dialog);
  dialog.ActivateCrashUI(7, "second");
  boot.loading.set();
  loop.run(1);
  EXPECT_THAT(shown(dialog), testing::HasSubstr("second"));
}

TEST_F(ErrorsTest, AfterAFailedReloadThePlayerCanTryAgain) {
  auto& dialog = make<CrashUIManager>("CrashUIManager");
  dialog.ActivateCrashUI(135, "p");
  press(dialog);
  boot.loading.fail(std::make_exception_ptr(std::runtime_error("no room")));
  loop.frame();
  EXPECT_EQ(logger.lines, "E: Reload Session failed. \n");
  EXPECT_NE(shown(dialog), "");
  press(dialog);
  EXPECT_EQ(boot.loads, 2);

  SessionReloader lonely(container.signals(), nullptr, logger, boot);
  logger.lines.clear();
  EXPECT_TRUE(lonely.ReloadSession().isDone());
  EXPECT_EQ(logger.lines, "I: Analytics Manager is null\nE: Reload Session failed. \n");
  EXPECT_EQ(boot.loads, 2);
}

}  // namespace
