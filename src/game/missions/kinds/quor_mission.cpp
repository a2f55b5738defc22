/*
 * Gives the restaurant's missions their texts and icons, and joins what a kind counts to the goal
 * handle of the mission base. When tracking begins, the handle is listened to first, then the kind
 * adds its own listeners, and a first Report brings the goal up to date. From then on a kind calls
 * Report after a change, and what the handle makes of it goes out on the signal bus. The services
 * are null until Inject has run, so texts, icons, lookups and signals depend on it.
 */
#include "game/missions/kinds/quor_mission.hpp"

#include <algorithm>

#include "engine/device/text_key.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/missions/kinds/mission_offline_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline missions {

// Only pointers to the services are kept, so they must outlive the mission. The name of the
// world's text table is looked up once and stored.
void QuorMissionBase::Inject(SignalBus& signals, RecipeContextAccessor& recipes, ProductContextAccessor& products,
                             const MissionOfflineAccessor& offline, const IVisualAccessor& visuals,
                             const zeph::LocalizationUtils& texts, const universe::IWorldManager& world) {
  signals_ = &signals;
  recipes_ = &recipes;
  products_ = &products;
  offline_ = &offline;
  visuals_ = &visuals;
  texts_ = &texts;
  worldTable_ = WorldTable::of(world.WorldIdentifier()).name;
}

// The cast gives null both when nothing could be read and when the text holds some other type of
// mission.
std::shared_ptr<QuorMissionBase> QuorMissionBase::Read(std::string_view text) {
  return std::dynamic_pointer_cast<QuorMissionBase>(Deserialize(text));
}

// This name is also the key for the mission's icon and for its visual data in MissionAccessor, so
// renaming a class changes what is found there.
std::string QuorMissionBase::Kind() const {
  return std::string(classOf(*this).name);
}

const RecipeAccessor& QuorMissionBase::Recipe(const std::string& identifier) const {
  return recipes_->Get(identifier);
}

const ProductAccessor& QuorMissionBase::Product(const std::string& identifier) const {
  return products_->Get(identifier);
}

// Looks

std::string QuorMissionBase::GenerateMissionText(std::string text) const {
  // The placeholders are filled one after another, so a name that itself held "{amount}" would be
  // filled in by the next step. {currency} receives the word of the slider, which a kind may leave
  // empty.
  text = replaceAll(std::move(text), "{name}", GetNameField());
  text = replaceAll(std::move(text), "{amount}", GetAmountField());
  return replaceAll(std::move(text), "{currency}", GetSliderIcon());
}

std::string QuorMissionBase::GetMissionIcon() const {
  return OrEmpty(visuals_->GetMissionIconData(Kind())).iconAddress;
}

// Names of dishes and products come from the table of the current world, whereas Translate reads
// the table shared by all missions.
std::string QuorMissionBase::NameOf(const RecipeAccessor& recipe) const {
  return texts_->GetTranslation(worldTable_, recipe.RecipeName());
}

std::string QuorMissionBase::NameOf(const ProductAccessor& product) const {
  return texts_->GetTranslation(worldTable_, product.ProductName());
}

std::string QuorMissionBase::Translate(std::string_view key) const {
  return texts_->GetTranslation(missionTable, key);
}

// Signals. Neither a single dish nor what was found at the start is a reason to save.

void QuorMissionBase::OnQuorProgressChanged(float previousProgress, float progress, bool goalReached) {
  if (!IsSettingUpTracking()) signals_->fire(MissionProgressChanged{this, previousProgress, progress, goalReached});
}

void QuorMissionBase::OnGoalReached() {
  // Unlike mere progress, a reached goal is announced during set-up too; only the way of firing
  // differs.
  if (IsSettingUpTracking())
    signals_->fire(MissionGoalReached{this});
  else
    signals_->fireAbstract(MissionGoalReached{this});
}

// With a goal

template <zeph::GoalValue T>
void QuorMission<T>::OnBeginTracking() {
  // This has to be connected before Report below, or the change made by that first report would go
  // unheard. It shares whileTracking_ with the kind's own listeners, so OnStopTracking drops them
  // together.
  whileTracking_ += GetGoalHandle<T>().ProgressChangedEvent.add([this](const zeph::GoalProgress<T>& change) {
    OnQuorProgressChanged(change.previousProgress, change.progress, change.goalReached);
  });
  QuorBeginTracking();
  Report();
}

// Whole numbers are shown as they are, large ones in percent. An achieved goal fills the bar even
// if the current value falls afterwards. The inner max keeps the bounds of clamp in order for a
// negative goal. Until the goal is achieved a percentage stops at 99, so 995 of 1000 does not look
// finished.
template <zeph::GoalValue T>
SegmentedProgress QuorMission<T>::GetSegmentedProgress() const {
  if constexpr (std::same_as<T, int>)
    return {IsGoalAchieved() ? GoalValue() : std::clamp(CurrentValue(), 0, std::max(GoalValue(), 0)), GoalValue()};
  else
    return {IsGoalAchieved() ? 100 : std::min((CurrentValue() * 100.0 / GoalValue()).ToInt(), 99), 100};
}

template <zeph::GoalValue T>
std::string QuorMission<T>::GetAmountField() const {
  if constexpr (std::same_as<T, int>)
    return toText(GoalValue());
  else
    return GoalValue().GetReadableName();
}

// The bodies of the template live in this file and the header declares these two as extern, so a
// further type of goal needs its line in both places.
template class QuorMission<int>;
template class QuorMission<zeph::BigNum>;

}  // namespace ladle::world::inline missions
