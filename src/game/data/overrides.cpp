/*
 * Lays single test values over blocks of content that are already in memory. The ApplyOverride of
 * a block uses its enum value as an index into a table of targets, and apply follows that text
 * through the description of the type to a field, or to one record of a list. The value is first
 * read into a throwaway record, and only if that works is it laid on the real one. False means
 * that the target was not found or the value not taken; a value that does not fit throws
 * JsonError.
 */
#include "game/data/overrides.hpp"

#include <span>

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"
#include "kernel/value.hpp"

namespace ladle::inline data {

FIELDS(TestOverride, targetedType, targetedIdentifier, overrideValue)

namespace {

/// Where the record lies that each override type means: a field of the block, and for lists the field that bears the
/// identifier. An empty text is the block itself.
using Targets = std::span<const std::string_view>;
// Decides about an identifier that no record of the list has: return false, or append a new
// record.
enum class Missing { Refuse, Add };

/// Throws when the value is nothing for such a record.
JsonNode read(const Description& type, const std::string& value) {
  JsonNode node = JsonNode::parse(value, "override");
  // The type is known only at run time, so the record is made and destroyed through its
  // description. The pointer also frees it when the line below the reading throws.
  std::unique_ptr<void, void (*)(void*)> trial(type.make(), type.destroy);
  auto problems = fromJson(type, trial.get(), node, {});
  if (!problems.empty()) throw JsonError(join(problems, "; "));
  return node;
}

bool lay(const Description& type, void* record, const JsonNode& value) {
  return fromJson(type, record, value, {}).empty();
}

// For example, type 1 in the economy with the identifier "bun" leads to "products.identifier":
// find the field products, go through its list to the record whose identifier is "bun", and lay
// the value there.
bool apply(const Description& block, void* data, Targets targets, int type, const TestOverride& value,
           Missing missing = Missing::Refuse) {
  // The number is about to be used as an index, so one without an entry in the table ends here.
  if (type < 0 || type >= int(targets.size())) return false;
  std::string_view target = targets[std::size_t(type)];
  if (target.empty()) return lay(block, data, read(block, value.overrideValue));
  auto names = split(target, '.');
  // The result is used at once, so the names in the tables have to be those in the description of
  // the block.
  const Field& field = *block.find(names.front(), data);
  void* place = static_cast<std::byte*>(data) + field.offset;
  if (names.size() == 1) return lay(field.type(), place, read(field.type(), value.overrideValue));

  auto& list = *field.type().list;
  auto& item = list.item();
  // The search below compares texts, so a groupId of 3 matches "3". The first match wins; without
  // one, index ends up equal to count.
  std::size_t index = 0, count = list.size(place);
  while (index < count && getField(item, list.at(place, index), names[1])->text() != value.targetedIdentifier) ++index;
  if (index == count && missing == Missing::Refuse) return false;
  // Comes before the list grows, so a value that throws leaves no empty record behind.
  JsonNode node = read(item, value.overrideValue);
  if (index == count) {
    list.resize(place, count + 1);
    // The new record gets its identifier before the value is laid on it, so the value need not
    // repeat it.
    setField(item, list.at(place, index), names[1], value.targetedIdentifier);
  }
  return lay(item, list.at(place, index), node);
}

}  // namespace

bool ApplyOverride(EconomicData& data, EconomicOverrideType type, const TestOverride& value) {
  // The position is the number of the enum value, so the order must follow the enum. Positions 0,
  // 7, 8 and 11 are empty and stand for the whole economy.
  static constexpr std::string_view targets[] = {"",
                                                 "products.identifier",
                                                 "productLines.identifier",
                                                 "recipes.identifier",
                                                 "tables",
                                                 "cooks",
                                                 "waiters",
                                                 "",
                                                 "",
                                                 "trucks",
                                                 "boostsConfig",
                                                 "",
                                                 "boosts.identifier",
                                                 "boostBatches.identifier",
                                                 "boostBatchLoops.identifier",
                                                 "tutorials",
                                                 "unlockTimerData"};
  return apply(describe<EconomicData>(), &data, targets, int(type), value);
}

bool ApplyOverride(MissionData& data, MissionOverrideType type, const TestOverride& value) {
  static constexpr std::string_view targets[] = {"", "overriddenMissionGroups.groupId",
                                                 "finalMissions.missionIdentifier", ""};
  // Starts at the settings and not at the whole block, so the parameters of the generator are out
  // of reach, and an empty target means all settings.
  return apply(describe<MissionSystemSettings>(), &data.missionSystemSettings, targets, int(type), value);
}

bool ApplyOverride(VisualData& data, VisualOverrideType type, const TestOverride& value) {
  // The first nine are lists searched by identifier; the last five are single records, for which
  // targetedIdentifier is not looked at.
  static constexpr std::string_view targets[] = {"currencyVisualData.identifier",
                                                 "productLineVisualData.identifier",
                                                 "productVisualData.identifier",
                                                 "recipeVisualData.identifier",
                                                 "staticUIData.identifier",
                                                 "dynamicUIData.identifier",
                                                 "cooksVisualData.identifier",
                                                 "waitersVisualData.identifier",
                                                 "cuttersVisualData.identifier",
                                                 "tableVisualData",
                                                 "orderVisualData",
                                                 "cookTableVisualData",
                                                 "truckVisualData",
                                                 "jukeboxVisualData"};
  return apply(describe<VisualData>(), &data, targets, int(type), value);
}

bool ApplyOverride(PersistentStateData& data, PersistentStateOverrideType type, const TestOverride& value) {
  // Only the last one is a list, and its records are told apart by address.
  static constexpr std::string_view targets[] = {"persistentTablesData", "persistentCooksData", "persistentWaitersData",
                                                 "persistentTutorialData.address"};
  return apply(describe<PersistentStateData>(), &data, targets, int(type), value);
}

bool ApplyOverride(UniverseData& data, UniverseDataOverrideType type, const TestOverride& value) {
  static constexpr std::string_view targets[] = {"identifiedCurrencyValues.productId", "hcShopData.rewardProductId",
                                                 "adsData", "shopOfferDatas.triggerIdentifier", "eventTimerAbData"};
  // Only a shop offer may be new: it is appended with targetedIdentifier as its triggerIdentifier.
  // In the other lists an unknown identifier gives false.
  auto missing = type == UniverseDataOverrideType::shopOffers ? Missing::Add : Missing::Refuse;
  return apply(describe<UniverseData>(), &data, targets, int(type), value, missing);
}

}  // namespace ladle::inline data
