/*
 * Checks the file helpers: filtering paths by name, sorting by creation time, opening with the
 * different modes, and MD5 digests. Tests that need real files make them in a temporary folder of
 * their own.
 */
#include "foundation/files/file_util.hpp"

#include <stdexcept>
#include <thread>

#include <gmock/gmock.h>

#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;

TEST(FileUtil, FiltersByFileName) {
  std::vector<std::string> files{"/logs/zeph1.log", "/zeph/other.log", "/logs/my_zeph.txt"};
  auto begun = files;
  // The pattern is looked for from the last slash on, with the slash included. "/zeph" therefore
  // means "begins with zeph", and a folder called zeph does not count.
  FileUtil::FilterFiles(begun, "/zeph");
  EXPECT_THAT(begun, ElementsAre("/logs/zeph1.log"));
  FileUtil::FilterFiles(files, "zeph");
  EXPECT_THAT(files, ElementsAre("/logs/zeph1.log", "/logs/my_zeph.txt"));
  // An empty pattern keeps what is there.
  FileUtil::FilterFiles(files, "");
  EXPECT_EQ(files.size(), 2u);
  files = {"zeph1.log"};
  // Filtering needs a slash in each path and throws without one, whereas GetNameFromPath below
  // takes the whole text as the name.
  EXPECT_THROW(FileUtil::FilterFiles(files, "zeph"), std::out_of_range);

  EXPECT_EQ(FileUtil::GetNameFromPath("/logs/zeph1.log"), "zeph1.log");
  EXPECT_EQ(FileUtil::GetNameFromPath("/logs/"), "");
  EXPECT_EQ(FileUtil::GetNameFromPath("zeph1.log"), "zeph1.log");
}

TEST(FileUtil, SortsByTimes) {
  TemporaryFolder folder;
  std::vector<std::string> files;
  // The names are out of alphabetical order, so sorting by name instead of time would be noticed.
  for (const char* name : {"b", "c", "a"}) {
    files.push_back(folder.write(name, name));
    std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the system's own clock is coarse
  }
  auto oldest = files;
  FileUtil::SortFiles(files, SortType::CREATION_TIME_DESC);
  EXPECT_THAT(files, ElementsAre(oldest[2], oldest[1], oldest[0]));
  FileUtil::SortFiles(files, SortType::CREATION_TIME_ASC);
  EXPECT_EQ(files, oldest);
  EXPECT_LT(FileUtil::CompareCreationTime(oldest[0], oldest[1]), 0);
  EXPECT_EQ(FileUtil::CompareCreationTime(oldest[0], oldest[0]), 0);
  // A value outside the enumeration throws before the order of the list has changed.
  EXPECT_THROW(FileUtil::SortFiles(files, SortType(4)), std::out_of_range);
  EXPECT_EQ(files, oldest);
}

TEST(FileUtil, OpensAsAsked) {
  TemporaryFolder folder;
  std::string path = folder.path() / "file";
  auto write = [&](std::string_view text, FileMode mode) { FileUtil::Write(path, AsBytes(text), mode); };
  auto content = [&] { return std::string(AsText(FileUtil::Read(path))); };
  // Open and Truncate need an existing file, while CreateNew further down refuses one.
  EXPECT_THROW(write("x", FileMode::Open), std::system_error);
  EXPECT_THROW(write("x", FileMode::Truncate), std::system_error);
  write("first", FileMode::CreateNew);
  EXPECT_THROW(write("x", FileMode::CreateNew), std::system_error);
  write("-more", FileMode::Append);
  EXPECT_EQ(content(), "first-more");
  // OpenOrCreate starts at the beginning and does not shorten the file: "F" replaces one letter of
  // "first-more".
  write("F", FileMode::OpenOrCreate);
  EXPECT_EQ(content(), "First-more");
  {
    // While this stream is open with FileShare::None, even the same process cannot open the file
    // again; the block's end closes it.
    auto mine = FileUtil::CreateFileStream(path, FileMode::Open, FileAccess::ReadWrite, FileShare::None);
    EXPECT_THROW(content(), std::system_error);
  }
  // Create empties an existing file, so writing no bytes leaves a file of length zero.
  write("", FileMode::Create);
  EXPECT_EQ(FileUtil::Read(path), Bytes());
  FileUtil::Delete(path);
  EXPECT_THROW(content(), std::system_error);
}

TEST(FileUtil, DigestsTexts) {
  EXPECT_EQ(FileUtil::Md5Sum(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(FileUtil::Md5Sum("Käse"), "889f9fcced62320cb2bb284aaf7e93f2");
}
