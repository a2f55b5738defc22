#include "game/data/saves/local_data_handlers.hpp"

#include <filesystem>
#include <fstream>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "kernel/replace_file.hpp"

namespace ladle::inline data {
namespace {

using namespace zeph;

void writeWhole(const std::string& path, BytesView content) {
  FileStream file(path, FileMode::Create, FileAccess::Write, FileShare::Read);
  file.Write(content);
  file.Flush();
}

/// Under another name first, so that there is never half a copy. What cannot be read is moved there as it is.
void copyWhole(const std::string& from, const std::string& to) {
  std::error_code failure;
  try {
    replaceFile(to, AsText(FileUtil::Read(from)), OnDisk::Now);
  } catch (const std::system_error&) {
    std::filesystem::rename(from, to, failure);
  }
}

// Several files cannot be renamed at once. So when all are written, a note lists them, and they count as the saves
// from then on. It stays until the last has taken its place.

std::string notePath(const std::filesystem::path& folder) {
  return folder / "replacing";
}

void replaceTogether(const std::string& folder, const std::vector<LocalDataHandlers::Document>& documents) {
  std::string names;
  for (auto& document : documents)
    for (std::filesystem::path path : {document.paths.dummy, document.paths.file})
      names += path.filename().string() + '\n';
  const std::string note = notePath(folder);
  replaceFile(note, names, OnDisk::Now);
  for (auto& document : documents) BackupAndReplaceSave(document.paths);
  std::filesystem::remove(note);
}

void finishReplacing(const std::filesystem::path& folder) {
  std::ifstream note(notePath(folder));
  if (!note) return;
  auto inFolder = [&](std::filesystem::path name) { return (folder / name.filename()).string(); };
  for (std::string dummy, file; std::getline(note, dummy) && std::getline(note, file) && !note.eof();)
    if (std::filesystem::is_regular_file(inFolder(dummy))) BackupAndReplaceSave({inFolder(file), inFolder(dummy)});
  std::filesystem::remove(notePath(folder));
}

void removeAll(const SavePaths& paths) {
  for (auto& path : {paths.backup(), paths.dummy, paths.file, paths.mark()}) FileUtil::Delete(path);
}

}  // namespace

bool BackupAndReplaceSave(const SavePaths& paths) {
  if (!std::filesystem::exists(paths.dummy)) return false;
  if (std::filesystem::exists(paths.file)) std::filesystem::rename(paths.file, paths.backup());
  std::filesystem::rename(paths.dummy, paths.file);
  return true;
}

LocalDataHandlers::LocalDataHandlers(const DataFileName& names, SaveKeys keys)
    : names_(names), persistentStateKey_(std::move(keys.PersistentStateKey)) {}

Completion<LocalDataHandlers::Written> LocalDataHandlers::Write(std::vector<Document> documents,
                                                                std::shared_ptr<const std::atomic<bool>> isWithdrawn) {
  return lane_.run([documents = std::move(documents), isWithdrawn = std::move(isWithdrawn), key = persistentStateKey_,
                    folder = names_.GenerateJsonDataDirectory()] {
    Written written;
    written.each.resize(documents.size());
    try {
      std::filesystem::create_directories(folder);
      finishReplacing(folder);
      for (std::size_t i = 0; i < documents.size(); ++i) {
        writeWhole(documents[i].paths.dummy, Crypto::EncryptText(documents[i].json, key));
        written.each[i] = true;
      }
      if (*isWithdrawn) return written;
      replaceTogether(folder, documents);
      written.isInPlace = true;
    } catch (const std::system_error& failure) {
      written.failure = failure.what();
      written.cause = failure.code();
    } catch (const std::exception& failure) {
      written.failure = failure.what();
    }
    return written;
  });
}

Completion<LocalDataHandlers::Copy> LocalDataHandlers::Read(std::string path) {
  return lane_.run([path = std::move(path), key = persistentStateKey_, folder = names_.GenerateJsonDataDirectory()] {
    finishReplacing(folder);
    Copy copy{.exists = std::filesystem::exists(path), .json = {}, .failure = {}};
    if (!copy.exists) return copy;
    try {
      copy.json = Crypto::DecryptText(FileUtil::Read(path), key);
    } catch (const std::exception& failure) {
      copy.failure = failure.what();
    }
    return copy;
  });
}

Completion<> LocalDataHandlers::KeepAside(std::string path) {
  return lane_.run([path = std::move(path)] { copyWhole(path, path + ".damaged"); });
}
Completion<> LocalDataHandlers::Restore(SavePaths paths) {
  return lane_.run([paths = std::move(paths)] { copyWhole(paths.backup(), paths.file); });
}
Completion<> LocalDataHandlers::Remove(SavePaths paths) {
  return lane_.run([paths = std::move(paths)] {
    removeAll(paths);
    for (auto& path : {paths.file + ".damaged", paths.backup() + ".damaged", paths.file + ".yielded"})
      FileUtil::Delete(path);
  });
}

Completion<> LocalDataHandlers::SetProvisional(SavePaths paths, bool isProvisional) {
  return lane_.run([mark = paths.mark(), isProvisional, folder = names_.GenerateJsonDataDirectory()] {
    std::error_code failure;  // a disk that takes no mark takes no save either
    if (!isProvisional) {
      std::filesystem::remove(mark, failure);
      return;
    }
    std::filesystem::create_directories(folder, failure);
    std::ofstream{mark};
  });
}
Completion<bool> LocalDataHandlers::IsProvisional(SavePaths paths) {
  return lane_.run([mark = paths.mark()] { return std::filesystem::exists(mark); });
}
Completion<> LocalDataHandlers::Yield(SavePaths paths) {
  return lane_.run([paths = std::move(paths)] {
    copyWhole(paths.file, paths.file + ".yielded");
    removeAll(paths);
  });
}

}  // namespace ladle::inline data
