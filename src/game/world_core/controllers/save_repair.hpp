#pragma once
#include "game/data/forward.hpp"
#include "game/data/values/records.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/injected.hpp"

/// Content changes between two versions of the game: what a player has is brought in line with it, and into the ranges
/// that it names, each time before his world begins. A sound save stays as it is. What he has bought beyond a limit is
/// not used, but kept for when that rises again: it may have been lowered by mistake, or for a test. Each class below
/// mends its part of the save, in the order in which they are bound.
namespace ladle::world::inline controllers {

/// Leaves one record for each identifier: those of the save in their order, then what `make` makes for the others.
template <class Record, class Identifiers, class Make>
void MatchRecords(Records<Record>& records, const Identifiers& identifiers, Make make) {
  Records<Record> kept;
  for (std::size_t i = 0; i < records.size(); ++i)
    if (std::ranges::find(identifiers, IdentifierOf(records[i])) != std::ranges::end(identifiers))
      kept.Add(records.Share(i));
  for (const auto& identifier : identifiers)
    if (!kept.Find(identifier)) kept.Add(make(identifier));
  records = std::move(kept);
}

/// For each of the player's products that the content has dropped he gets the first that he lacks, at the same level.
class ProductContextController final : public universe::IWorldDataFixer {
 public:
  INJECTED(ProductContextController, (const EconomicData& economicData, PersistentStateData& state))
      : economicData_(economicData), state_(state) {}
  void FixData() override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
};

/// A new line in the place of a dropped one is taken for the same: it is owned, or on its way, as the old one was.
class ProductLineContextController final : public universe::IWorldDataFixer {
 public:
  INJECTED(ProductLineContextController,
           (const EconomicData& economicData, PersistentStateData& state, const universe::IWorldManager& world))
      : economicData_(economicData), state_(state), world_(world) {}
  void FixData() override;

 private:
  void Rename(PersistentProductLineData& line, const std::string& identifier);
  const EconomicData& economicData_;
  PersistentStateData& state_;
  const universe::IWorldManager& world_;
};

/// Unlocks what unlocked recipes are made of, and puts others on the menu for those that are gone. Needs the products
/// mended.
class RecipeContextController final : public universe::IWorldDataFixer {
 public:
  INJECTED(RecipeContextController, (const EconomicData& economicData, PersistentStateData& state))
      : economicData_(economicData), state_(state) {}
  void FixData() override;

 private:
  void RestoreDishes();
  void RefillDeck();
  const EconomicData& economicData_;
  PersistentStateData& state_;
};

/// Levels, the staff and the truck.
class ProgressContextController final : public universe::IWorldDataFixer {
 public:
  INJECTED(ProgressContextController, (const EconomicData& economicData, PersistentStateData& state))
      : economicData_(economicData), state_(state) {}
  void FixData() override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
};

class TablesContextController final : public universe::IWorldDataFixer {
 public:
  INJECTED(TablesContextController, (const EconomicData& economicData, PersistentStateData& state))
      : economicData_(economicData), state_(state) {}
  void FixData() override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
};

/// Forgets the timers of what is gone, and what waits for a tap that could not take it: its sign would have no place,
/// or stand for ever and hide the plus of its kind. Needs everything else mended.
class WaitingUnlocksController final : public universe::IWorldDataFixer {
 public:
  INJECTED(WaitingUnlocksController, (const EconomicData& economicData, PersistentStateData& state))
      : economicData_(economicData), state_(state) {}
  void FixData() override;

 private:
  bool IsInVain(const std::string& key) const;
  /// A table or somebody whom he has paid for, when only a limit is in the way.
  void Keep(const std::string& key);

  const EconomicData& economicData_;
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
