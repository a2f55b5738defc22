#include "game/economy/accessors/product_line_accessor.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

ProductLineAccessor::ProductLineAccessor(std::string identifier, const EconomicData& economicData,
                                         const PersistentStateData& state, const IVisualAccessor& visuals,
                                         EconomyContextAccessor& economy, const LevelAccessor& level,
                                         ProductContextAccessor& products, IPurchaseController& purchases,
                                         SignalBus& signals)
    : data_(Require(economicData.productLines, identifier)),
      record_(state.persistentProductLineData.Require(identifier)),
      visuals_(visuals),
      economy_(economy),
      level_(level),
      products_(products),
      purchases_(purchases) {
  listening_ += signals.on<ProductLineUnlockedEvent>([this](const ProductLineUnlockedEvent& event) {
    if (event.Identifier != Identifier()) return;
    dataChanged_();
    unlocked_();
  });
  listening_ += signals.on<CurrencyChangedEvent>(
      [this, softCurrency = &economicData.currencyDefinitionData.softCurrency](const CurrencyChangedEvent& event) {
        if (event.CurrencyIdentifier == *softCurrency) dataChanged_();
      });
  listening_ += signals.on<LevelUpEvent>([this] { dataChanged_(); });
}

const std::string& ProductLineAccessor::Identifier() const {
  return record_->identifier;
}
const std::vector<std::string>& ProductLineAccessor::ProducedProducts() const {
  return data_.producedProducts;
}
int ProductLineAccessor::GetIndexOfProduct(const std::string& productIdentifier) const {
  auto place = std::ranges::find(ProducedProducts(), productIdentifier);
  return place == ProducedProducts().end() ? -1 : int(place - ProducedProducts().begin());
}
ProductAccessor* ProductLineAccessor::GetFirstLockedProduct() const {
  for (auto& identifier : ProducedProducts())
    if (ProductAccessor& product = products_.Get(identifier); !product.IsUnlocked()) return &product;
  return nullptr;
}

// Unlocking

bool ProductLineAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
const CurrencyValue& ProductLineAccessor::UnlockPrice() const {
  return data_.unlockPrice;
}
int ProductLineAccessor::UnlockLevel() const {
  return data_.unlockLevel;
}
bool ProductLineAccessor::UnlockCanBeAfforded() const {
  return IsUnlocked() || economy_.CanAfford(UnlockPrice().Abs());
}
bool ProductLineAccessor::PrerequisitesFulfilled() const {
  return level_.Level() >= UnlockLevel();
}
void ProductLineAccessor::AttemptUnlockProductLine(int screenSequenceID) {
  purchases_.PurchaseProductLine(Identifier(), screenSequenceID);
}
void ProductLineAccessor::AttemptUnlockProductLineWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                                         const CurrencyValue& hardCurrency) {
  purchases_.PurchaseProductLineWithHC(Identifier(), screenSequenceID, softCurrency, hardCurrency);
}
Subscription ProductLineAccessor::RegisterToUnlock(std::function<void()> callback) {
  return RegisterOnce(unlocked_, IsUnlocked(), std::move(callback));
}

// Looks

const ProductLineVisualData& ProductLineAccessor::VisualData() const {
  return OrEmpty(visuals_.GetProductLineVisualData(Identifier()));
}
const std::string& ProductLineAccessor::DisplayName() const {
  return VisualData().name;
}
const std::string& ProductLineAccessor::PrefabAddress() const {
  return VisualData().prefabAddress;
}
const std::string& ProductLineAccessor::PreviewAddress() const {
  return VisualData().previewAddress;
}
const std::string& ProductLineAccessor::IconAddress() const {
  return VisualData().iconAddress;
}

// All lines

ProductLineContextAccessor::ProductLineContextAccessor(const EconomicData& economicData,
                                                       const PersistentStateData& state, const IVisualAccessor& visuals,
                                                       Factory<ProductLineAccessor, std::string> make,
                                                       zeph::IZephLogger& logger)
    : economicData_(economicData),
      visuals_(visuals),
      lines_(economicData.productLines, state.persistentProductLineData, make),
      logger_(logger) {}

ProductLineAccessor& ProductLineContextAccessor::Get(const std::string& productLineIdentifier) {
  if (!IsProductLineIdentifierValid(productLineIdentifier))
    logger_.E("Invalid product line identifier : " + NameForLog(productLineIdentifier));
  return lines_.Get(productLineIdentifier);
}

ProductLineAccessor* ProductLineContextAccessor::Get(int productLineIndex) {
  auto identifier = GetProductLineIdentifierFromIndex(productLineIndex);
  return IsProductLineIdentifierValid(identifier) ? &lines_.Get(identifier) : nullptr;
}
bool ProductLineContextAccessor::IsProductLineIndexValid(int index) const {
  return 0 <= index && index < int(economicData_.productLines.size());
}
std::string ProductLineContextAccessor::GetProductLineIdentifierFromIndex(int index) const {
  return IsProductLineIndexValid(index) ? economicData_.productLines[std::size_t(index)].identifier : "";
}
int ProductLineContextAccessor::GetProductLineIndex(const std::string& identifier) const {
  return IsProductLineIdentifierValid(identifier) ? IndexOf(economicData_.productLines, identifier) : 0;
}

const std::vector<std::string>& ProductLineContextAccessor::JointPrefabAddresses() const {
  return visuals_.GetGeneralProductlineVisualData().jointPrefabAddresses;
}
const std::vector<std::string>& ProductLineContextAccessor::CutPointPrefabAddresses() const {
  return visuals_.GetGeneralProductlineVisualData().cutPointPrefabAddresses;
}
const std::vector<std::string>& ProductLineContextAccessor::JointPreviewPrefabAddresses() const {
  return visuals_.GetGeneralProductlineVisualData().jointPreviewPrefabAddresses;
}
const std::vector<std::string>& ProductLineContextAccessor::CutPointPreviewPrefabAddresses() const {
  return visuals_.GetGeneralProductlineVisualData().cutPointPreviewPrefabAddresses;
}
const std::string& ProductLineContextAccessor::StockBoxPrefabAddress() const {
  return visuals_.GetGeneralProductlineVisualData().stockBoxPrefabAddress;
}

}  // namespace ladle::world
