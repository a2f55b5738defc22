#include "game/data/saves/local_data_handlers.hpp"

#include <filesystem>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"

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
    writeWhole(to + ".new", FileUtil::Read(from));
    std::filesystem::rename(to + ".new", to);
  } catch (const std::system_error&) {
    std::filesystem::rename(from, to, failure);
  }
}

}  // namespace

bool BackupAndReplaceSave(const SavePaths& paths) {
  if (!std::filesystem::exists(paths.dummy)) return false;
  if (std::filesystem::exists(paths.file)) std::filesystem::rename(paths.file, paths.backup());
  std::filesystem::rename(paths.dummy, paths.file);
  return true;
}

LocalDataHandlers::LocalDataHandlers(const DataFileName& names, SaveKeys keys, CrashReporter* crashes)
    : names_(names), persistentStateKey_(std::move(keys.PersistentStateKey)), crashes_(crashes) {}

Completion<LocalDataHandlers::Written> LocalDataHandlers::Write(std::vector<Document> documents,
                                                                std::shared_ptr<const std::atomic<bool>> isWithdrawn) {
  return lane_.run([documents = std::move(documents), isWithdrawn = std::move(isWithdrawn), key = persistentStateKey_,
                    folder = names_.GenerateJsonDataDirectory()] {
    Written written;
    for (auto& document : documents) {
      written.each.push_back(false);
      try {
        std::filesystem::create_directories(folder);
        writeWhole(document.paths.dummy, Crypto::EncryptText(document.json, key));
        written.each.back() = true;
      } catch (const std::exception& failure) {
        written.failure = failure.what();
      }
    }
    if (!written.failure.empty() || *isWithdrawn) return written;
    try {
      for (auto& document : documents)
        if (!BackupAndReplaceSave(document.paths)) return written;
      written.isInPlace = true;
    } catch (const std::exception& failure) {
      written.failure = failure.what();
    }
    return written;
  });
}

Completion<LocalDataHandlers::Copy> LocalDataHandlers::Read(std::string path) {
  return lane_.run([path = std::move(path), key = persistentStateKey_] {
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
    for (auto& path : {paths.backup(), paths.dummy, paths.file}) FileUtil::Delete(path);
  });
}

Owned<IAsyncFileReader> LocalDataHandlers::GenerateAsyncFileReader(std::string_view userIdentifier,
                                                                   std::string_view fieldIdentifier) const {
  return makeOwned<AsyncFileReader>(names_.GenerateSaveFilePath(userIdentifier, fieldIdentifier), persistentStateKey_,
                                    crashes_);
}
Owned<IAsyncFileWriter> LocalDataHandlers::GenerateAsyncFileWriter(std::string_view userIdentifier,
                                                                   std::string_view fieldIdentifier) const {
  std::filesystem::create_directories(names_.GenerateJsonDataDirectory());
  return makeOwned<AsyncFileWriter>(names_.GenerateSaveFilePath(userIdentifier, fieldIdentifier), persistentStateKey_);
}

}  // namespace ladle::inline data
