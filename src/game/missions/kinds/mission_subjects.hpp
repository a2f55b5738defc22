#pragma once
#include <stdexcept>

#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/mission_places.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/world_core/economy_accessor.hpp"

/// What a mission can be about. Each of these gives a kind the name, the icon and the "Go" of its subject.
namespace ladle::world::inline missions {

template <class Mission>
class AboutRecipe : public Mission, public IRecipeMission {
 public:
  std::vector<std::string> GetUniqueArguments() const final { return {RecipeIdentifier()}; }
  std::string GetNameField() const final { return this->NameOf(Subject()); }
  std::string GetMissionIcon() const final { return Subject().IconAddress(); }

 protected:
  const RecipeAccessor& Subject() const { return this->Recipe(RecipeIdentifier()); }
  void RequireSubject() const { Subject(); }
};

template <class Mission>
class AboutProduct : public Mission, public IProductMission {
 public:
  std::vector<std::string> GetUniqueArguments() const final { return {ProductIdentifier()}; }
  std::string GetNameField() const final { return this->NameOf(Subject()); }
  std::string GetMissionIcon() const final { return Subject().IconAddress(); }

 protected:
  const ProductAccessor& Subject() const { return this->Product(ProductIdentifier()); }
  void RequireSubject() const { Subject(); }
};

/// Has no "Go": which of its dishes he cooks is the player's choice.
template <class Mission>
class AboutCategory : public Mission {
 public:
  std::vector<std::string> GetUniqueArguments() const final { return {targetCategory_}; }
  std::string GetNameField() const final { return this->Translate("MT_" + targetCategory_); }

 protected:
  bool IsInCategory(const std::string& recipe) const {
    return this->Recipe(recipe).RecipeCategory() == targetCategory_;
  }

  std::string targetCategory_;
};

template <class Mission>
class AboutTables : public Mission, public IWorldPositionMission {
 public:
  std::string RegistratorKey() const final { return "tables"; }
};

/// Guests sit at tables, but what brings more of them and more money is on the menu.
template <class Mission>
class AboutGuests : public AboutTables<Mission>, public IRecipeMission {
 public:
  std::string RecipeIdentifier() const final { return {}; }
};

/// Counts what leaves the player's purse, whatever he buys with it. Less than a millionth of the balance is too
/// little for a BigNum to tell.
template <class Mission>
class AboutSpending : public Mission, public ISpendingMission {
 public:
  std::vector<std::string> GetUniqueArguments() const final { return {CurrencyIdentifier()}; }
  std::string GetNameField() const final { return this->Translate("MT_" + CurrencyIdentifier()); }
  std::string GetMissionIcon() const final { return economy_->Get(CurrencyIdentifier()).IconAddress(); }

 private:
  virtual void Spent(zeph::BigNum amount) = 0;

  void QuorBeginTracking() final {
    const std::string currency = CurrencyIdentifier();
    if (!economy_->IsCurrencyIdentifierValid(currency)) throw std::out_of_range("There is no currency " + currency);
    this->whileTracking_ += economy_->Get(currency).RegisterToDataChange([this](const CurrencyChangedEvent& change) {
      if (change.CurrentAmount < change.PreviousAmount) Spent(change.PreviousAmount - change.CurrentAmount);
    });
  }

  EconomyContextAccessor* economy_ = nullptr;
  WANTS(AboutSpending, economy_);
};

}  // namespace ladle::world::inline missions
