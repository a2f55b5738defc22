#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/ui/graphics/box.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

/// Whether the player can pay a price.
struct Means {
  bool canPurchase = false;
  bool canPurchaseWithHC = false;  // gems can make up what is missing
};

/// The whole percent that a sale takes off: 20 for 0.8, 66 for 0.333.
int DiscountPercent(float priceMultiplier);

/// Shows a price, and whether it can be paid; the rest is its owner's. One that pays with a token shows no price.
class MoneyButton final : public Component {
 public:
  /// The icon stays unless another is named. A discount's badge goes.
  void SetPrice(zeph::BigNum amount, Means means, const std::string& currencyIcon = "");
  /// Nothing but the amount; 0 is free.
  void SetPrice(zeph::BigNum amount);
  void SetDiscountPrice(zeph::BigNum discountAmount, int discountMultiplier, Means means);
  void SetCanPurchase(Means means);
  /// Floats why it cannot be used. Without a reason, or with "Not Enough Money", it says what its prefab does.
  void ActivateCantUseText(const std::string& reason = "");

  void SetInteractable(bool interactable);
  Event<>& Clicked();

 private:
  DESCRIBED(MoneyButton);

  Ref<Button> button_;
  Ref<Box> buttonImage_;
  Box::Style availableBackground_ = Box::Style::Buy, uiUpgradeButtonSpriteForToken_ = Box::Style::Boost;
  Box::Style notAvailableBackground_ = Box::Style::TooDear, availableHCBackground_ = Box::Style::TooDear;
  bool useInteractable_ = false;  // it cannot be pressed while it cannot be paid
  bool isToken_ = false;
  // Each of the following may be missing, and one object may have several roles.
  Ref<Label> text_, discountText_;
  Ref<Object> discountImage_, moneyIcon_, freeText_;
  Ref<Object> labelText_, hcText_, noInternetText_;  // can be paid; with gems; not at all
  Ref<Object> hcBadge_;
  Ref<Object> tokenText_, tokenUnpurchaseableText_;
  Ref<ImageView> currencyIcon_;
  bool shouldRescaleCurrencyIcon_ = false;  // small unless it is gems
  Ref<FloatingText> cantUseText_;

  bool freeActive_ = false;
  std::optional<std::string> cantUseKey_;  // its prefab's
};

}  // namespace ladle::world::inline ui
