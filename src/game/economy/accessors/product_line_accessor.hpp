#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/accessors/item_accessors.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One line, on whose branches products are made. Attempts to buy it throw when they are refused.
class ProductLineAccessor final : public IUnlockableAccessor {
 public:
  INJECTED(ProductLineAccessor,
           (std::string identifier, const EconomicData& economicData, const PersistentStateData& state,
            const IVisualAccessor& visuals, EconomyContextAccessor& economy, const LevelAccessor& level,
            ProductContextAccessor& products, IPurchaseController& purchases, SignalBus& signals));

  const std::string& Identifier() const override;
  /// In the order of its branches.
  const std::vector<std::string>& ProducedProducts() const;
  /// -1 when the line does not make it.
  int GetIndexOfProduct(const std::string& productIdentifier) const;
  /// What the player can buy next here; none when he has everything.
  ProductAccessor* GetFirstLockedProduct() const;

  // Unlocking
  bool IsUnlocked() const override;
  const CurrencyValue& UnlockPrice() const;
  /// Of the restaurant.
  int UnlockLevel() const;
  bool UnlockCanBeAfforded() const;
  bool PrerequisitesFulfilled() const;
  void AttemptUnlockProductLine(int screenSequenceID);
  void AttemptUnlockProductLineWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                      const CurrencyValue& hardCurrency);

  // Looks
  const ProductLineVisualData& VisualData() const;
  const std::string& DisplayName() const;
  const std::string& PrefabAddress() const override;
  const std::string& PreviewAddress() const;
  const std::string& IconAddress() const;

  /// Calls back once: now, or when it is unlocked.
  Subscription RegisterToUnlock(std::function<void()> callback) override;
  /// Each change of the player's money is one.
  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall callInstantly = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), callInstantly);
  }

 private:
  const ProductLineEconomicData& data_;
  std::shared_ptr<const PersistentProductLineData> record_;
  const IVisualAccessor& visuals_;
  EconomyContextAccessor& economy_;
  const LevelAccessor& level_;
  ProductContextAccessor& products_;
  IPurchaseController& purchases_;
  Event<> dataChanged_;
  EventOnce<> unlocked_;
  Subscriptions listening_;
};

/// All lines of the world, and what all of them are built of.
class ProductLineContextAccessor final {
 public:
  INJECTED(ProductLineContextAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, const IVisualAccessor& visuals,
            Factory<ProductLineAccessor, std::string> make, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllProductLineIdentifiers() const { return lines_.Identifiers(); }
  bool IsProductLineIdentifierValid(const std::string& identifier) const { return lines_.Has(identifier); }
  /// Throws std::out_of_range when there is no such line.
  ProductLineAccessor& Get(const std::string& productLineIdentifier);
  void ForAllProductLineAccessors(const std::function<void(ProductLineAccessor&)>& action) { lines_.ForAll(action); }

  // By the place in the content. Where there is none the answers are none, an empty text and 0.
  ProductLineAccessor* Get(int productLineIndex);
  bool IsProductLineIndexValid(int index) const;
  std::string GetProductLineIdentifierFromIndex(int index) const;
  int GetProductLineIndex(const std::string& identifier) const;

  const std::vector<std::string>& JointPrefabAddresses() const;
  const std::vector<std::string>& CutPointPrefabAddresses() const;
  const std::vector<std::string>& JointPreviewPrefabAddresses() const;
  const std::vector<std::string>& CutPointPreviewPrefabAddresses() const;
  const std::string& StockBoxPrefabAddress() const;

 private:
  const EconomicData& economicData_;
  const IVisualAccessor& visuals_;
  ItemAccessors<ProductLineAccessor> lines_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline accessors
