#pragma once
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

/// Whoever begins without the cloud, as after a new installation, gets a player id of his own. If the cloud then knows
/// him by another one he has a restaurant there, and what he plays here is kept no more. So the game begins anew with
/// his own, as soon as that cuts nothing short, and he is told why.
class ReturningPlayer final : public Lifetime, public IInitializable {
 public:
  INJECTED(ReturningPlayer,
           (const zeph::IZephIDManager& playerId, IUserDataAccess& document, zeph::SessionReloader& reloader,
            Preferences& preferences, StringTables& texts, zeph::IErrorHandler& dialogs, SignalBus& signals));
  void Initialize() override { BeginAnewAsHimself().forget(); }

 private:
  Task<> BeginAnewAsHimself();
  void TellHim();

  const zeph::IZephIDManager& playerId_;
  IUserDataAccess& document_;
  zeph::SessionReloader& reloader_;
  Preferences& preferences_;
  StringTables& texts_;
  zeph::IErrorHandler& dialogs_;
  Subscription begun_;
};

}  // namespace ladle::universe
