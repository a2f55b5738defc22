#pragma once
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace ladle {

/// An open SQLite database, and what all of ours have in common. What is no file gives way to one. Numbers that are
/// answered are SQLite's result codes.
class SqliteFile {
 public:
  /// ReadAlone: without the files that belong beside it, for a folder in which nobody can make them.
  enum class Access { Write, Read, ReadAlone };
  /// At the same time.
  enum class Users { One, Many };

  SqliteFile(const std::string& file, Access access);
  ~SqliteFile();
  SqliteFile(const SqliteFile&) = delete;
  SqliteFile& operator=(const SqliteFile&) = delete;

  int opened() const { return opened_; }
  sqlite3* handle() const { return handle_; }
  int run(const char* statements);
  /// From now on a change is on the disk when it has been made. That waits for the disk once where the file has one
  /// user, who keeps all others out, and five times where it may have many. They would need only one as well if they
  /// shared memory through a file: but where the disk is full, some file systems end whoever writes there.
  int makeDurable(Users users);

  /// Renames a closed database, with all that belongs to it, to "<file>.damaged".
  static void putAside(const std::string& file);
  /// The text must last until the statement has been run.
  static int bind(sqlite3_stmt* statement, int place, std::string_view text);
  static std::string textAt(sqlite3_stmt* row, int column);

 private:
  sqlite3* handle_ = nullptr;
  int opened_;
};

}  // namespace ladle
