/*
 * Stands ghost prefabs in for product lines, tables and the VIP table while they are locked.
 * UnlockPreview runs the whole sequence: it checks the lock, subscribes, loads the ghost and then
 * registers with the previewer, while its subclasses answer which thing is meant and what state it
 * is in. The previewer, the unlock timers and the end of loading lead to Show, which brings
 * spawned_ in line with what is wanted now. DataChange ends the preview once the lock is gone.
 */
#include "engine/prefab/prefab.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/preview/previewer.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"

namespace ladle::world {

/// Shows the ghost of something that is not there yet: whenever the previewer is asked for its identifier, and from the
/// purchase until the real thing comes. Then it removes itself.
class UnlockPreview : public Component, public zeph::IPreviewable {
 public:
  INJECT(UnlockPreview, (zeph::IPreviewer & previewer, Owned<zeph::ITrackableAssetProvider> assets,
                         UnlockTimerWorldUIManager& timers)) {
    previewer_ = &previewer;
    assets_ = std::move(assets);
    timers_ = timers;
  }

  Task<std::string> GetUniqueIdentifier() final { co_return Identifier(); }
  Task<> ActivatePreview() final {
    isPreviewed_ = true;
    Show();
    co_return;
  }
  Task<> DeactivatePreview() final {
    isPreviewed_ = false;
    Show();
    co_return;
  }

 protected:
  DESCRIBED(UnlockPreview);

 private:
  virtual std::string Identifier() const = 0;
  virtual bool IsUnderWay(const UnlockTimerWorldUIManager& timers) const = 0;
  /// False too where the world has no such thing.
  virtual bool IsLocked() const = 0;
  virtual std::string Address() const = 0;
  /// Calls back when it may have been unlocked.
  virtual Subscription Watch(std::function<void()> callback) = 0;

  void started() final {
    // This test has to come first: the other hooks may dereference an accessor that is null when
    // there is nothing to unlock.
    if (!IsLocked()) return destroy();
    watching_ = Watch([this] { DataChange(); });
    building_ = timers_->RegisterToUnderWay([this] { Show(); });
    Register().forget();
  }

  Task<> Register() {
    ghost_ = co_await assets_->LoadAsync<Prefab>(Address())->GetAwaiter();
    // Catches up with an unlock that got under way during the load, when Show returned early for
    // want of a ghost.
    Show();
    if (ghost_) co_await previewer_->RegisterPreviewable(this);
  }

  void Show() {
    if (!ghost_ || isEnding()) return;
    const bool isShown = isPreviewed_ || IsUnderWay(*timers_);
    // The tests of spawned_ let Show be called repeatedly without making a second ghost. A ghost
    // comes back after a hide only if the Ref reads as empty once its object is destroyed.
    if (isShown && !spawned_) spawned_ = ghost_->make(scene(), &object());
    if (!isShown && spawned_) spawned_->destroy();
  }

  void DataChange() {
    // Watch may call back for changes that leave the lock in place, and those are passed over.
    if (isEnding() || IsLocked()) return;
    // Mirrors Register, which offers this to the previewer only when there is a ghost.
    if (ghost_) previewer_->UnregisterPreviewable(*this);
    if (spawned_) spawned_->destroy();
    destroy();
  }

  zeph::IPreviewer* previewer_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::Asset<Prefab> ghost_;
  Ref<Object> spawned_;
  Ref<UnlockTimerWorldUIManager> timers_;
  bool isPreviewed_ = false;
  Subscription watching_, building_;
};

class ProductLinePreview final : public UnlockPreview {
 public:
  // productLineIndex_ has to be set before injection, as line_ is looked up just this once.
  INJECT(ProductLinePreview, (ProductLineContextAccessor & lines)) { line_ = lines.Get(productLineIndex_); }

 private:
  DESCRIBED(ProductLinePreview);
  std::string Identifier() const override { return line_->Identifier(); }
  bool IsUnderWay(const UnlockTimerWorldUIManager& timers) const override {
    return timers.IsUnderWay(UnlockType::ProductLine, line_->Identifier());
  }
  // Without a line this is false, so started() removes the preview before Identifier or Address
  // would dereference line_.
  bool IsLocked() const override { return line_ && !line_->IsUnlocked(); }
  std::string Address() const override { return line_->PreviewAddress(); }
  Subscription Watch(std::function<void()> callback) override { return line_->RegisterToUnlock(std::move(callback)); }

  int productLineIndex_ = 0;
  ProductLineAccessor* line_ = nullptr;
};

class TablePreview final : public UnlockPreview {
  DESCRIBED(TablePreview);
  // The previewer knows table 3 as "table_3", while the timers are asked for plain "3".
  std::string Identifier() const override { return "table_" + std::to_string(tableId_); }
  bool IsUnderWay(const UnlockTimerWorldUIManager& timers) const override {
    return timers.IsUnderWay(UnlockType::Table, std::to_string(tableId_));
  }
  // An invalid id counts as not locked, and the preview then removes itself at the start.
  bool IsLocked() const override { return tables_->IsTableIdValid(tableId_) && !tables_->IsTableUnlocked(tableId_); }
  std::string Address() const override { return tables_->GetPreviewAddress(); }
  Subscription Watch(std::function<void()> callback) override {
    return tables_->RegisterToDataChange(std::move(callback));
  }

  int tableId_ = 0;
  TablesContextAccessor* tables_ = nullptr;
  WANTS(TablePreview, tables_);
};

class VIPTablePreview final : public UnlockPreview {
  DESCRIBED(VIPTablePreview);
  std::string Identifier() const override { return previewIdentity_; }
  bool IsUnderWay(const UnlockTimerWorldUIManager& timers) const override {
    return timers.IsUnderWay(UnlockType::VIPTable);
  }
  bool IsLocked() const override { return !table_->IsUnlocked(); }
  std::string Address() const override { return table_->PreviewAddress(); }
  Subscription Watch(std::function<void()> callback) override { return table_->RegisterToUnlock(std::move(callback)); }

  std::string previewIdentity_ = "VIPTable";
  VIPBoostAccessor* table_ = nullptr;
  WANTS(VIPTablePreview, table_);
};

FIELDS(UnlockPreview)
FIELDS_OF(ProductLinePreview, UnlockPreview, productLineIndex_)
FIELDS_OF(TablePreview, UnlockPreview, tableId_)
FIELDS_OF(VIPTablePreview, UnlockPreview, previewIdentity_)

}  // namespace ladle::world
