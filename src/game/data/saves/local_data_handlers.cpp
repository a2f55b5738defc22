#include "game/data/saves/local_data_handlers.hpp"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/stored_file.hpp"

namespace ladle::inline data {
namespace {

using namespace zeph;

void writeWhole(const std::string& path, BytesView content) {
  makeWayFor(path);
  FileStream file(path, FileMode::Create, FileAccess::Write, FileShare::Read);
  file.Write(content);
  file.Flush();
}

/// Under another name first, so that there is never half a copy. Where there is no room for two, it is moved.
void copyWhole(const std::string& from, const std::string& to) {
  std::error_code failure;
  try {
    if (const StoredFile file = readStored(from); file.isWhole()) return replaceFile(to, file.content, OnDisk::Now);
  } catch (const std::system_error&) {
  }
  std::filesystem::rename(from, to, failure);
}

/// Under another name as well. Nothing writes into a save that is there, so that takes no room; only some file systems
/// need a copy. Where that finds no room either the file just stays: it may be the only one with what is still good.
void keepAside(const std::string& path) {
  if (makeWayFor(path)) return;
  const std::string kept = path + ".damaged", fresh = kept + ".new";
  std::error_code failure;
  std::filesystem::remove(fresh, failure);
  std::filesystem::create_hard_link(path, fresh, failure);
  if (!failure) {
    std::filesystem::remove_all(kept, failure);
    return std::filesystem::rename(fresh, kept, failure);
  }
  try {
    replaceFile(kept, readStored(path).content, OnDisk::Now);
  } catch (const std::system_error&) {
  }
}

// Several files cannot be renamed at once. So when all are written, a note lists them, and they count as the saves
// from then on. It stays until the last has taken its place.

std::string notePath(const std::filesystem::path& folder) {
  return folder / "replacing";
}

struct Listed {
  std::vector<SavePaths> waiting;   // new files that have not taken their places yet
  std::vector<std::string> others;  // saves whose backup is none, since they came from elsewhere
};
Listed readNote(const std::filesystem::path& folder) {
  Listed listed;
  std::istringstream note(readStored(notePath(folder)).content);
  auto inFolder = [&](std::filesystem::path name) { return (folder / name.filename()).string(); };
  std::error_code ignored;  // a damaged note names anything
  for (std::string dummy, file; std::getline(note, dummy) && std::getline(note, file) && !note.eof();)
    if (dummy.empty())
      listed.others.push_back(inFolder(file));
    else if (std::filesystem::is_regular_file(inFolder(dummy), ignored))
      listed.waiting.push_back({inFolder(file), inFolder(dummy)});
  return listed;
}

void finishReplacing(const std::filesystem::path& folder) {
  const std::string note = notePath(folder);
  const StoredFile::State state = readStored(note).state;
  if (state == StoredFile::State::Absent) return;
  if (state == StoredFile::State::Refused) throw std::system_error(EIO, std::generic_category(), note);
  const Listed listed = readNote(folder);
  std::error_code ignored;
  for (const SavePaths& paths : listed.waiting) BackupAndReplaceSave(paths);
  for (const std::string& file : listed.others)
    if (const std::string backup = SavePaths{file, ""}.backup(); std::filesystem::exists(backup, ignored))
      std::filesystem::remove_all(backup);
  makeWayFor(note);
  std::filesystem::remove(note);
}

void replaceTogether(const std::string& folder, const std::vector<LocalDataHandlers::Document>& documents) {
  std::string names;
  for (auto& document : documents) {
    const std::string file = std::filesystem::path(document.paths.file).filename().string() + '\n';
    names += std::filesystem::path(document.paths.dummy).filename().string() + '\n' + file;
    if (document.isFromElsewhere) names += '\n' + file;
  }
  replaceFile(notePath(folder), names, OnDisk::Now);
  finishReplacing(folder);
}

/// Where the save of this name is to be read. That is another place as long as the folder refuses to let files change
/// theirs.
std::string placeOf(const std::string& path, const std::filesystem::path& folder) {
  try {
    finishReplacing(folder);
  } catch (const std::system_error&) {
    for (const SavePaths& paths : readNote(folder).waiting)
      if (paths.file == path) return paths.dummy;
  }
  return path;
}

void keepYielded(const SavePaths& paths) {
  if (std::filesystem::exists(paths.file)) copyWhole(paths.file, paths.file + ".yielded");
}

void removeAll(const SavePaths& paths) {
  for (auto& path : {paths.backup(), paths.dummy, paths.file, paths.mark()}) std::filesystem::remove_all(path);
}

}  // namespace

bool BackupAndReplaceSave(const SavePaths& paths) {
  if (!std::filesystem::is_regular_file(paths.dummy)) return false;
  makeWayFor(paths.file);
  makeWayFor(paths.backup());
  if (std::filesystem::exists(paths.file)) std::filesystem::rename(paths.file, paths.backup());
  std::filesystem::rename(paths.dummy, paths.file);
  return true;
}

LocalDataHandlers::LocalDataHandlers(const DataFileName& names, SaveKeys keys)
    : names_(names), persistentStateKey_(std::move(keys.PersistentStateKey)) {}

Completion<LocalDataHandlers::Written> LocalDataHandlers::Write(std::vector<Document> documents,
                                                                std::shared_ptr<const std::atomic<bool>> isWithdrawn) {
  return lane_.run([documents = std::move(documents), isWithdrawn = std::move(isWithdrawn), refused = refused_,
                    key = persistentStateKey_, folder = names_.GenerateJsonDataDirectory()]() mutable {
    for (auto& [file, document] : *refused)
      if (std::ranges::none_of(documents, [&](auto& newer) { return newer.paths.file == file; }))
        documents.push_back(document);
    Written written;
    written.each.resize(documents.size());
    try {
      makeFolderOf(notePath(folder));
      // Nothing would ever be saved for a note that stays refused. What is written now is newer than what it lists.
      if (readStored(notePath(folder)).state == StoredFile::State::Refused) putAside(notePath(folder));
      finishReplacing(folder);
      for (std::size_t i = 0; i < documents.size(); ++i) {
        writeWhole(documents[i].paths.dummy, Crypto::EncryptText(documents[i].json, key));
        written.each[i] = true;
      }
      if (*isWithdrawn) return written;
      replaceTogether(folder, documents);
      written.isInPlace = true;
      refused->clear();
    } catch (const std::system_error& failure) {
      written.failure = failure.what();
      written.cause = failure.code();
    } catch (const std::exception& failure) {
      written.failure = failure.what();
    }
    if (!written.isInPlace && !*isWithdrawn)
      for (auto& document : documents) refused->insert_or_assign(document.paths.file, document);
    return written;
  });
}

LocalDataHandlers::Copy LocalDataHandlers::ReadNow(const std::string& path, const Documents& refused,
                                                   const std::string& folder, const std::string& key) {
  if (auto newer = refused.find(path); newer != refused.end())
    return {StoredFile::State::Whole, newer->second.json, {}};
  StoredFile file = readStored(placeOf(path, folder));
  file.decode([&](const std::string& content) { return Crypto::DecryptText(AsBytes(content), key); });
  return {file.state, std::move(file.content), std::move(file.why)};
}

Completion<LocalDataHandlers::Copy> LocalDataHandlers::Read(std::string path) {
  return lane_.run([path = std::move(path), refused = refused_, key = persistentStateKey_,
                    folder = names_.GenerateJsonDataDirectory()] { return ReadNow(path, *refused, folder, key); });
}
Completion<std::array<LocalDataHandlers::Copy, 2>> LocalDataHandlers::ReadWithBackup(SavePaths paths) {
  return lane_.run([paths = std::move(paths), refused = refused_, key = persistentStateKey_,
                    folder = names_.GenerateJsonDataDirectory()] {
    return std::array{ReadNow(paths.file, *refused, folder, key), ReadNow(paths.backup(), *refused, folder, key)};
  });
}

Completion<std::vector<LocalDataHandlers::Copy>> LocalDataHandlers::ReadTogether(std::vector<std::string> files) {
  return lane_.run([files = std::move(files), refused = refused_, key = persistentStateKey_,
                    folder = names_.GenerateJsonDataDirectory()] {
    std::vector<Copy> copies;
    for (const std::string& file : files) copies.push_back(ReadNow(file, *refused, folder, key));
    return copies;
  });
}

Completion<> LocalDataHandlers::KeepAside(std::string path) {
  return lane_.run([path = std::move(path)] { keepAside(path); });
}
Completion<> LocalDataHandlers::PutAside(std::string path) {
  return lane_.run([path = std::move(path)] { putAside(path); });
}
Completion<> LocalDataHandlers::Restore(SavePaths paths) {
  return lane_.run([paths = std::move(paths)] { copyWhole(paths.backup(), paths.file); });
}
Completion<> LocalDataHandlers::Remove(SavePaths paths) {
  return lane_.run([paths = std::move(paths), refused = refused_] {
    refused->erase(paths.file);
    removeAll(paths);
    for (auto& path : {paths.file + ".damaged", paths.backup() + ".damaged", paths.file + ".yielded"})
      std::filesystem::remove_all(path);
  });
}

void LocalDataHandlers::Forget() {
  lane_.run([refused = refused_] { refused->clear(); });
}

Completion<> LocalDataHandlers::SetProvisional(SavePaths paths, bool isProvisional) {
  return lane_.run([mark = paths.mark(), isProvisional, folder = names_.GenerateJsonDataDirectory()] {
    std::error_code failure;  // a disk that takes no mark takes no save either
    if (!isProvisional) {
      std::filesystem::remove(mark, failure);
      return;
    }
    std::filesystem::create_directories(folder, failure);
    makeWayFor(mark);
    std::ofstream{mark};
  });
}
Completion<bool> LocalDataHandlers::IsProvisional(SavePaths paths) {
  return lane_.run([mark = paths.mark()] {
    std::error_code failure;
    return std::filesystem::is_regular_file(mark, failure);
  });
}
Completion<> LocalDataHandlers::KeepYielded(SavePaths paths) {
  return lane_.run([paths = std::move(paths)] { keepYielded(paths); });
}
Completion<> LocalDataHandlers::Yield(SavePaths paths) {
  return lane_.run([paths = std::move(paths), refused = refused_] {
    refused->erase(paths.file);
    keepYielded(paths);
    removeAll(paths);
  });
}

}  // namespace ladle::inline data
