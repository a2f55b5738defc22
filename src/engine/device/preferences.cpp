#include "engine/device/preferences.hpp"

#include <filesystem>
#include <functional>
#include <limits>
#include <map>
#include <variant>

#include <sqlite3.h>

#include "engine/device/sqlite_file.hpp"
#include "kernel/console.hpp"

namespace ladle {
namespace {

using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

constexpr auto notANumber = std::numeric_limits<float>::quiet_NaN();

/// The file. Answers are SQLite's result codes.
class Database : private SqliteFile {
 public:
  using SqliteFile::Access;
  using SqliteFile::SqliteFile;
  ~Database() {
    sqlite3_finalize(put_);
    sqlite3_finalize(remove_);
  }

  int prepareForWriting() {
    if (opened() == SQLITE_OK && sqlite3_db_readonly(handle(), "main") == 1) return SQLITE_READONLY;
    int result = makeDurable(Users::One);
    if (result == SQLITE_OK)
      result = run("CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    if (result == SQLITE_OK) result = prepare("REPLACE INTO preferences VALUES(?, ?)", put_);
    if (result == SQLITE_OK) result = prepare("DELETE FROM preferences WHERE key = ?", remove_);
    return result;
  }

  int readAll(Values& values) {
    if (opened() != SQLITE_OK) return opened();
    sqlite3_stmt* rows = nullptr;
    int result = prepare("SELECT key, value FROM preferences", rows);
    if (result != SQLITE_OK) return result;
    while ((result = sqlite3_step(rows)) == SQLITE_ROW) values.insert_or_assign(textAt(rows, 0), valueAt(rows, 1));
    sqlite3_finalize(rows);
    return result == SQLITE_DONE ? SQLITE_OK : result;
  }

  int put(std::string_view key, const Value& value) {
    bind(put_, 1, key);
    if (auto* integer = std::get_if<int>(&value)) sqlite3_bind_int(put_, 2, *integer);
    if (auto* real = std::get_if<float>(&value)) sqlite3_bind_double(put_, 2, *real);
    if (auto* text = std::get_if<std::string>(&value)) bind(put_, 2, *text);
    return finish(put_);
  }

  int remove(std::string_view key) {
    bind(remove_, 1, key);
    return finish(remove_);
  }

  int replaceAll(const Values& values) {
    int result = run("BEGIN IMMEDIATE; DELETE FROM preferences");
    for (auto& [key, value] : values)
      if (result == SQLITE_OK) result = put(key, value);
    if (result == SQLITE_OK) result = run("COMMIT");
    if (result != SQLITE_OK) run("ROLLBACK");
    return result;
  }

 private:
  int prepare(const char* text, sqlite3_stmt*& statement) {
    return sqlite3_prepare_v2(handle(), text, -1, &statement, nullptr);
  }
  static int finish(sqlite3_stmt* statement) {
    sqlite3_step(statement);
    return sqlite3_reset(statement);
  }
  static Value valueAt(sqlite3_stmt* row, int column) {
    switch (sqlite3_column_type(row, column)) {
      case SQLITE_INTEGER:
        return sqlite3_column_int(row, column);
      case SQLITE_FLOAT:
        return float(sqlite3_column_double(row, column));
      case SQLITE_NULL:  // which is how it keeps what is not a number
        return notANumber;
      default:
        return textAt(row, column);
    }
  }

  sqlite3_stmt *put_ = nullptr, *remove_ = nullptr;
};

bool isDamage(int result) {
  return result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
}

}  // namespace

class Preferences::Store {
 public:
  Store() = default;
  explicit Store(const std::string& file) : file_(file) {
    std::error_code ignored;  // the database fails as well then, and says why
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    int result = open();
    if (isDamage(result)) {
      console::error("the preferences in " + file + " are damaged (" + sqlite3_errstr(result) + "): they are kept as " +
                     file + ".damaged, and new ones begin");
      database_.reset();
      SqliteFile::putAside(file);
      result = open();
    }
    if (result == SQLITE_OK) return;
    console::warn("preferences cannot be written to " + file + " (" + sqlite3_errstr(result) +
                  "): changes last until the game ends");
    database_.reset();
    for (auto access : {Database::Access::Read, Database::Access::ReadAlone})
      if (Database(file, access).readAll(values_) == SQLITE_OK) return;
  }

  const Value* find(std::string_view key) const {
    auto place = values_.find(key);
    return place == values_.end() ? nullptr : &place->second;
  }

  void set(std::string_view key, Value value) {
    auto* now = find(key);
    if (now && *now == value && !isBehind_) return;
    Value& kept = values_.insert_or_assign(std::string(key), std::move(value)).first->second;
    save([&] { return database_->put(key, kept); });
  }

  void remove(std::string_view key) {
    auto place = values_.find(key);
    if (place == values_.end()) return;
    values_.erase(place);
    save([&] { return database_->remove(key); });
  }

  void clear() {
    values_.clear();
    save([&] { return database_->replaceAll(values_); });
  }

  bool isDurable() const { return database_ && !isBehind_; }

 private:
  int open() {
    values_.clear();
    database_.reset();
    database_ = std::make_unique<Database>(file_, Database::Access::Write);
    int result = database_->prepareForWriting();
    return result == SQLITE_OK ? database_->readAll(values_) : result;
  }

  /// A full disk may have room again later: the next change then brings what is missing along.
  template <class Change>
  void save(Change change) {
    if (!database_) return;
    int result = isBehind_ ? database_->replaceAll(values_) : change();
    if (result != SQLITE_OK && !isBehind_)
      console::error("a preference could not be written to " + file_ + " (" + sqlite3_errstr(result) +
                     "): it is tried again with the next one");
    isBehind_ = result != SQLITE_OK;
  }

  Values values_;
  std::string file_;
  std::unique_ptr<Database> database_;  // none where nothing can be written
  bool isBehind_ = false;
};

Preferences::Preferences() : store_(std::make_unique<Store>()) {}
Preferences::Preferences(const std::string& file) : store_(std::make_unique<Store>(file)) {}
Preferences::~Preferences() = default;

bool Preferences::has(std::string_view key) const {
  return store_->find(key);
}

int Preferences::integer(std::string_view key, int fallback) const {
  auto* value = std::get_if<int>(store_->find(key));
  return value ? *value : fallback;
}

float Preferences::real(std::string_view key, float fallback) const {
  auto* value = std::get_if<float>(store_->find(key));
  return value ? *value : fallback;
}

std::string Preferences::text(std::string_view key, std::string_view fallback) const {
  auto* value = std::get_if<std::string>(store_->find(key));
  return value ? *value : std::string(fallback);
}

void Preferences::set(std::string_view key, int value) {
  store_->set(key, value);
}
void Preferences::set(std::string_view key, float value) {
  store_->set(key, value);
}
void Preferences::set(std::string_view key, std::string_view value) {
  store_->set(key, std::string(value));
}
void Preferences::remove(std::string_view key) {
  store_->remove(key);
}
void Preferences::clear() {
  store_->clear();
}
bool Preferences::isDurable() const {
  return store_->isDurable();
}

}  // namespace ladle
