#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class ShopInfoBox;

/// The counter of one currency. The amount that is still flying towards the FlightOverTargetAnimator beside it is left
/// out, so the number climbs with each landing.
class EconomyViewUI final : public Component {
 public:
  void ShowInfoBox();
  /// So much is on its way, in so many pieces.
  void SetSimulatedAmount(zeph::BigNum amount, int flightAmount);
  /// One has landed.
  void ChangeSimulatedAmount();

 private:
  DESCRIBED(EconomyViewUI);
  void enabled() override;
  void disabled() override;
  void Refresh();

  std::string currencyIdentifier_;
  Ref<Label> currencyText_;
  Ref<ShopInfoBox> infoBox_;

  EconomyContextAccessor* economy_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  EconomyAccessor* balance_ = nullptr;
  zeph::BigNum share_;  // of each piece
  int flightRemaining_ = 0;
  Subscriptions listening_;
  WANTS(EconomyViewUI, economy_, logger_);
};

}  // namespace ladle::world::inline ui
