#include "engine/device/device.hpp"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include <gtest/gtest.h>
#include <pwd.h>
#include <unistd.h>

#include "engine/device/preferences.hpp"
#include "kernel/console.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
namespace fs = std::filesystem;

TEST(Device, OpensOnlyPagesAndMails) {
  console::setEcho(console::Echo::Off);
  HeadlessDevice device;
  for (auto* refused :
       {"", "https://", "file:///etc/passwd", "javascript:alert(1)", " https://a.b", "-x", "httpss://a"})
    EXPECT_FALSE(device.open(refused)) << refused;
  EXPECT_TRUE(device.open("HTTPS://cook.example/?a=1&b=%20#c"));
  EXPECT_TRUE(device.open("mailto:chef@cook.example?subject=a \"b\" `c` $(d) 'e'\n\xc3\xa4"));
  EXPECT_EQ(device.opened(), (std::vector<std::string>{
                                 "HTTPS://cook.example/?a=1&b=%20#c",
                                 "mailto:chef@cook.example?subject=a%20%22b%22%20%60c%60%20%24(d)%20%27e%27%0A%C3%A4",
                             }));
  console::setEcho(console::Echo::All);
}

/// A program of ours stands where the system's opener would be.
TEST(SystemDevice, HandsAnAddressOverInOnePiece) {
  TemporaryFolder folder;
  auto got = folder.path() / "got", draft = folder.path() / "draft";
  auto opener = folder.write("xdg-open", "#!/bin/sh\nprintf '%s|' \"$@\" > '" + draft.string() + "'\nmv '" +
                                             draft.string() + "' '" + got.string() + "'\n");
  fs::permissions(opener, fs::perms(0755));
  std::string path = std::getenv("PATH");
  setenv("PATH", (folder.path().string() + ":" + path).c_str(), 1);
  Preferences preferences;
  EXPECT_TRUE(SystemDevice(".", preferences).open("https://cook.example/?a=1&b=2;touch x"));
  for (int wait = 0; wait < 500 && !fs::exists(got); ++wait) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  setenv("PATH", path.c_str(), 1);
  std::string handedOver;
  std::getline(std::ifstream(got), handedOver);
  EXPECT_EQ(handedOver, "https://cook.example/?a=1&b=2;touch%20x|");
}

TEST(SystemDevice, KeepsItsIdAndReadsThePlayersLanguage) {
  Preferences preferences, others;
  std::string before = std::getenv("LANG") ? std::getenv("LANG") : "";
  unsetenv("LANGUAGE");
  setenv("LANG", "pt_BR.UTF-8", 1);
  SystemDevice first(".", preferences);
  setenv("LANG", "C", 1);
  SystemDevice second(".", preferences), another(".", others);
  setenv("LANG", before.c_str(), 1);
  EXPECT_EQ(first.id().size(), 32u);
  EXPECT_EQ(first.id(), second.id());
  EXPECT_NE(first.id(), another.id());
  EXPECT_EQ(first.locale(), "pt-BR");
  EXPECT_EQ(second.locale(), "en");
}

TEST(SystemDevice, KeepsProgressInThePlayersHomeAndNeverWhereTheGameWasStarted) {
  TemporaryFolder folder;
  const std::string home = folder.path(), known = getpwuid(getuid())->pw_dir;
  const struct {
    const char *data, *home;
    std::string expected;
  } cases[] = {{nullptr, home.c_str(), home + "/.local/share"}, {home.c_str(), nullptr, home},
               {"", home.c_str(), home + "/.local/share"},      {"data", home.c_str(), home + "/.local/share"},
               {nullptr, nullptr, known + "/.local/share"},     {"", "", known + "/.local/share"}};
  const std::pair<const char*, const char*> places[] = {{"XDG_DATA_HOME", std::getenv("XDG_DATA_HOME")},
                                                        {"HOME", std::getenv("HOME")}};
  auto set = [](const char* name, const char* value) { value ? setenv(name, value, 1) : unsetenv(name); };
  for (auto& [data, home, expected] : cases) {
    set("XDG_DATA_HOME", data);
    set("HOME", home);
    EXPECT_EQ(SystemDevice::usualDataFolder(), expected + "/copper-ladle");
  }
  for (auto [name, value] : places) set(name, value);
}
