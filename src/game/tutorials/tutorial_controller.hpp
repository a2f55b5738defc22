#pragma once
#include <memory>
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Notes in the save how far the player has got with each tutorial. An address that it lacks is an error in the log.
class ITutorialController {
 public:
  virtual ~ITutorialController() = default;
  virtual void AttemptTutorial(const std::string& address) = 0;
  /// Fires `TutorialCompleteEvent`, also for one that was complete already.
  virtual void CompleteTutorial(const std::string& address) = 0;
  /// The first name stays for good.
  virtual void SetTriggerData(const std::string& name) = 0;
};

class TutorialController final : public ITutorialController, public universe::IWorldDataFixer {
 public:
  INJECTED(TutorialController, (PersistentStateData & state, const EconomicData& economicData, SignalBus& signals,
                                zeph::IZephLogger& logger))
      : state_(state), economicData_(economicData), signals_(signals), logger_(logger) {}

  void AttemptTutorial(const std::string& address) override;
  void CompleteTutorial(const std::string& address) override;
  void SetTriggerData(const std::string& name) override;
  /// Leaves a record for each tutorial of the content, and no others.
  void FixData() override;

 private:
  std::shared_ptr<PersistentTutorialData> RecordOf(const std::string& address);

  PersistentStateData& state_;
  const EconomicData& economicData_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
