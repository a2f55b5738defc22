/*
 * Puts each kind of thing that a path can hold in place, then checks how readStored classifies it
 * and whether replaceFile sets it aside under `.damaged` before writing. After the table come a
 * refused read, decoding, and a path below a plain file.
 */
#include "kernel/stored_file.hpp"

#include <gtest/gtest.h>

#include "kernel/replace_file.hpp"
#include "support/refused_file.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using enum StoredFile::State;
namespace fs = std::filesystem;

TEST(StoredFiles, TellWhatMayTakeTheirPlace) {
  TemporaryFolder folder;
  const fs::path file = folder.path() / "file";
  // A `.damaged` entry is not removed between cases, so the cases that expect none have to come
  // before those that leave one.
  struct {
    std::function<void()> put;
    StoredFile::State wanted;
  } cases[] = {
      {[&] {}, Absent},
      {[&] { folder.write("file", "text"); }, Whole},
      {[&] { fs::create_directories(file / "folder"); }, Damaged},
      {[&] { fs::create_symlink(file, file); }, Damaged},
      {[&] { fs::create_symlink("on a disk that is not there", file); }, Refused},
  };
  for (auto& [put, wanted] : cases) {
    put();
    EXPECT_EQ(readStored(file).state, wanted);
    EXPECT_EQ(readStored(file).why.empty(), wanted == Absent || wanted == Whole);
    replaceFile(file, "new");
    EXPECT_EQ(readStored(file).content, "new");
    // symlink_status looks at the link itself; following a dangling link would report that nothing
    // is there.
    EXPECT_EQ(fs::exists(fs::symlink_status(file.string() + ".damaged")), wanted == Damaged || wanted == Refused);
    fs::remove(file);
  }

  folder.write("file", "text");
  {
    RefusedFile refused(file);
    EXPECT_EQ(readStored(file).state, Refused);
  }
  EXPECT_EQ(readStored(file).decode([](const std::string& text) { return text + "!"; }).content, "text!");
  EXPECT_EQ(readStored(file).decode([](auto&&) -> std::string { throw std::runtime_error("cut"); }).state, Damaged);
  EXPECT_EQ(readStored(file / "in a file").state, Absent);
}
