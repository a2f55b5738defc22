/*
 * Runs a document store against a real file in a temporary folder, with a simulated line and
 * device between caller and data. Calls return tasks, which finish() drives to their end by
 * running frames of the fixture's loop; a refused call comes out of it as an exception. The tests
 * cover what outlasts a reopening, updates bound to expected values, a line that is silent, slow
 * or broken, and files left behind by a killed or damaged run.
 */
#include "services/documents/document_store.hpp"

#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "engine/device/sqlite_file.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "support/finish.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

struct Documents : testing::Test {
  Documents() { open(); }
  void open() {
    // Lets go of the old store first, so that two are never open on the same file while the new
    // one is made.
    store = nullptr;
    store = makeOwned<DocumentStore>(folder.path() / "cloud/documents", device);
  }
  std::string read(const char* id) {
    DocumentSnapshot found = finish(store->get("users", id));
    return found.exists ? toJson(found.fields) : "none";
  }
  static JsonNode fields(const char* text) { return JsonNode::parse(text); }

  // The order matters: members are destroyed from the last to the first, so the store goes before
  // the device, the folder and the loop.
  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  HeadlessDevice device;
  Owned<DocumentStore> store;
};

TEST_F(Documents, KeepTheirFieldsFromRunToRun) {
  finish(store->set("users", "ada", fields(R"({"save": "{\"level\":5}", "score": 7, "flags": ["a", "b"]})")));
  finish(store->set("users", "bea", fields(R"({"score": 1})")));
  finish(store->create("users", "new", fields("{}")));
  EXPECT_THROW(finish(store->create("users", "ada", fields("{}"))), std::runtime_error);
  finish(store->update("users", "ada", fields(R"({"score": 8, "land": "Chile"})")));
  // Names that are empty or that the document lacks are passed over without an error.
  finish(store->removeFields("users", "ada", {"flags", "", "never there"}));
  EXPECT_THROW(finish(store->update("users", "cleo", fields(R"({"score": 8})"))), std::runtime_error);
  finish(store->remove("users", "bea"));
  // SQLite maps its -shm file into memory, and writing to a mapped page that finds no room on the
  // disk raises a signal instead of returning an error.
  EXPECT_FALSE(std::filesystem::exists(folder.path() / "cloud/documents-shm")) << "a full disk could end the game";

  open();
  // Fields come back sorted by name: "land" was added last and stands first. The save remains a
  // string, though its text is itself JSON.
  EXPECT_EQ(read("ada"), R"({"land":"Chile","save":"{\"level\":5}","score":8})");
  EXPECT_EQ(read("new"), "{}");
  EXPECT_EQ(read("bea"), "none");
  EXPECT_EQ(read("cleo"), "none");
}

TEST_F(Documents, ChangeOnlyWhereTheyAreAsExpected) {
  finish(store->set("users", "ada", fields(R"({"score": 1, "land": "Chile"})")));
  // Each one misses for its own reason: score is 1 and not 2; null asks that land be absent, but
  // it is there; and in the last, score fits but flag is missing. One miss is enough to refuse the
  // whole update.
  for (const char* wrong : {R"({"score": 2})", R"({"land": null})", R"({"score": 1, "flag": 3})"})
    EXPECT_THROW(finish(store->update("users", "ada", fields(R"({"score": 3})"), fields(wrong))), DocumentChanged);
  EXPECT_EQ(read("ada"), R"({"land":"Chile","score":1})");
  // Here null is met, since the document has no flag.
  finish(store->update("users", "ada", fields(R"({"score": 3})"), fields(R"({"score": 1, "flag": null})")));
  EXPECT_EQ(read("ada"), R"({"land":"Chile","score":3})");
}

TEST_F(Documents, ComeOverALineThatCanFail) {
  store->line().isSilent = true;
  Task<> lost = store->set("users", "ada", fields(R"({"score": 1})"));
  loop.run(100);
  EXPECT_FALSE(lost.isDone());

  // Replaces all of the line's settings, so it is no longer silent. With a delay of 3, the task is
  // still open after 2.9 and done after 3.1.
  store->line() = {.delay = 3};
  loop.setBackground(Loop::Background::InStep);
  Task<> late = store->set("users", "ada", fields(R"({"score": 2})"));
  loop.run(2.9);
  EXPECT_FALSE(late.isDone());
  loop.run(0.2);
  EXPECT_TRUE(late.isDone());

  store->line().failure = "no more room";
  EXPECT_THROW(finish(store->update("users", "ada", fields(R"({"score": 3})"))), std::runtime_error);
  store->line() = {};
  device.setReachability(Reachability::None);
  EXPECT_THROW(read("ada"), std::runtime_error);
  device.setReachability(Reachability::Mobile);
  // Still 2: the update to 3 that failed on the line has left nothing behind.
  EXPECT_EQ(read("ada"), R"({"score":2})");
}

TEST_F(Documents, AnEarlierProgramsLogIsReadWithoutItsSharedMemory) {
  finish(store->set("users", "ada", fields(R"({"score": 1})")));
  store = nullptr;
  const auto killed = folder.path() / "killed", cloud = folder.path() / "cloud";
  // This connection stays open during the copy. SQLite folds the -wal file into the database and
  // deletes it when the last connection closes, so only now does the copy get a log that still
  // holds the 2.
  SqliteFile earlier(cloud / "documents", SqliteFile::Access::Write);
  EXPECT_EQ(earlier.run("PRAGMA journal_mode = WAL; UPDATE documents SET value = '2' WHERE field = 'score'"), 0);
  std::filesystem::copy(cloud, killed);

  store = makeOwned<DocumentStore>(killed / "documents", device);
  EXPECT_EQ(read("ada"), R"({"score":2})");
  EXPECT_TRUE(std::filesystem::exists(killed / "documents-shm")) << "it was used: a full disk could end the game";
  EXPECT_FALSE(std::filesystem::exists(killed / "documents-wal"));
  // Opened while the first store still lives, so it would fail if that one kept the file locked
  // after taking in the log.
  auto second = makeOwned<DocumentStore>(killed / "documents", device);
  EXPECT_EQ(toJson(finish(second->get("users", "ada")).fields), R"({"score":2})") << "others are let in again";
}

TEST_F(Documents, ADamagedFileIsKeptBesideTheNewOne) {
  store = nullptr;
  folder.write("cloud/documents", std::string(5000, 'x'));
  console::setEcho(console::Echo::Off);
  open();
  console::setEcho(console::Echo::All);
  EXPECT_EQ(read("ada"), "none");
  // The size shows that the old bytes were moved aside whole.
  EXPECT_EQ(std::filesystem::file_size(folder.path() / "cloud/documents.damaged"), 5000u);
}

}  // namespace
