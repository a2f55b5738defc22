#include "app/host/host.hpp"

#include <fstream>
#include <sstream>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "kernel/clock.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::HasSubstr;

TEST(Host, EveryStartAddsAFileToTheLog) {
  TemporaryFolder folder;
  Host::Settings settings;
  settings.data = folder.path() / "data";
  settings.content = assetFolders();
  for (int session = 1; session <= 2; ++session) {
    {
      Host host(std::make_unique<VirtualClock>(), settings);
      host.loop().frame();
      host.leave();
    }
    std::ifstream file(folder.path() / "data/archive" / ("zeph" + std::to_string(session) + ".log"));
    std::stringstream text;
    text << file.rdbuf();
    EXPECT_THAT(text.str(), HasSubstr("Session Started!"));
    EXPECT_THAT(text.str(), HasSubstr("Session Ended!"));
  }
}
