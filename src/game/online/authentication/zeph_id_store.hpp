#pragma once
#include <optional>
#include <set>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline authentication {

/// Keeps the player id on the device.
class IZephIDStore {
 public:
  virtual ~IZephIDStore() = default;
  /// None where there is no id that counts; failures are logged.
  virtual Task<std::optional<std::string>> LoadZephID() = 0;
  /// Whether there is none only because the device doesn't give its file now. Nobody may make up another one then.
  virtual Task<bool> IsOutOfReach() = 0;
  /// Whether it is stored. Wherever this is cut short, the device has the old id or the new one.
  virtual Task<bool> SaveZephID(std::string zephId) = 0;
  virtual Task<> EraseZephID() = 0;
  /// An id that another has replaced counts no more, should its file come back.
  virtual void Disown(const std::string& zephId) = 0;
};

/// An encrypted file among the saves. Its id counts if the preferences have its digest, or have no digests at all: so a
/// file from somebody else's device makes nobody that player. All saves are found by the id, so the file has a backup,
/// and whichever of the two is damaged is written anew from the other.
class ZephIDStore final : public Lifetime, public IZephIDStore {
 public:
  static constexpr const char *ZephID_PREFS_KEY = "ZephID", *ZephID_STORE_FILE = "zephIdStore";

  /// The key is 32 bytes in Base64, and also makes the file's name.
  INJECTED(ZephIDStore,
           (std::string encryptionKey, IZephLogger& logger, Preferences& preferences, const Device& device));

  Task<std::optional<std::string>> LoadZephID() override;
  Task<bool> IsOutOfReach() override;
  Task<bool> SaveZephID(std::string zephId) override;
  Task<> EraseZephID() override;
  void Disown(const std::string& zephId) override;

  std::string GetZephIDStorePath() const;

 private:
  using Digests = std::set<std::string>;
  std::string BackupPath() const;
  Task<StoredFile> Read(std::string file);
  std::optional<std::string> IdIn(const StoredFile& file) const;
  Task<bool> Write(std::string file, std::string zephId);
  Digests LoadHashedZephIDs() const;
  void SaveHashedZephIDs(const Digests& digests);

  const std::string encryptionKey_, fileName_;
  IZephLogger& logger_;
  Preferences& preferences_;
  const Device& device_;
};

}  // namespace ladle::zeph::inline authentication
