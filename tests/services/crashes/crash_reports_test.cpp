/*
 * Reports two failures, changing a key between them, and then reads the file back as one JSON
 * object per line. Each line has to hold the keys as they stood when its failure was reported, and
 * the log's newest line last. A third, very long failure then tests the limit on the file's size.
 */
#include "services/crashes/crash_reports.hpp"

#include <fstream>
#include <stdexcept>

#include <gtest/gtest.h>

#include "kernel/json.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

TEST(CrashReports, BringWhatWasKnownAtTheTime) {
  TemporaryFolder folder;
  CrashReports reports(folder.path() / "crashes");
  auto fail = [&](const char* text) { reports.report(std::make_exception_ptr(std::runtime_error(text))); };
  reports.setKey("World", "Downtown");
  for (int i = 0; i < 100; ++i) reports.log(std::to_string(i));
  fail("first");
  reports.setKey("World", "Harbour");
  fail("second");

  std::ifstream file(folder.path() / "crashes");
  std::string line;
  std::getline(file, line);
  JsonNode first = JsonNode::parse(line);
  EXPECT_EQ(first["failure"].text(), "std.runtime_error: first");
  EXPECT_EQ(first["keys"]["World"].text(), "Downtown");
  EXPECT_EQ(first["log"].items().back().text(), "99");
  std::getline(file, line);
  EXPECT_EQ(JsonNode::parse(line)["keys"]["World"].text(), "Harbour");

  // 1 << 20 is 1,048,576 characters, so the limit below holds only if that text is gone once
  // "last" is reported.
  std::string large(1 << 20, 'x');
  fail(large.c_str());
  fail("last");  // the file begins anew before it outgrows the device
  EXPECT_LT(std::filesystem::file_size(folder.path() / "crashes"), 10'000u);
}
