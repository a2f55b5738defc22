// What graphs can ask about what the player has bought. Whatever the world lacks is logged, and answered with false.
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline tutorials {

// Hands isValid back unchanged, so it can guard a lookup in an `if` or to the left of `&&`. Only a
// failure is logged: an unknown product "x" gives "Invalid product identifier x in GetLevel node."
static bool IsKnown(bool isValid, const std::string& what, const char* node) {
  if (!isValid) console::info("Invalid " + what + " in " + node + " node.");
  return isValid;
}

enum class GetLevelOptions { Product, Recipe, Truck, World };
ENUM(GetLevelOptions, Product, Recipe, Truck, World)

class GetLevelNode final : public TutorialNode {
  // The output's name is ignored, because level_ is the only output. An unknown identifier gives
  // the bool false where the other paths give a level, so whatever reads the answer must cope with
  // both.
  Value GetValue(std::string_view) override {
    const std::string& id = identifier_;
    switch (options_) {
      case GetLevelOptions::Product:
        // The check has to stay ahead of Get, which is thereby asked only for identifiers that the
        // accessor itself calls valid.
        if (!IsKnown(products_->IsProductIdentifierValid(id), "product identifier " + id, "GetLevel")) return false;
        return products_->Get(id).CurrentLevelState();
      case GetLevelOptions::Recipe:
        if (!IsKnown(recipes_->IsRecipeIdentifierValid(id), "recipe identifier " + id, "GetLevel")) return false;
        return recipes_->Get(id).CurrentLevelState();
      // Truck and World read no identifier, so identifier_ may stay empty for them and nothing is
      // checked or logged.
      case GetLevelOptions::Truck:
        return offline_->TruckLevel();
      case GetLevelOptions::World:
        return world_->Level();
    }
    // Reached only when options_ holds a value outside the four cases. Every case returns, so a
    // new option needs its own case or it ends here.
    throw std::out_of_range("options");
  }

  GetLevelOptions options_ = GetLevelOptions::Product;
  std::string identifier_;
  zeph::Out level_;
  // The four accessors are null until WANTS has had them filled in. GetValue uses them unchecked,
  // so no graph may ask before that.
  ProductContextAccessor* products_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  OfflineEarningAccessor* offline_ = nullptr;
  LevelAccessor* world_ = nullptr;
  DESCRIBED(GetLevelNode);
  WANTS(GetLevelNode, products_, recipes_, offline_, world_);
};
FIELDS_OF(GetLevelNode, BaseNode, options_, identifier_, level_)

enum class IsUnlockedOptions { Table, ProductLine, Recipe, Product, VipTable };
ENUM(IsUnlockedOptions, Table, ProductLine, Recipe, Product, VipTable)

class IsUnlockedNode final : public TutorialNode {
  Value GetValue(std::string_view) override {
    const std::string& id = identifier_;
    // Fixes the node's name for the log, so that the cases pass only the check and the
    // description.
    auto known = [](bool isValid, const std::string& what) { return IsKnown(isValid, what, "IsUnlocked"); };
    switch (options_) {
      case IsUnlockedOptions::Table:
        // The `&&` stops at an unknown id, so the second call never sees one. toText is needed
        // because adding an int to a string literal would move a pointer instead of joining text.
        return known(tables_->IsTableIdValid(tableId_), "table id " + toText(tableId_)) &&
               tables_->IsTableUnlocked(tableId_);
      case IsUnlockedOptions::ProductLine:
        return known(lines_->IsProductLineIdentifierValid(id), "product line identifier " + id) &&
               lines_->Get(id).IsUnlocked();
      case IsUnlockedOptions::Recipe:
        return known(recipes_->IsRecipeIdentifierValid(id), "recipe identifier " + id) &&
               recipes_->Get(id).IsUnlocked();
      case IsUnlockedOptions::Product:
        return known(products_->IsProductIdentifierValid(id), "product identifier " + id) &&
               products_->Get(id).IsUnlocked();
      // There is no id to check here, so this case never logs.
      case IsUnlockedOptions::VipTable:
        return vipTable_->IsUnlocked();
    }
    throw std::out_of_range("options");
  }

  // A node left at its defaults asks about table 0. Only Table reads tableId_; the product line,
  // recipe and product cases read identifier_.
  IsUnlockedOptions options_ = IsUnlockedOptions::Table;
  std::string identifier_;
  int tableId_ = 0;
  zeph::Out isUnlocked_;
  TablesContextAccessor* tables_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  VIPBoostAccessor* vipTable_ = nullptr;
  DESCRIBED(IsUnlockedNode);
  WANTS(IsUnlockedNode, tables_, lines_, recipes_, products_, vipTable_);
};
FIELDS_OF(IsUnlockedNode, BaseNode, options_, identifier_, tableId_, isUnlocked_)

class IsSkinUnlockedNode final : public AnswerFrom<DecorationAccessor> {
  // Unlike the nodes above, this one does not check skinID_ first: whatever the accessor answers
  // is passed on, and nothing is logged here.
  Value GetValue(std::string_view) override { return source_->IsDecorationUnlocked(skinID_); }

  std::string skinID_;
  zeph::Out finish_;
  DESCRIBED(IsSkinUnlockedNode);
};
FIELDS_OF(IsSkinUnlockedNode, BaseNode, skinID_, finish_)

/// How many he has claimed.
class DailyRewardCountNode final : public AnswerFrom<DailyRewardAccessor> {
  Value GetValue(std::string_view) override { return source_->GetDailyRewardClaimedCount(); }

  zeph::Out count_;
  DESCRIBED(DailyRewardCountNode);
};
FIELDS_OF(DailyRewardCountNode, BaseNode, count_)

enum class Worker { Waiter, Cook };
ENUM(Worker, Waiter, Cook)

class WorkerCountNode final : public AnswerFrom<WorkersContextAccessor> {
  Value GetValue(std::string_view) override {
    // Every value other than Waiter counts the cooks, so a third kind of worker would need a
    // branch of its own.
    return worker_ == Worker::Waiter ? source_->GetOwnedWaiterCount() : source_->GetOwnedCookCount();
  }

  Worker worker_ = Worker::Waiter;
  zeph::Out count_;
  DESCRIBED(WorkerCountNode);
};
FIELDS_OF(WorkerCountNode, BaseNode, worker_, count_)

}  // namespace ladle::world::inline tutorials
