/*
 * Holds the data files of each world against one another and against the universe that the worlds
 * share. A World reads ec.json into a typed economy, then takes the starting save, the looks and
 * the missions in turn and compares them with it. Each check looks at two forms of the same block:
 * the typed record gives the values, and the JSON text gives the place that a fault names. The
 * text in use changes from file to file, so the order of the steps matters. Faults are gathered in
 * the shared Rules, and a broken rule does not stop the checks after it.
 */
#include <algorithm>
#include <functional>
#include <numeric>

#include "app/checker/check_missions.hpp"
#include "app/checker/rules.hpp"
#include "engine/device/text_key.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

using Items = std::span<const JsonNode>;

// Strictly: the search is for a neighbour that is equal or smaller, so 0, 5, 9 passes and 0, 5, 5
// does not. An empty list passes too, which is why callers also ask that there is something in it.
template <class Number>
bool isAscending(const std::vector<Number>& numbers) {
  return std::adjacent_find(numbers.begin(), numbers.end(), std::greater_equal<>()) == numbers.end();
}
// An empty list fails. Callers count on that and use back() or compare sizes after this test
// without asking again.
template <class Number>
bool isPositive(const std::vector<Number>& numbers) {
  return !numbers.empty() && std::all_of(numbers.begin(), numbers.end(), [](Number number) { return number > 0; });
}
// For 3 it gives 1, 2, 3. A negative count is raised to 0 first, because as a size it would turn
// into an enormous number.
std::vector<int> levelsUpTo(int count) {
  std::vector<int> levels(std::size_t(std::max(count, 0)));
  std::iota(levels.begin(), levels.end(), 1);
  return levels;
}

/// The blocks of one world, and the rules by which they fit together.
class World {
 public:
  // The name leads to two things: the folder of the world's files, and the text table in which its
  // keys are looked up.
  World(Rules& rules, const std::string& name, const UniverseData& universe)
      : rules_(rules), universe_(universe), folder_("data/" + name + "/"), table_(WorldTable::of(name).name) {}

  void check() {
    // The later rules compare members of this block with each other and with the other files, so
    // without a clean reading nothing else of the world is checked.
    if (!rules_.read(economy_, folder_ + "ec.json")) return;
    // Must be set before the first call of in(), which follows this pointer.
    text_ = &rules_.text(folder_ + "ec.json");
    isWhole<EconomicData>();
    currencies();
    levels();
    productLines();
    products();
    recipes();
    staffAndTables();
    customers();
    boosts();
    visitors();
    decorations();
    start();
    looks();
    // Comes after looks(), whose data it passes on. The economy's own checks come before both,
    // since looks() and missions() turn text_ to their own files and in() would then no longer
    // find members of ec.json.
    missions();
  }

 private:
  void need(bool isKept, const JsonNode& where, const std::string& rule) { rules_.need(isKept, where, rule); }
  // If the member is absent this gives the whole block, so a fault has a place to name in either
  // case.
  const JsonNode& in(const char* member) const { return partOf(*text_, member); }

  // Reading reports fields that are unknown; this reports those that are known but not written. It
  // goes by the description of the type, so a new field in the block is asked for without a change
  // here.
  template <class Block>
  void isWhole() {
    for (auto& field : describe<Block>().fields)
      need(text_->find(field.name), *text_, std::string(field.name) + " is missing");
  }
  // The two lists run side by side: where[i] must be the text of records[i].
  template <class Record>
  void identifiers(const std::vector<Record>& records, Items where) {
    // Find gives the first record of that name, so comparing addresses tells a repeat from the
    // original. With A, B, A the third record finds the first one and is reported, while the first
    // finds itself.
    for (std::size_t i = 0; i < records.size(); ++i) {
      rules_.identifier(records[i].identifier, where[i]);
      need(Find(records, records[i].identifier) == &records[i], where[i],
           "this is the second " + records[i].identifier);
    }
  }
  // Only the currency is looked at here, not the amount. Prices in anything but SC must name their
  // currency in the call.
  void price(const CurrencyValue& price, const JsonNode& where, const std::string& currency = "SC") {
    need(price.Identifier() == currency, where, "prices are in " + currency + " here, not " + price.Identifier());
  }
  // A factor of exactly 1 passes, 0.9 does not. The base goes through BigNum, so that it is
  // compared as the number it stands for.
  void price(const ExponentialFunction& price, const JsonNode& where) {
    need(price.currencyIdentifier == "SC" && zeph::BigNum(price.baseValue) > 0 && price.exponentialFactor >= 1, where,
         "a price that grows has a base, a factor of 1 or more and the currency SC");
  }

  // ec.json

  void currencies() {
    // The names SC and HC are fixed here because the price rules compare with these very words.
    auto& roles = economy_.currencyDefinitionData;
    auto& where = in("currencyDefinitionData");
    need(roles.softCurrency == "SC" && roles.hardCurrency == "HC", where, "the soft currency is SC, the hard one HC");
    // The roles are split by owner: these three belong to the world and must be in its own list,
    // the next three are shared and must be in the universe's list.
    for (auto& role : {roles.softCurrency, roles.levelSystemCurrency, roles.starSystemCurrency})
      need(contains(economy_.currencies, role), where, "the world's currencies must list \"" + role + "\"");
    for (auto& role : {roles.hardCurrency, roles.generalBoostCurrency, roles.decorationCurrency})
      need(contains(universe_.currencies, role), where, "the universe's currencies must list \"" + role + "\"");
    for (auto& currency : economy_.currencies) rules_.identifier(currency, in("currencies"));
  }

  void levels() {
    // The number of thresholds is the number of levels: 0, 10, 30 makes three levels, the first of
    // them reached with nothing.
    auto &levels = economy_.levelThresholds, &stars = economy_.starLevelThresholds;
    need(!levels.empty() && levels[0] == 0 && isAscending(levels), in("levelThresholds"),
         "levelThresholds begin with 0 and rise");
    need(!stars.empty() && stars[0] == 0 && isAscending(stars), in("starLevelThresholds"),
         "starLevelThresholds begin with 0 and rise: star level 1 has no star yet");
    // The first level and the first star level are where the player begins, so they bring no
    // reward: three thresholds go with two rewards. Adding 1 on the left avoids taking 1 from an
    // empty list's size, which would wrap around.
    auto& rewards = economy_.rewards;
    need(rewards.levelRewards.size() + 1 == levels.size() && rewards.starRewards.size() + 1 == stars.size(),
         in("rewards"), "each level from the second on and each star has one reward");
  }

  void productLines() {
    // The written items and the typed records are walked with one index, here and in products()
    // and recipes().
    Items where = (*text_)["productLines"].items();
    identifiers(economy_.productLines, where);
    for (std::size_t i = 0; i < where.size(); ++i) {
      auto& line = economy_.productLines[i];
      price(line.unlockPrice, where[i]);
      need(!line.producedProducts.empty(), where[i], "a product line produces something");
      need(line.producedProducts.size() <= 3, where[i], "the hall has belts and shelves for three products a line");
      // Counted from 1: the line at index 0 must be PL1, the next PL2. Moving a line in the file
      // therefore means renaming it.
      const std::string name = "PL" + toText(int(i) + 1);
      need(line.identifier == name, where[i], "screens know lines by their place, so this one is " + name);
      // The product in front of the current one. For A, B, C the rule asks that B depends on A and
      // C on B, while A, having none before it, is held to the rule for first products below.
      const std::string* before = nullptr;
      for (auto& id : line.producedProducts) {
        auto* product = Find(economy_.products, id);
        need(product, where[i], "there is no product " + id);
        if (product && before)
          need(contains(product->productDependencyForUnlock, *before), where[i],
               "a line grows branch by branch, so " + id + " needs " + *before + " in its productDependencyForUnlock");
        // Moves on even when the product was not found, so the next one is still judged against
        // its real neighbour in the list.
        before = &id;
        // Compares with the first entry only inside the loop, where the list is known to have one.
        if (product && id == line.producedProducts[0])
          need(product->unlockTime.LessThanAFrame() && product->productDependencyForUnlock.empty(), where[i],
               id + " comes with its line, so it needs no unlockTime and no productDependencyForUnlock");
      }
    }
  }

  void products() {
    Items where = (*text_)["products"].items();
    identifiers(economy_.products, where);
    for (std::size_t i = 0; i < where.size(); ++i) {
      auto& product = economy_.products[i];
      // With a levelStateCount of 3 the thresholds must be exactly 1, 2, 3. Recipes are freer and
      // may leave levels out.
      auto levels = levelsUpTo(product.levelStateCount);
      need(!levels.empty() && product.thresholds == levels, where[i],
           "thresholds are all levels up to levelStateCount");
      // Both lists are read beside the thresholds, so a missing entry would leave a level without
      // its number. Equal sizes and positive values are needed together.
      need(product.stockByThreshold.size() == levels.size() && isPositive(product.stockByThreshold) &&
               product.productionPerThreshold.size() == levels.size() && isPositive(product.productionPerThreshold),
           where[i], "stockByThreshold and productionPerThreshold have a number above 0 for every level");
      need(std::ranges::all_of(product.stockByThreshold, [](int most) { return most <= 32; }), where[i],
           "a shelf holds 32 at most");
      need(product.productPreparationType >= 0 && product.productPreparationType <= 2, where[i],
           "productPreparationType is 0, 1 or 2");
      price(product.unlockPrice, where[i]);
      price(product.unlockPriceHC, where[i], "HC");
      price(product.upgradeFunction, where[i]);
      for (auto& id : product.productDependencyForUnlock)
        need(Find(economy_.products, id), where[i], "there is no product " + id);
      // Counts lines, not mentions. None would leave the product out of reach, and two would give
      // it two places.
      auto makesIt = [&](auto& line) { return contains(line.producedProducts, product.identifier); };
      need(std::count_if(economy_.productLines.begin(), economy_.productLines.end(), makesIt) == 1, where[i],
           "exactly one product line produces it");
    }
  }

  void recipes() {
    Items where = (*text_)["recipes"].items();
    identifiers(economy_.recipes, where);
    need(where.size() >= 5, in("recipes"), "the menu takes 4 recipes, so 5 are needed to choose");
    for (std::size_t i = 0; i < where.size(); ++i) {
      auto& recipe = economy_.recipes[i];
      // Unlike those of products, these may skip levels: with a levelStateCount of 50, the
      // thresholds 1, 10, 25 are fine. The last may not exceed 50, and the first must be 1 so that
      // a new recipe has an entry. The test for an empty list comes first, as the others read its
      // ends.
      auto& thresholds = recipe.thresholds;
      need(!thresholds.empty() && thresholds[0] == 1 && isAscending(thresholds) &&
               thresholds.back() <= recipe.levelStateCount,
           where[i], "thresholds rise from 1 to levelStateCount at most");
      need(recipe.orderPriceMultiplierByThreshold.size() == thresholds.size() &&
               recipe.currencyRewardByThreshold.size() == thresholds.size(),
           where[i], "orderPriceMultiplierByThreshold and currencyRewardByThreshold have one entry per threshold");
      need(recipe.preparationTime > 0, where[i], "preparationTime is above 0");
      rules_.identifier(recipe.recipeCategory, where[i]);
      price(recipe.unlockPrice, where[i]);
      price(recipe.unlockPriceHC, where[i], "HC");
      price(recipe.upgradeFunction, where[i]);
      price(recipe.orderPriceFunction, where[i]);
      need(!recipe.ingredientProducts.empty(), where[i], "a recipe needs an ingredient");
      // One message serves two cases: a product that the economy does not have, and an amount of 0
      // or less.
      for (auto& [product, amount] : recipe.ingredientProducts)
        need(Find(economy_.products, product) && amount > 0, where[i], "\"" + product + "\" is no ingredient");
      for (auto& id : recipe.prerequisiteRecipes)
        need(Find(economy_.recipes, id), where[i], "there is no recipe " + id);
    }
  }

  void staffAndTables() {
    // One test for three groups whose lists have different names and types. Each list must be as
    // long as the stated count: 4 tables need 4 prices, 4 levels and 4 times, the first table
    // included.
    auto check = [this](const char* member, int count, auto& prices, auto& levels, auto& times) {
      auto size = std::size_t(count);
      // Asking for a count above 0 also covers a negative one, whose size would mean nothing.
      need(count > 0 && prices.size() == size && levels.size() == size && times.size() == size, in(member),
           std::string(member) + " have a price, a level and a time for each of the " + toText(count));
      for (auto& each : prices) price(each, in(member));
    };
    auto& tables = economy_.tables;
    auto& cooks = economy_.cooks;
    auto& waiters = economy_.waiters;
    check("tables", tables.tableCount, tables.unlockPrices, tables.unlockLevels, tables.unlockTimes);
    check("cooks", cooks.maximumCookCount, cooks.purchasePrices, cooks.unlockLevels, cooks.unlockTimes);
    check("waiters", waiters.maximumWaiterCount, waiters.purchasePrices, waiters.unlockLevels, waiters.unlockTimes);
    // Somebody with a speed of 0 would never arrive. One rule covers all four speeds, so a fault
    // at the cooks may come from the waiters, cutters or guests.
    need(cooks.walkSpeed > 0 && waiters.walkspeed > 0 && economy_.cutters.walkSpeed > 0 &&
             economy_.customers.customerMovementSpeed > 0,
         in("cooks"), "everybody walks faster than 0");
  }

  void customers() {
    need(isPositive(economy_.customers.spawnPerMinByLevel), in("customers"),
         "spawnPerMinByLevel is above 0 at every level, or guests stay away for good");
    // The pairs are taken apart into two lists so that the helpers for plain numbers can judge
    // each side.
    std::vector<float> upTo, speeds;
    for (auto& [satisfaction, speed] : economy_.customerSatisfactionData.customerSpawnSpeedCoefficients)
      upTo.push_back(satisfaction), speeds.push_back(speed);
    // The order of the tests matters: isPositive rules out an empty list before back() is read.
    // Limits of 0.3, 0.7 and 1 pass; with 0.9 as the last, a satisfaction of 0.95 would belong to
    // no band.
    need(isPositive(speeds) && isAscending(upTo) && upTo.back() >= 1, in("customerSatisfactionData"),
         "customerSpawnSpeedCoefficients rise to a satisfaction of 1, each with a speed above 0");
    need(upTo.size() == 3, in("customerSatisfactionData"), "satisfaction has three bands, each with its face");
    for (auto& xp :
         {economy_.xpEarnings.orderFoodXP, economy_.xpEarnings.deliveryFoodXP, economy_.xpEarnings.vipFoodXP})
      need(zeph::BigNum(xp) > 0, in("xpEarnings"), "experience is earned in amounts above 0");
    price(economy_.tipBoxData.maxTip, in("tipBoxData"));
  }

  void boosts() {
    auto& truck = economy_.trucks;
    need(isPositive(truck.truckMaxWorkTimeHourPerLevel) && truck.rewardedAdMultiplier > 0, in("trucks"),
         "the truck works for some time at every level");
    price(truck.upgradeFunction, in("trucks"));
    // These limits keep each boost noticeable and finite.
    auto& boosts = economy_.boostsConfig;
    need(boosts.boostedCutterCuttingSpeedCoeff > 0.1f && boosts.jukeboxBoostedCustomerSpawnCoeff > 0,
         in("boostsConfig"), "cutters get faster by more than 0.1, guests by more than 0");
    need(boosts.stockBoostMinAmount > 0 && boosts.stockBoostMinAmount <= boosts.stockBoostMaxAmount, in("boostsConfig"),
         "the stock boost brings something, or its crate would never be used up");
    need(boosts.productSaleBoostAmount == 4, in("boostsConfig"), "the sale's wheel has 4 products");
    // Both values are in minutes, so the upper limit is 24 * 60 = 1440. One use may not give more
    // than the maximum, or part of it would be lost at once: 120 for each use with a maximum of 60
    // is a fault.
    need(boosts.revenueBoostDurationIncreasePerUse > 0 &&
             boosts.revenueBoostDurationIncreasePerUse <= boosts.revenueBoostMaxDuration &&
             boosts.revenueBoostMaxDuration <= 24 * 60,
         in("boostsConfig"), "double revenue is given in minutes: some for each use, and a day at most");
    // The names form a chain: loops name batches, and batches name boosts. Each link is looked up
    // by itself, so a fault names the member in which the wrong name is written.
    for (auto& batch : economy_.boostBatches)
      for (auto& boost : batch.boostsInBatch)
        need(Find(economy_.boosts, boost), in("boostBatches"), "\"" + boost + "\" is no boost");
    for (auto& loop : economy_.boostBatchLoops)
      for (auto& batch : loop.boostBatches)
        need(Find(economy_.boostBatches, batch), in("boostBatchLoops"), "\"" + batch + "\" is no batch");
    price(economy_.vipBoost.vipBoostUnlockCost, in("vipBoost"));
    // One entry for each of the three counts; more are allowed.
    need(economy_.passiveBoostData.synergyBoostData.size() >= 3, in("passiveBoostData"),
         "synergyBoostData is for 2, 3 and 4 kinds of recipes on the menu");
    auto& timers = economy_.unlockTimerData;
    // isPositive makes sure that one list has entries, and the equal sizes carry this over to the
    // other, which isAscending alone would let pass empty.
    need(isPositive(timers.secondsPerGemByThreshold) && isAscending(timers.gemThresholds) &&
             timers.gemThresholds.size() == timers.secondsPerGemByThreshold.size(),
         in("unlockTimerData"), "gemThresholds rise, each with its secondsPerGemByThreshold above 0");
  }

  // Both visitors have a spawnFrequency, but in different units: the inspector's is in seconds and
  // has a lower limit of 60, the mouse's is in minutes and has an upper limit of 60. A value must
  // not be copied from one to the other.
  void visitors() {
    auto& inspector = economy_.inspectorEconomicData;
    need(inspector.inspectingDurationSeconds > 0 && inspector.scMultiplier > 0 && inspector.spawnFrequency >= 60,
         in("inspectorEconomicData"),
         "the inspector gives some time, fines something, and stays away 60 seconds or more");
    auto& mouse = economy_.restaurantMouseEconomicData;
    need(mouse.spawnFrequency > 0 && mouse.spawnFrequency <= 60 && mouse.aliveDurationSeconds > 0,
         in("restaurantMouseEconomicData"), "the mouse stays some seconds; its spawnFrequency is 60 minutes at most");
  }

  void decorations() {
    need(economy_.canvasUIsData.decorationFooterUIData.identifier == "decorationFooterUI", in("canvasUIsData"),
         "the footer of the decoration mode is called decorationFooterUI");
    for (auto& skin : economy_.decorationEconomicData) {
      // Skins are paid for in the decoration currency, so the default of SC must be overridden.
      price(skin.unlockPrice, in("decorationEconomicData"), economy_.currencyDefinitionData.decorationCurrency);
      // The same test for repeats as in identifiers(), which cannot be used because skins are
      // known by their skinID.
      need(Find(economy_.decorationEconomicData, skin.skinID) == &skin, in("decorationEconomicData"),
           "this is the second " + skin.skinID);
    }
    // The highest level equals the number of thresholds: with 20 of them, a spot for level 20 can
    // be reached and one for level 21 cannot.
    for (auto& spot : economy_.decorationSpotEconomicData)
      need(spot.levelRequirement <= int(economy_.levelThresholds.size()), in("decorationSpotEconomicData"),
           spot.clusterID + " needs a level that nobody reaches");
  }

  // in.json

  static const std::string& nameOf(const std::string& name) { return name; }
  // Together with the one for strings it lets records() compare a save with either kind of list:
  // currencies are plain names, products and recipes are records with an identifier.
  static const std::string& nameOf(const auto& item) { return item.identifier; }

  /// Only of what there is. What the player lacks at first gets its record as the world is loaded.
  template <class Record, class Items>
  void records(const Records<Record>& records, const Items& items, const JsonNode& start, const char* member) {
    // A record must be known to the economy and be the one that a search by its name returns. A
    // second record of the same name would never be found that way.
    for (auto& record : records) {
      const std::string identifier(IdentifierOf(record));
      const bool isKnown = std::ranges::any_of(items, [&](auto& item) { return nameOf(item) == identifier; });
      need(isKnown, partOf(start, member), "there is no " + identifier);
      need(records.Find(identifier).get() == &record, partOf(start, member), "a second record of " + identifier);
    }
  }

  void start() {
    // Local, as no later step needs the save. Its text is kept local as well, and text_ stays with
    // the economy.
    PersistentStateData save;
    if (!rules_.read(save, folder_ + "in.json")) return;
    auto& start = rules_.text(folder_ + "in.json");
    records(save.persistentCurrencyData, economy_.currencies, start, "persistentCurrencyData");
    records(save.persistentProductLineData, economy_.productLines, start, "persistentProductLineData");
    records(save.persistentProductData, economy_.products, start, "persistentProductData");
    records(save.persistentRecipeData, economy_.recipes, start, "persistentRecipeData");
    records(save.persistentTutorialData, economy_.tutorials.tutorialAddresses, start, "persistentTutorialData");

    // Goes by the first item of the economy, not by the first record in the save. A missing record
    // counts as locked: records() accepts that something has no record, so this is the rule that
    // demands these three.
    auto isFirstOpen = [](auto& records, auto& items) {
      auto first = items.empty() ? nullptr : records.Find(items[0].identifier);
      return first && first->isUnlocked;
    };
    need(isFirstOpen(save.persistentProductLineData, economy_.productLines) &&
             isFirstOpen(save.persistentProductData, economy_.products) &&
             isFirstOpen(save.persistentRecipeData, economy_.recipes),
         start, "the first product line, product and recipe are unlocked at the start");
    // The flags go by position, so their number must match tableCount. Emptiness is tested before
    // the first flag is read.
    auto& tables = save.persistentTablesData.isUnlocked;
    need(int(tables.size()) == economy_.tables.tableCount && !tables.empty() && tables[0],
         partOf(start, "persistentTablesData"), "isUnlocked has a flag for every table, and the first is true");
    need(save.persistentCooksData.ownedAmount > 0 && save.persistentWaitersData.ownedAmount > 0, start,
         "a restaurant begins with a cook and a waiter");
    need(save.persistentOfflineEarningTruckData.accumulatedIncome.Identifier() == "SC", start,
         "the truck's accumulatedIncome is in SC");

    auto& deck = save.recipesAtDeck;
    need(!deck.empty() && deck.size() <= 4, start, "recipesAtDeck holds 1 to 4 recipes");
    // Being listed is not enough: the recipe needs its own record in this save, and that record
    // must be unlocked.
    for (auto& id : deck) {
      auto recipe = save.persistentRecipeData.Find(id);
      need(recipe && recipe->isUnlocked, partOf(start, "recipesAtDeck"), id + " is on the menu but not unlocked");
    }
  }

  // vi.json

  template <class Record, class Economic>
  void oneForEach(const std::vector<Record>& looks, const std::vector<Economic>& things, const char* member) {
    // Works in one direction only. A thing without looks is a fault, while looks for something
    // that the economy does not have are let through.
    for (auto& thing : things)
      need(Find(looks, thing.identifier), in(member), std::string(member) + " has nothing for " + thing.identifier);
  }

  /// Every address and text key in the block, by what its field is called.
  void addresses(const JsonNode& node, const std::string& field) {
    if (field == "missionVisualData") return;  // its texts are the same in all worlds
    // Members of an object are judged by their own names, items of a list by the name of the field
    // that holds the list. So every entry of menuIconAddresses is treated as an icon.
    for (auto& item : node.items()) addresses(item, node.kind() == JsonNode::Kind::Object ? item.name() : field);
    std::string value(node.text());
    auto ends = [&](std::string_view ending) { return field.ends_with(ending); };
    // These fields hold names for the code, neither addresses nor keys. An empty value refers to
    // nothing and is passed over.
    if (value.empty() || field == "identifier" || field == "serviceType" || field == "recipeThemeId") return;
    // The order decides. iconAddress and menuIconAddresses also end in "ddress" or "ddresses", so
    // icons must be picked out before prefabs; stockPrefabAddress is an icon in spite of its name.
    // Whatever is left counts as a text key of this world's table, so a new field with any other
    // kind of text needs a case of its own here.
    if (field == "grillMesh")
      rules_.file(value, node);
    else if (ends("conAddress") || ends("conAddresses") || ends("imageAddress") || field == "stockPrefabAddress")
      rules_.icon(value, node);
    else if (ends("ddress") || ends("ddresses"))
      rules_.prefab(value, node);
    else
      rules_.textKey(table_ + "/" + value, node);
  }

  void looks() {
    VisualData& looks = looks_;
    if (!rules_.read(looks, folder_ + "vi.json")) return;
    // From here on in() looks into vi.json, and the economy is used only through its typed
    // records.
    text_ = &rules_.text(folder_ + "vi.json");
    isWhole<VisualData>();
    addresses(*text_, "");
    for (auto& currencies : {economy_.currencies, universe_.currencies})
      for (auto& currency : currencies)
        need(Find(looks.currencyVisualData, currency), in("currencyVisualData"), "there is nothing for " + currency);
    oneForEach(looks.productLineVisualData, economy_.productLines, "productLineVisualData");
    oneForEach(looks.productVisualData, economy_.products, "productVisualData");
    // An amount picks its icon, so a recipe that takes 3 of a product needs at least 3 addresses
    // there. Products without any looks were already reported above and are skipped.
    for (auto& recipe : economy_.recipes)
      for (auto& [id, amount] : recipe.ingredientProducts)
        if (auto* product = Find(looks.productVisualData, id))
          need(int(product->menuIconAddresses.size()) >= amount, in("productVisualData"),
               id + " has one of its menuIconAddresses for each amount up to " + toText(amount));
    oneForEach(looks.recipeVisualData, economy_.recipes, "recipeVisualData");
    // Only dishes of the category GRILL need a mesh. A recipe without looks has been reported
    // before.
    for (auto& recipe : economy_.recipes)
      if (auto* dish = Find(looks.recipeVisualData, recipe.identifier); dish && recipe.animationCategory == "GRILL")
        need(!dish->grillMesh.empty(), in("recipeVisualData"), recipe.identifier + " has no grillMesh");
    for (auto& recipe : economy_.recipes)
      need(Find(looks.recipeCategoryVisualData, recipe.recipeCategory), in("recipeCategoryVisualData"),
           "there is nothing for the category " + recipe.recipeCategory);
    // Star rewards are found by their index written as text, counted from 0: two rewards need the
    // records "0" and "1".
    for (std::size_t star = 0; star < economy_.rewards.starRewards.size(); ++star)
      need(Find(looks.starRewardVisualData, std::to_string(star)), in("starRewardVisualData"),
           "there is nothing for star " + std::to_string(star));
    need(!looks.cooksVisualData.empty() && !looks.waitersVisualData.empty() && !looks.cuttersVisualData.empty(), *text_,
         "cooks, waiters and cutters have at least one record each");

    auto& screens = economy_.canvasUIsData;
    // The screens that are not there from the beginning. They must have their looks among the
    // dynamic ones and must not appear among the static ones as well.
    const std::vector later{screens.offlineEarningUIData, screens.eventPassCanvasUIData,
                            screens.eventPassPurchasePopupCanvasUIData};
    oneForEach(looks.staticUIData, screens.StaticCanvasUIDatas(), "staticUIData");
    oneForEach(looks.dynamicUIData, later, "dynamicUIData");
    for (auto& screen : later)
      need(!Find(looks.staticUIData, screen.identifier), in("staticUIData"),
           "screens that are loaded later are dynamic");
  }

  // mi.json

  void missions() {
    MissionData missions;
    if (!rules_.read(missions, folder_ + "mi.json")) return;
    text_ = &rules_.text(folder_ + "mi.json");
    isWhole<MissionData>();
    // The missions refer to things from all the other blocks, so this hands over the economy, the
    // looks and the universe along with the settings and their place in the text.
    checkMissions(rules_, {missions.missionSystemSettings, in("missionSystemSettings"), economy_, looks_, universe_});
  }

  Rules& rules_;
  const UniverseData& universe_;
  std::string folder_, table_;
  // Filled once by check() and only read afterwards; the other blocks are measured against it.
  EconomicData economy_;
  // Filled by looks() and kept for missions().
  VisualData looks_;
  const JsonNode* text_ = nullptr;  // of the block that is being checked
};

// Existing is enough to be run: the constructor enters the function in the list of rules. The
// universe is checked once, before the worlds, and the same result serves each of them.
const Rule blocks([](Rules& rules) {
  const UniverseData universe = checkUniverse(rules);
  for (auto& world : rules.worlds()) checkWorld(rules, world, universe);
});

}  // namespace

// A new World for each name, so no block or text pointer is carried over from one world to the
// next.
void checkWorld(Rules& rules, const std::string& world, const UniverseData& universe) {
  World(rules, world, universe).check();
}

}  // namespace ladle
