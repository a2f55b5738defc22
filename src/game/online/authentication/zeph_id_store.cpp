#include "game/online/authentication/zeph_id_store.hpp"

#include <filesystem>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/files/async_file_writer.hpp"
#include "foundation/files/crypto.hpp"
#include "foundation/files/encryption.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/background.hpp"
#include "kernel/console.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline authentication {
namespace {

struct HashedZephIDsData {
  std::vector<std::string> data;
  DESCRIBED(HashedZephIDsData);
};
FIELDS(HashedZephIDsData, data)

std::string CalculateZephIDHash(std::string_view zephId) {
  return Crypto::Sha256Text(zephId);
}

}  // namespace

ZephIDStore::ZephIDStore(std::string encryptionKey, IZephLogger& logger, Preferences& preferences, const Device& device)
    : encryptionKey_(std::move(encryptionKey)),
      fileName_(DataUtility::GenerateEncryptedFileNameWithExtension(ZephID_STORE_FILE, encryptionKey_)),
      logger_(logger),
      preferences_(preferences),
      device_(device) {}

std::string ZephIDStore::GetZephIDStorePath() const {
  return device_.dataFolder() + "/Saves/" + fileName_;
}

std::string ZephIDStore::BackupPath() const {
  return GetZephIDStorePath() + ".bak";
}

Task<std::optional<std::string>> ZephIDStore::LoadZephID() {
  const StoredFile file = co_await Read(GetZephIDStorePath()), before = co_await Read(BackupPath());
  const std::optional<std::string> id = IdIn(file), backup = IdIn(before);
  for (const StoredFile* read : {&file, &before}) {
    const std::string text = "ZephIDStore: Failed to read from ZephID store. " + read->why;
    if (!read->why.empty()) id || backup ? logger_.W(text) : logger_.E(text);
  }
  if (id && id != backup) co_await Write(BackupPath(), *id);
  if (!id && backup) co_await Write(GetZephIDStorePath(), *backup);
  co_return id ? id : backup;
}

Task<bool> ZephIDStore::IsOutOfReach() {
  const StoredFile file = co_await Read(GetZephIDStorePath()), before = co_await Read(BackupPath());
  const bool isRefused = file.state == StoredFile::State::Refused || before.state == StoredFile::State::Refused;
  co_return isRefused && !IdIn(file) && !IdIn(before);
}

Task<bool> ZephIDStore::SaveZephID(std::string zephId) {
  // The digests first, that of the id in the file too: a file without its digest would be a player lost.
  Digests digests = LoadHashedZephIDs();
  if (auto old = co_await LoadZephID()) digests.insert(CalculateZephIDHash(*old));
  digests.insert(CalculateZephIDHash(zephId));
  SaveHashedZephIDs(digests);

  if (!co_await Write(GetZephIDStorePath(), zephId)) co_return false;
  co_await Write(BackupPath(), zephId);
  co_return true;
}

Task<> ZephIDStore::EraseZephID() {
  std::optional<std::string> id = co_await LoadZephID();
  for (const std::string& file : {BackupPath(), GetZephIDStorePath()}) std::filesystem::remove_all(file);
  if (id) Disown(*id);
}

Task<StoredFile> ZephIDStore::Read(std::string file) {
  StoredFile found = co_await inBackground([file, key = encryptionKey_] {
    return readStored(file).decode([&](const std::string& text) { return Crypto::DecryptText(AsBytes(text), key); });
  });
  co_return found;
}

std::optional<std::string> ZephIDStore::IdIn(const StoredFile& file) const {
  const std::string& id = file.content;
  if (id.empty()) return std::nullopt;
  if (!preferences_.has(ZephID_PREFS_KEY)) {
    logger_.I("Player prefs doesn't have ZephID key. Returning ZephID: " + id);
    return id;
  }
  return LoadHashedZephIDs().contains(CalculateZephIDHash(id)) ? std::optional(id) : std::nullopt;
}

Task<bool> ZephIDStore::Write(std::string file, std::string zephId) {
  try {
    makeFolderOf(file);
    auto writer = makeOwned<AsyncFileWriter>(std::move(file), encryptionKey_);
    co_return (co_await writer->WriteJson({}, std::move(zephId))).completed;
  } catch (const std::exception&) {
    logger_.E("ZephIDStore: Failed to write to ZephID store. " + console::trace(std::current_exception()));
    co_return false;
  }
}

void ZephIDStore::Disown(const std::string& zephId) {
  Digests digests = LoadHashedZephIDs();
  if (digests.erase(CalculateZephIDHash(zephId))) SaveHashedZephIDs(digests);
}

ZephIDStore::Digests ZephIDStore::LoadHashedZephIDs() const {
  HashedZephIDsData stored;
  for (auto& problem : fromJson(stored, preferences_.text(ZephID_PREFS_KEY, "{}")))
    logger_.E("FromJson Exception at {0}.LoadHashedZephIDs: {1}", {"ZephIDStore", problem});
  Digests digests;
  for (auto& digest : stored.data) digests.insert(toLower(digest));
  return digests;
}

void ZephIDStore::SaveHashedZephIDs(const Digests& digests) {
  if (digests.empty()) return preferences_.remove(ZephID_PREFS_KEY);
  preferences_.set(ZephID_PREFS_KEY, toJson(HashedZephIDsData{{digests.begin(), digests.end()}}));
}

}  // namespace ladle::zeph::inline authentication
