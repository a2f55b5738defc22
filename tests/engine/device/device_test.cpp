#include "engine/device/device.hpp"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/device/preferences.hpp"
#include "kernel/console.hpp"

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
  fs::path folder = testing::TempDir() + "opener" + std::to_string(getpid());
  fs::create_directories(folder);
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" > '" << (folder / "draft").string() << "'\nmv '"
                                     << (folder / "draft").string() << "' '" << (folder / "got").string() << "'\n";
  fs::permissions(folder / "xdg-open", fs::perms(0755));
  std::string path = std::getenv("PATH");
  setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
  Preferences preferences;
  EXPECT_TRUE(SystemDevice(".", preferences).open("https://cook.example/?a=1&b=2;touch x"));
  for (int wait = 0; wait < 500 && !fs::exists(folder / "got"); ++wait)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  setenv("PATH", path.c_str(), 1);
  std::ostringstream got;
  got << std::ifstream(folder / "got").rdbuf();
  EXPECT_EQ(got.str(), "https://cook.example/?a=1&b=2;touch%20x|");
  fs::remove_all(folder);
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
  EXPECT_GT(first.screenDpi(), 0);
}
