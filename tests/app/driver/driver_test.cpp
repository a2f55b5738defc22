#include "app/driver/driver.hpp"

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::Not;

namespace {

TEST(Driver, AFatalErrorOpensADialogWhoseButtonBeginsTheGameAnew) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  driver.answer("error 135 no oven");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("see"), HasSubstr("Try again"));
  EXPECT_THAT(driver.answer("signals SessionReloadStarted"), HasSubstr("\"signals\":[]"));
  driver.answer("tap crash/Panel/Button");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("signals SessionReloadStarted"), HasSubstr("ZephErrorHandler.SessionReloadStarted"));
  EXPECT_THAT(driver.answer("see"), Not(HasSubstr("Try again")));
}

}  // namespace
