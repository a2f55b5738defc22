/*
 * Finds visual records by identifier. The constructor gathers the identifiers of many lists and a
 * few single records into one set, and Get asks that set before it searches the one list it was
 * given. An identifier that is not in the set is logged as an error, while one that belongs to
 * another kind of record just gives null.
 */
#include "game/world_core/visual_accessor.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/values/records.hpp"

namespace ladle::world {

VisualAccessor::VisualAccessor(const VisualData& visualData, zeph::IZephLogger& logger)
    : data_(visualData), logger_(logger) {
  // Generic at both levels, because the lists hold different record types that share nothing but
  // the name of their identifier field.
  auto know = [this](auto&... lists) {
    auto all = [this](auto& records) {
      for (auto& record : records) identifiers_.insert(record.identifier);
    };
    (all(lists), ...);
  };
  know(data_.currencyVisualData, data_.starRewardVisualData, data_.productLineVisualData, data_.productVisualData,
       data_.recipeVisualData, data_.recipeCategoryVisualData, data_.staticUIData, data_.dynamicUIData,
       data_.cooksVisualData, data_.waitersVisualData, data_.cuttersVisualData, data_.missionVisualData);
  // These stand alone in the data and not in lists, so they are added by hand.
  identifiers_.insert({data_.orderVisualData.identifier, data_.tableVisualData.identifier,
                       data_.truckVisualData.identifier, data_.cookTableVisualData.identifier});
  identifiers_.erase("");  // what has no name cannot be asked for
}

// `kind` only serves the log message.
template <class Record>
const Record* VisualAccessor::Get(const std::vector<Record>& records, const std::string& identifier,
                                  std::string_view kind) const {
  if (VisualPartExistsForEconomicPart(identifier)) return Find(records, identifier);
  logger_.E("Requested " + std::string(kind) +
            " visual data for invalid economic part: " + (identifier.empty() ? "EMPTY" : identifier));
  return nullptr;
}

const CurrencyVisualData* VisualAccessor::GetCurrencyVisualData(const std::string& ecp) const {
  return Get(data_.currencyVisualData, ecp, "currency");
}
const StarRewardVisualData* VisualAccessor::GetStarRewardVisualData(const std::string& currencyIdentifier) const {
  return Get(data_.starRewardVisualData, currencyIdentifier, "star reward");
}
// The static list comes first and wins if both have the identifier. One that is only in the
// dynamic list passes the check in Get without an error, as that list was gathered too, and is
// then found by the second search.
const UIData* VisualAccessor::GetUIVisualData(const std::string& ecp) const {
  auto* found = Get(data_.staticUIData, ecp, "UI");
  return found ? found : Find(data_.dynamicUIData, ecp);
}
const ProductLineVisualData* VisualAccessor::GetProductLineVisualData(const std::string& ecp) const {
  return Get(data_.productLineVisualData, ecp, "product line");
}
const ProductVisualData* VisualAccessor::GetProductVisualData(const std::string& ecp) const {
  return Get(data_.productVisualData, ecp, "product");
}
const RecipeVisualData* VisualAccessor::GetRecipeVisualData(const std::string& ecp) const {
  return Get(data_.recipeVisualData, ecp, "recipe");
}
const RecipeCategoryVisualData* VisualAccessor::GetRecipeCategoryVisualData(const std::string& ecp) const {
  return Get(data_.recipeCategoryVisualData, ecp, "recipe category");
}
const MissionVisualData* VisualAccessor::GetMissionVisualData(const std::string& missionType) const {
  return Get(data_.missionVisualData, missionType, "mission");
}
// The icon list is not among those gathered, so an icon is found only if its identifier also
// occurs in a gathered record, such as the mission's visual data.
const MissionIconData* VisualAccessor::GetMissionIconData(const std::string& missionType) const {
  return Get(data_.missionIconData, missionType, "mission");
}

}  // namespace ladle::world
