// Steps that make the restaurant ready for a lesson.
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/service_sim/staff/cook_speed_override.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"
#include "game/world_core/interfaces/reward_system.hpp"

namespace ladle::world::inline tutorials {

class AddCurrencyNode final : public TutorialActionNode {
  void Act() override {
    const std::string& currency = amount_.Identifier();
    // An identifier that the economy does not know leads to a warning and no more, so the graph
    // goes on without any currency added.
    if (economy_->IsCurrencyIdentifierValid(currency))
      economy_->Get(currency).AddCurrency(amount_.Amount());
    else
      logger_->W("AddCurrencyNode: Currency identifier '{0}' was invalid, didn't add currency.", {currency});
  }

  CurrencyValue amount_;
  EconomyContextAccessor* economy_ = nullptr;
  DESCRIBED(AddCurrencyNode);
  WANTS(AddCurrencyNode, economy_);
};
FIELDS_OF(AddCurrencyNode, TutorialFlowNode, amount_)

class AddStockNode final : public TutorialActionNode {
  void Act() override {
    // A wrong identifier is handled as in AddCurrencyNode: a warning, no stock and no exception.
    if (products_->IsProductIdentifierValid(productIdentifier_))
      products_->Get(productIdentifier_).AddStock(amount_);
    else
      logger_->W("AddStockNode: Product identifier '{0}' was invalid, didn't add stock.", {productIdentifier_});
  }

  std::string productIdentifier_;
  int amount_ = 0;
  ProductContextAccessor* products_ = nullptr;
  DESCRIBED(AddStockNode);
  WANTS(AddStockNode, products_);
};
FIELDS_OF(AddStockNode, TutorialFlowNode, productIdentifier_, amount_)

// What these switch on with their `state` stays so until another of them switches it off, or the world ends.

class OverrideCookSpeedNode final : public TutorialActionNode {
  void Act() override {
    cooks_->CookSpeedOverrideActive = state_;
    // Switching off changes only the flag; the cook time of the last override stays stored, and
    // this node's cookTime_ is not used then.
    if (state_) cooks_->CookSpeedOverride = cookTime_;
  }

  bool state_ = false;
  float cookTime_ = 0;  // seconds for a dish
  SadTutorialSolutions* cooks_ = nullptr;
  DESCRIBED(OverrideCookSpeedNode);
  WANTS(OverrideCookSpeedNode, cooks_);
};
FIELDS_OF(OverrideCookSpeedNode, TutorialFlowNode, state_, cookTime_)

class OverridePricesNode final : public TutorialActionNode {
  void Act() override {
    // The level counts for upgrades alone. With level_ 3 an upgrade's key holds 3, and any other
    // spending gets -1, so a stray level in the data cannot make two keys of one price. Adding and
    // removing build the key alike: the node that takes an override back must repeat the types and
    // identifier, and for an upgrade the level, of the one that set it.
    const PriceOverrideKey key{spendType_, spendableType_, identifier_, spendType_ == SpendType::Upgrade ? level_ : -1};
    if (state_)
      prices_->AddOverridenPrice({key, newPrice_});
    else
      prices_->RemoveOverridenPrice(key);
  }

  bool state_ = false;
  SpendType spendType_{};
  SpendableType spendableType_{};
  std::string identifier_;
  int level_ = 0;  // before the upgrade
  // Used only when state_ is true; removal goes by the key alone.
  CurrencyValue newPrice_;
  IPriceOverrideManager* prices_ = nullptr;
  DESCRIBED(OverridePricesNode);
  WANTS(OverridePricesNode, prices_);
};
FIELDS_OF(OverridePricesNode, TutorialFlowNode, state_, spendType_, spendableType_, identifier_, level_, newPrice_)

/// False holds the rewards' popups back; each such step needs one that says true.
class RewardSystemNode final : public TutorialActionNode {
  void Act() override {
    if (state_)
      rewards_->EnableSequences();
    else
      rewards_->PauseSequences();
  }

  // False by default, so a node whose data leaves this out pauses the sequences.
  bool state_ = false;
  IRewardSystem* rewards_ = nullptr;
  DESCRIBED(RewardSystemNode);
  WANTS(RewardSystemNode, rewards_);
};
FIELDS_OF(RewardSystemNode, TutorialFlowNode, state_)

}  // namespace ladle::world::inline tutorials
