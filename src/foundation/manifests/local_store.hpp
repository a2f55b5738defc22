#pragma once
#include <filesystem>
#include <string>
#include <utility>

#include "foundation/manifests/manifest_schema.hpp"
#include "kernel/replace_file.hpp"

namespace ladle::zeph::inline manifests {

/// Base of a cache that keeps each text in an encrypted file below one folder. Reading is done at once: the files are
/// small, and the start would wait a frame for each. Writing is left to another thread, and makes the folders it needs.
/// What was fetched must survive a power cut: the player may have no network afterwards.
class LocalStore : public Lifetime {
 public:
  LocalStore(std::filesystem::path folder, std::string key) : folder_(std::move(folder)), key_(std::move(key)) {}

 protected:
  bool Has(const std::string& file) const;
  StringProgress Read(const std::string& file) const;
  Task<GenericProgress> Write(std::string file, std::string text, CancelToken token, OnDisk when = OnDisk::Now);
  void Delete(const std::string& file) const;

 private:
  std::filesystem::path folder_;
  std::string key_;
};

/// A ready-made cache of manifests, in "manifests" of the folder. A schema that names its files otherwise overrides
/// GetManifestPath().
class LocalManifestHandler : public LocalStore, public ILocalManifestLoader, public IManifestWriter {
 public:
  using LocalStore::LocalStore;

  bool ManifestExists(const ManifestBlockInfo& info) override { return Has(GetManifestPath(info)); }
  Task<StringProgress> LoadManifest(ManifestBlockInfo info, CancelToken token) override;
  Task<GenericProgress> WriteManifest(ManifestBlockInfo info, std::string manifestBlock, CancelToken token) override;
  void DeleteManifest(const ManifestBlockInfo& info) override { Delete(GetManifestPath(info)); }

 private:
  virtual std::string GetManifestPath(const ManifestBlockInfo& info) const;
};

}  // namespace ladle::zeph::inline manifests
