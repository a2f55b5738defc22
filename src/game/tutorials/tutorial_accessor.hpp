#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace controllers {
class ITutorialController;
}

inline namespace accessors {

/// One tutorial. One that the save does not know has an empty address, and is neither attempted nor completed.
class TutorialAccessor final {
 public:
  TutorialAccessor(std::shared_ptr<const PersistentTutorialData> record, ITutorialController& controller)
      : record_(std::move(record)), controller_(controller) {}

  std::string Address() const;
  bool Attempted() const;
  bool Completed() const;
  void TryAttempt();
  void TryComplete();

 private:
  std::shared_ptr<const PersistentTutorialData> record_;
  ITutorialController& controller_;
};

/// The tutorials of the world, by their addresses.
class TutorialContextAccessor final {
 public:
  INJECTED(TutorialContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                     ITutorialController& controller, zeph::IZephLogger& logger));

  const std::string& CanvasAddress() const;
  /// Both the content and the save know it.
  bool IsTutorialAddressValid(const std::string& address) const;
  /// Any other is an error in the log, and has an accessor all the same.
  TutorialAccessor& Get(const std::string& address);
  /// It is valid and not completed, so what it opens is still closed.
  bool IsPending(const std::string& address) const;
  /// In the order of the content.
  std::vector<std::string> GetAllUncompleteTutorialAddresses() const;

  void SetTriggerData(const std::string& name);

 private:
  const TutorialEconomicData& data_;
  const PersistentStateData& state_;
  ITutorialController& controller_;
  zeph::IZephLogger& logger_;
  std::map<std::string, TutorialAccessor> generated_;
};

}  // namespace accessors

}  // namespace ladle::world
