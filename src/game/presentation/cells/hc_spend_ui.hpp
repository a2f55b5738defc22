#pragma once
#include <functional>
#include <optional>
#include <span>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {
class IClosingWorld;
}

namespace ladle::world::inline ui {

class DisableableButton;

enum class HCSpendType { Unlock, Upgrade };

/// Something that the player has too few coins for.
struct HCPurchase {
  CurrencyValue value;  // its price
  HCSpendType spendType = HCSpendType::Unlock;
  /// Takes both from him: the coins that he had, and the gems.
  std::function<void(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency)> spend{};
  Object* position = nullptr;             // the button that he pressed
  std::optional<zeph::BigNum> constHC{};  // in place of the coefficient of the world's table
};

/// The gems that make up for the missing coins.
int CalculateHCAmount(const HCPurchase& purchase, zeph::BigNum balance, std::span<const int> coefficients);

/// Offers to pay the rest of a price with gems. A screen has "screens/parts/gem-dialog.json" as its root's last child.
/// In a world that is about to close it only says so: what is bought there might never be ready.
class HCSpendUI final : public Component {
 public:
  /// Opens it for a few seconds; one that is open begins anew.
  void SetUp(HCPurchase purchase);
  /// Buys, or leads to the shop.
  void SpendHC();
  void CloseUI();
  /// Only if it was opened for this button.
  void CloseCommonUI(const Object& position);
  /// For the screen: the player is about to be sent to the shop.
  Event<>& RequestClose() { return requestClose_; }

 private:
  DESCRIBED(HCSpendUI);
  void disabled() override { CloseUI(); }
  void ShowPrice();
  bool IsTooLate() const;
  void PointAt(const Object* position);
  Task<> CloseLater(CancelToken token);

  Ref<Rectangle> dialog_;
  Ref<Box> bubble_;
  Ref<Object> closeButton_;  // covers the screen behind the dialog
  Ref<Label> hcAmountText_, neededSCText_, infoText_;
  Ref<DisableableButton> buyButton_;
  std::string infoStringUnlock_, infoStringUpgrade_;
  float closeTime_ = 6, closeAnimTime_ = 0.14f;

  EconomyContextAccessor* economy_ = nullptr;
  const CurrencyDefinitionAccessor* currencies_ = nullptr;
  const UpgradeUnlockAccessor* prices_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const IClosingWorld* world_ = nullptr;
  decltype(HCPurchase::spend) spend_;
  CurrencyValue currentSCAmount_, currentHCAmount_;
  Ref<Object> position_;
  bool isOpen_ = false;
  CancelSource staying_;
  Event<> requestClose_;
  WANTS(HCSpendUI, economy_, currencies_, prices_, canvases_, screens_, maybe(world_));
};

}  // namespace ladle::world::inline ui
