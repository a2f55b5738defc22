#include "game/universe/returning_player.hpp"

#include "engine/device/string_tables.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/player_id.hpp"

namespace ladle::universe {

ReturningPlayer::ReturningPlayer(const zeph::IZephIDManager& playerId, IUserDataAccess& document,
                                 zeph::SessionReloader& reloader, Preferences& preferences, StringTables& texts,
                                 zeph::IErrorHandler& dialogs, SignalBus& signals)
    : playerId_(playerId),
      document_(document),
      reloader_(reloader),
      preferences_(preferences),
      texts_(texts),
      dialogs_(dialogs),
      begun_(signals.on<FirstWorldOfSessionLoadedEvent>([this](auto&) { TellHim(); })) {}

/// Whoever signs in to another account gets another id, too. That is an errand, which ends with a new session, or
/// leaves the game to wait for that account's saves.
Task<> ReturningPlayer::BeginAnewAsHimself() {
  const std::string player = playerId_.ZephID();
  co_await when([&] { return playerId_.ZephID() != player && !zeph::AccountSwitch::IsUnderWay(preferences_); });
  co_await reloader_.ErrandsEnd(token());
  co_await nextFrame();
  reloader_.ReloadSession().forget();
  document_.BePatient();  // or it would begin without his restaurant once more
}

/// Once his restaurant has come: the cloud may have fallen silent again.
void ReturningPlayer::TellHim() {
  if (!document_.IsSnapshotValid() || !FormerPlayers::TakeNewsOfReturn(preferences_)) return;
  dialogs_
      .Alert(texts_.text("Common", "accountFound"), texts_.text("Universal UI Table", "WT_stay"),
             texts_.text("Common", "accountFoundTitle"))
      .forget();
}

}  // namespace ladle::universe
