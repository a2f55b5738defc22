#include "foundation/manifests/local_store.hpp"

#include "foundation/files/crypto.hpp"
#include "foundation/manifests/encrypted_file.hpp"
#include "kernel/background.hpp"

namespace ladle::zeph::inline manifests {

bool LocalStore::Has(const std::string& file) const {
  std::error_code ignored;
  return std::filesystem::is_regular_file(folder_ / file, ignored);
}

StringProgress LocalStore::Read(const std::string& file) const {
  if (!Has(file)) return Progress::Error("File not found");
  try {
    return EncryptedFileReader{folder_ / file, key_}.Read();
  } catch (...) {
    return Progress::Caught();
  }
}

Task<GenericProgress> LocalStore::Write(std::string file, std::string text, CancelToken token, OnDisk when) {
  try {
    token.throwIfCancelled();
    auto writing = inBackground([path = folder_ / file, key = key_, text = std::move(text), when] {
      std::filesystem::create_directories(path.parent_path());
      EncryptedFileWriter{path, key, when}.Write(text);
    });
    co_await writing.endedBy(token);
    co_return Progress::Success();
  } catch (...) {
    co_return Progress::Caught();
  }
}

void LocalStore::Delete(const std::string& file) const {
  EncryptedFileWriter{folder_ / file, key_}.RemoveTargetFile();
}

Task<StringProgress> LocalManifestHandler::LoadManifest(ManifestBlockInfo info, CancelToken token) {
  if (token.isCancelled()) co_return Progress::Cancel();
  co_return Read(GetManifestPath(info));
}

Task<GenericProgress> LocalManifestHandler::WriteManifest(ManifestBlockInfo info, std::string manifestBlock,
                                                          CancelToken token) {
  return Write(GetManifestPath(info), std::move(manifestBlock), std::move(token));
}

std::string LocalManifestHandler::GetManifestPath(const ManifestBlockInfo& info) const {
  std::string name = info.ManifestBlockIdentifier + "_" + info.ManifestBlockVersion;
  return "manifests/" + Crypto::ToBase64(AsBytes(name)) + "_" + name + ".manifest";
}

}  // namespace ladle::zeph::inline manifests
