#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class ShopInfoBox;

/// The icon of a currency and an amount of it.
class CurrencyRewardVisualizer final : public Component {
 public:
  // These three change nothing for a currency that the world does not know.
  void SetCurrencyValue(const CurrencyValue& value);
  void SetCurrency(const std::string& currencyId, std::string text);
  void SetCurrencyIcon(const std::string& currencyId);

  void SetImage(std::string icon);
  void SetText(std::string text);
  void Clear();

 private:
  DESCRIBED(CurrencyRewardVisualizer);
  Ref<Label> textField_;  // none where the icon says enough
  Ref<zeph::AssetIcon> imageField_;
  Ref<Box> glow_;  // takes the colour of the currency, if there is one
  EconomyContextAccessor* economy_ = nullptr;
  WANTS(CurrencyRewardVisualizer, economy_);
};

/// One reward of an event world's track. Tickets and decoration tokens can be asked what they are for.
class EventWorldRewardItem final : public Component {
 public:
  void SetUp(const EventWorldThresholdRewardData& rewardData);
  void OpenInfoBox();

 private:
  DESCRIBED(EventWorldRewardItem);
  Ref<zeph::AssetIcon> icon_;
  Ref<Box> glow_;
  Ref<Label> title_, descText_;
  Ref<ShopInfoBox> infoBox_;
  Ref<Object> infoButton_;
  std::string dtKey_, btKey_;
  EconomyContextAccessor* economy_ = nullptr;
  WANTS(EventWorldRewardItem, economy_);
};

}  // namespace ladle::world::inline ui
