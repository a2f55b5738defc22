#include "engine/device/sqlite_file.hpp"

#include <cstdio>

#include <sqlite3.h>

#include "kernel/stored_file.hpp"
#include "kernel/text.hpp"

namespace ladle {

constexpr const char* parts[] = {"", "-wal", "-shm", "-journal"};

SqliteFile::SqliteFile(const std::string& file, Access access) {
  int flags = access == Access::Write ? SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE : SQLITE_OPEN_READONLY;
  if (access == Access::Write)
    for (auto* part : parts) makeWayFor(file + part);
  std::string name = file;
  if (access == Access::ReadAlone) {
    name = "file:" + percentEncoded(file, "-._~/") + "?immutable=1";
    flags |= SQLITE_OPEN_URI;
  }
  opened_ = sqlite3_open_v2(name.c_str(), &handle_, flags, nullptr);
  sqlite3_busy_timeout(handle_, 1000);
}

SqliteFile::~SqliteFile() {
  sqlite3_close(handle_);
}

int SqliteFile::run(const char* statements) {
  return sqlite3_exec(handle_, statements, nullptr, nullptr, nullptr);
}

int SqliteFile::makeDurable(Users users) {
  if (opened_ != SQLITE_OK) return opened_;
  // Alone first: what earlier programs have left in a log would otherwise be read through shared memory.
  int result = run("PRAGMA locking_mode = EXCLUSIVE");
  if (result == SQLITE_OK)
    result = run(users == Users::One ? "PRAGMA journal_mode = WAL"
                                     : "PRAGMA journal_mode = TRUNCATE; PRAGMA locking_mode = NORMAL");
  return result != SQLITE_OK ? result : run("PRAGMA synchronous = FULL");
}

void SqliteFile::putAside(const std::string& file) {
  for (auto* part : parts) {
    std::remove((file + ".damaged" + part).c_str());
    std::rename((file + part).c_str(), (file + ".damaged" + part).c_str());
  }
}

int SqliteFile::bind(sqlite3_stmt* statement, int place, std::string_view text) {
  const char* start = text.data() ? text.data() : "";  // no address would mean no value
  return sqlite3_bind_text64(statement, place, start, text.size(), SQLITE_STATIC, SQLITE_UTF8);
}

std::string SqliteFile::textAt(sqlite3_stmt* row, int column) {
  auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
  return text ? std::string(text, size_t(sqlite3_column_bytes(row, column))) : std::string();
}

}  // namespace ladle
