/*
 * Keeps JSON documents as rows of one SQLite table, keyed by collection, id and field. Each public
 * method packs its arguments by value into a lambda and gives it to ask(), which crosses the line,
 * refuses a deleted user, opens the file if that has not worked yet, and runs the lambda on lane_
 * with the Database. Work of several statements goes through Database::change(), which makes one
 * transaction of it. Statement turns what SQLite refuses into a DatabaseError, which travels back
 * to whoever awaits the answer.
 */
#include "services/documents/document_store.hpp"

#include <filesystem>
#include <optional>
#include <stdexcept>

#include <sqlite3.h>

#include "engine/device/sqlite_file.hpp"
#include "kernel/console.hpp"
#include "kernel/service_failure.hpp"
#include "kernel/stored_file.hpp"

namespace ladle {

namespace {

struct DatabaseError : std::runtime_error {
  DatabaseError(sqlite3* database, int code)
      : std::runtime_error(std::string("the document store: ") + sqlite3_errmsg(database)), code(code) {}
  // SQLite's result, by which the constructor of Database tells a damaged file from other trouble.
  int code;
};

/// A question to the database, asked by stepping through its rows.
class Statement {
 public:
  // The values fill the question marks from left to right. SQLite counts those from 1, hence the
  // increment before each use.
  template <class... Texts>
  Statement(sqlite3* database, const char* text, const Texts&... values) : database_(database) {
    check(sqlite3_prepare_v2(database, text, -1, &statement_, nullptr));
    int place = 0;
    (check(SqliteFile::bind(statement_, ++place, values)), ...);
  }
  ~Statement() { sqlite3_finalize(statement_); }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  // True while there is a row to read, false after the last. A statement that yields no rows does
  // its work in the first step.
  bool step() {
    int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) throw DatabaseError(database_, result);
    return result == SQLITE_ROW;
  }
  std::string text(int column) { return SqliteFile::textAt(statement_, column); }

 private:
  void check(int result) {
    if (result != SQLITE_OK) throw DatabaseError(database_, result);
  }
  sqlite3* database_;
  sqlite3_stmt* statement_ = nullptr;
};

}  // namespace

/// A row for each field. One without a name says that the document exists.
class DocumentStore::Database {
 public:
  explicit Database(const std::string& file) {
    try {
      open(file);
    } catch (const DatabaseError& error) {
      // Lets go of the file before it is put aside. The error has its own copy of the message, so
      // it outlives the handle.
      file_.reset();
      // Only damage justifies a new file. After any other error, such as a full disk, the
      // documents may be intact, so the file stays where it is.
      if (error.code != SQLITE_CORRUPT && error.code != SQLITE_NOTADB) throw;
      console::error(error.what() + (", so " + file) + " is kept as " + file + ".damaged, and a new one begins");
      SqliteFile::putAside(file);
      open(file);
    }
  }

  template <class... Texts>
  void run(const char* text, const Texts&... values) {
    Statement statement(file_->handle(), text, values...);
    while (statement.step()) continue;
  }
  DocumentSnapshot read(const std::string& collection, const std::string& id) {
    DocumentSnapshot found{id};
    Statement rows(file_->handle(), "SELECT field, value FROM documents WHERE collection = ? AND id = ?", collection,
                   id);
    while (rows.step()) {
      std::string field = rows.text(0);
      found.exists = true;
      // The nameless row has an empty value, which is no JSON, so it must not get to the parser. A
      // document created without fields has just that row: it exists, and its fields are empty.
      if (!field.empty()) found.fields.set(field, JsonNode::parse(rows.text(1)));
    }
    return found;
  }
  std::vector<DocumentSnapshot> readAll(const std::string& collection) {
    std::vector<DocumentSnapshot> all;
    // DISTINCT, because a document with three fields has four rows and would otherwise be listed
    // four times.
    Statement ids(file_->handle(), "SELECT DISTINCT id FROM documents WHERE collection = ? ORDER BY id", collection);
    while (ids.step()) all.push_back(read(collection, ids.text(0)));
    return all;
  }
  // Replaces fields of the same name and leaves the others. It does not add the nameless row, so
  // callers see to it that the document exists.
  void write(const std::string& collection, const std::string& id, const JsonNode& fields) {
    for (const JsonNode& field : fields.items())
      run("REPLACE INTO documents VALUES(?, ?, ?, ?)", collection, id, field.name(), toJson(field));
  }
  /// All of it or nothing, also when the program is killed meanwhile.
  template <class Change>
  void change(Change what) {
    // IMMEDIATE takes the write lock at the start, so nobody else can write between what the work
    // reads and what it writes. SQLite knows no BEGIN within another, so calls of change() must
    // not be nested.
    run("BEGIN IMMEDIATE");
    try {
      what();
      run("COMMIT");
    } catch (...) {
      file_->run("ROLLBACK");
      throw;
    }
  }

 private:
  void open(const std::string& file) {
    // The file stays in file_ even when this fails, because the error reads its message from the
    // handle.
    int result = file_.emplace(file, SqliteFile::Access::Write).makeDurable(SqliteFile::Users::Many);
    if (result != SQLITE_OK) throw DatabaseError(file_->handle(), result);
    run("CREATE TABLE IF NOT EXISTS documents(collection TEXT, id TEXT, field TEXT, value TEXT,"
        " PRIMARY KEY(collection, id, field)) WITHOUT ROWID");
  }

  std::optional<SqliteFile> file_;
};

// A failure here leaves database_ empty and is only a warning, so the game can start without the
// store. Each later question tries again in ask().
DocumentStore::DocumentStore(const std::string& file, const Device& device) : file_(file), device_(device) {
  try {
    open();
  } catch (const std::exception& failure) {
    console::warn(std::string("the document store is out of reach for now: ") + failure.what());
  }
}

void DocumentStore::open() {
  makeFolderOf(file_);
  database_ = std::make_shared<Database>(file_);
}

template <class Work>
Task<std::invoke_result_t<Work&, DocumentStore::Database&>> DocumentStore::ask(Work work) {
  co_await cross(*this, line_, device_, "the document store");
  // Asked after the crossing, so that a user who was deleted while the question was under way is
  // refused too.
  if (isUserDeleted_ && isUserDeleted_()) {
    refused_();
    throw ServiceFailure(*this, "the user has been deleted");
  }
  if (!database_) open();
  // The lambda shares ownership of the Database, which therefore lasts until the work is done,
  // even if the store goes first.
  co_return co_await lane_.run([database = database_, work] { return work(*database); });
}

Task<DocumentSnapshot> DocumentStore::get(std::string collection, std::string id) {
  return ask([=](Database& database) { return database.read(collection, id); });
}

Task<std::vector<DocumentSnapshot>> DocumentStore::list(std::string collection) {
  return ask([=](Database& database) { return database.readAll(collection); });
}

Task<> DocumentStore::create(std::string collection, std::string id, JsonNode fields) {
  return ask([=, this](Database& database) {
    database.change([&] {
      // Read inside the transaction: of two who create the same document, the second finds the
      // first one's rows and fails.
      if (database.read(collection, id).exists) throw ServiceFailure(*this, "there is a document " + id + " already");
      database.run("INSERT INTO documents VALUES(?, ?, '', '')", collection, id);
      database.write(collection, id, fields);
    });
  });
}

Task<> DocumentStore::set(std::string collection, std::string id, JsonNode fields) {
  return ask([=](Database& database) {
    database.change([&] {
      // Old rows go first, or fields missing from the new ones would survive.
      database.run("DELETE FROM documents WHERE collection = ? AND id = ?", collection, id);
      database.run("INSERT INTO documents VALUES(?, ?, '', '')", collection, id);
      database.write(collection, id, fields);
    });
  });
}

Task<> DocumentStore::update(std::string collection, std::string id, JsonNode fields, JsonNode expected) {
  return ask([=, this](Database& database) {
    database.change([&] {
      const DocumentSnapshot now = database.read(collection, id);
      if (!now.exists) throw ServiceFailure(*this, "there is no document " + id);
      // Compares the JSON texts. If coins are expected to be 5 and the store has 7, "7" differs
      // from "5" and this throws before anything is written.
      for (const JsonNode& field : expected.items())
        if (toJson(now.fields[field.name()]) != toJson(field))
          throw DocumentChanged(field.name() + " has changed in the document " + id);
      database.write(collection, id, fields);
    });
  });
}

Task<> DocumentStore::removeFields(std::string collection, std::string id, std::vector<std::string> names) {
  return ask([=](Database& database) {
    database.change([&] {
      for (auto& name : names)
        if (!name.empty())
          database.run("DELETE FROM documents WHERE collection = ? AND id = ? AND field = ?", collection, id, name);
    });
  });
}

Task<> DocumentStore::remove(std::string collection, std::string id) {
  return ask([=](Database& database) {
    // A single statement is a transaction by itself. Where there is no such document it deletes
    // nothing and does not fail.
    database.run("DELETE FROM documents WHERE collection = ? AND id = ?", collection, id);
  });
}

}  // namespace ladle
