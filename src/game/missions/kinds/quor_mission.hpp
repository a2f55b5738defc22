#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/missions/mission_base.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class MissionOfflineAccessor;
}

inline namespace missions {

/// The table with the missions' texts. The key of a title is the name of its kind.
inline constexpr std::string_view missionTable = "Universal Content Table";

/// Progress in the whole steps of a bar.
struct SegmentedProgress {
  int value = 0, max = 0;
  bool operator==(const SegmentedProgress&) const = default;
};

/// What all missions of a restaurant share: how they present themselves, and the signals of their progress.
class QuorMissionBase : public zeph::MissionBase {
 public:
  INJECT(QuorMissionBase, (SignalBus & signals, RecipeContextAccessor& recipes, ProductContextAccessor& products,
                           const MissionOfflineAccessor& offline, const IVisualAccessor& visuals,
                           const zeph::LocalizationUtils& texts, const universe::IWorldManager& world));
  /// Nothing, and a line in the log, when the text is no such mission.
  static std::shared_ptr<QuorMissionBase> Read(std::string_view text);

  /// The name of its class.
  std::string Kind() const;
  /// The recipe, product or category that it is about, if any.
  virtual std::vector<std::string> GetUniqueArguments() const { return {}; }
  virtual bool IsUnlockMission() const { return false; }
  virtual SegmentedProgress GetSegmentedProgress() const = 0;

  // In the player's language
  /// Fills in {name}, {amount} and {currency}.
  std::string GenerateMissionText(std::string text) const;
  virtual std::string GetNameField() const { return {}; }
  virtual std::string GetAmountField() const = 0;
  /// The word that stands with the numbers of its bar.
  virtual std::string GetSliderIcon() const { return {}; }
  /// That of its recipe or product, or else of its kind.
  virtual std::string GetMissionIcon() const;

 protected:
  SignalBus& Signals() const { return *signals_; }
  const MissionOfflineAccessor& Offline() const { return *offline_; }
  // These throw when the world has no such thing.
  const RecipeAccessor& Recipe(const std::string& identifier) const;
  const ProductAccessor& Product(const std::string& identifier) const;
  std::string NameOf(const RecipeAccessor& recipe) const;
  std::string NameOf(const ProductAccessor& product) const;
  std::string Translate(std::string_view key) const;

  void OnQuorProgressChanged(float previousProgress, float progress, bool goalReached);

 private:
  void OnGoalReached() final;

  SignalBus* signals_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  const MissionOfflineAccessor* offline_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  const zeph::LocalizationUtils* texts_ = nullptr;
  std::string worldTable_;
};

/// A mission whose goal is a number of this type. A kind says what it has and what it wants, and listens for more.
template <zeph::GoalValue T>
class QuorMission : public QuorMissionBase {
 public:
  virtual T CurrentValue() const = 0;
  virtual T GoalValue() const = 0;

  zeph::GoalType GetGoalType() const final { return zeph::goalTypeOf<T>; }
  SegmentedProgress GetSegmentedProgress() const final;
  std::string GetAmountField() const final;

 protected:
  void SetGoal(T value) { SetParams(0, value); }
  void SetParams(T start, T value) { GetGoalHandle<T>().SetMissionParams(start, value); }
  /// After the current value has changed.
  void Report() { UpdateProgress(CurrentValue()); }

  Subscriptions whileTracking_;

 private:
  /// Listens to what it counts.
  virtual void QuorBeginTracking() = 0;
  void OnBeginTracking() final;
  void OnStopTracking() final { whileTracking_.clear(); }
};

extern template class QuorMission<int>;
extern template class QuorMission<zeph::BigNum>;

}  // namespace missions
}  // namespace ladle::world
